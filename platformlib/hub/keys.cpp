#include "platformlib/hub/keys.h"

#include <sodium.h>

#include <stdexcept>

namespace {

constexpr char kContext[] = "MornvPly";  // separates these keys from any others made of the same secret
constexpr std::string_view kLetters = "0123456789ABCDEFGHJKMNPQRSTVWXYZ";  // none that look alike
constexpr size_t kLine = 30, kGroup = 5, kChecksum = 4;  // characters; the last ones are a checksum

const unsigned char* Bytes(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}
unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

std::string Hex(std::string_view bytes) {
    std::string hex(bytes.size() * 2 + 1, '\0');
    sodium_bin2hex(hex.data(), hex.size(), Bytes(bytes), bytes.size());
    hex.pop_back();
    return hex;
}

// Nothing if it isn't the text of so many bytes. `size` 0: any number.
std::optional<std::string> Unhex(std::string_view hex, size_t size = 0) {
    std::string bytes(hex.size() / 2, '\0');
    size_t length = 0;
    const char* end = nullptr;
    const bool is_hex =
        sodium_hex2bin(Bytes(bytes), bytes.size(), hex.data(), hex.size(), nullptr, &length, &end) == 0 &&
        end == hex.data() + hex.size();
    if (!is_hex || length != bytes.size() || (size != 0 && length != size)) return {};
    return bytes;
}

std::string Hash(std::string_view content, size_t size) {
    std::string hash(size, '\0');
    crypto_generichash(Bytes(hash), size, Bytes(content), content.size(), nullptr, 0);
    return hash;
}

// Five bits for each letter.
std::string Letters(std::string_view bytes, size_t count) {
    std::string letters;
    for (size_t i = 0; i < count; i++) {
        unsigned value = 0;
        for (size_t bit = 5 * i; bit < 5 * i + 5; bit++) {
            const bool is_set =
                bit / 8 < bytes.size() && (static_cast<unsigned char>(bytes[bit / 8]) >> (7 - bit % 8) & 1);
            value = value << 1 | (is_set ? 1u : 0u);
        }
        letters += kLetters[value];
    }
    return letters;
}

std::string Checksum(std::string_view secret) {
    return Letters(Hash(secret, crypto_generichash_BYTES_MIN), kChecksum);
}

// The secret that two players share; nothing if the other key isn't valid.
std::optional<std::string> SharedSecret(std::string_view public_key, const unsigned char* mine) {
    const auto other = Unhex(public_key, crypto_sign_PUBLICKEYBYTES);
    std::string theirs(crypto_box_PUBLICKEYBYTES, '\0'), shared(crypto_box_BEFORENMBYTES, '\0');
    if (!other || crypto_sign_ed25519_pk_to_curve25519(Bytes(theirs), Bytes(*other)) != 0) return {};
    if (crypto_box_beforenm(Bytes(shared), Bytes(theirs), mine) != 0) return {};
    return shared;
}

std::string RandomBytes(size_t size) {
    std::string bytes(size, '\0');
    randombytes_buf(bytes.data(), size);
    return bytes;
}

}  // namespace

Keys::Keys(const std::array<unsigned char, kSecret>& secret) : secret_(secret) {
    static_assert(sizeof signing_key_ == crypto_sign_SECRETKEYBYTES);
    static_assert(sizeof storage_key_ == crypto_aead_xchacha20poly1305_ietf_KEYBYTES);
    static_assert(sizeof exchange_key_ == crypto_box_SECRETKEYBYTES);
    const std::string_view text(reinterpret_cast<const char*>(secret.data()), secret.size());
    std::string seed(crypto_sign_SEEDBYTES, '\0'), shown(crypto_sign_PUBLICKEYBYTES, '\0');
    const std::string master = Hash(text, crypto_kdf_KEYBYTES);
    crypto_kdf_derive_from_key(Bytes(seed), seed.size(), 1, kContext, Bytes(master));
    crypto_kdf_derive_from_key(storage_key_.data(), storage_key_.size(), 2, kContext, Bytes(master));
    crypto_sign_seed_keypair(Bytes(shown), signing_key_.data(), Bytes(seed));
    crypto_sign_ed25519_sk_to_curve25519(exchange_key_.data(), signing_key_.data());
    public_ = Hex(shown);
    id_ = IdOf(public_);
}

Keys Keys::New() {
    if (sodium_init() < 0) throw std::runtime_error("the system has no source of random numbers");
    std::array<unsigned char, kSecret> secret;
    randombytes_buf(secret.data(), secret.size());
    return Keys(secret);
}

std::optional<Keys> Keys::Read(std::string_view line) {
    std::string letters;
    for (char c : line) {
        if (c == ' ' || c == '-' || c == '\t' || c == '\r' || c == '\n') continue;
        if (c >= 'a' && c <= 'z') c = static_cast<char>(c - 'a' + 'A');
        if (c == 'O') c = '0';
        if (c == 'I' || c == 'L') c = '1';
        if (kLetters.find(c) == kLetters.npos || letters.size() == kLine) return {};
        letters += c;
    }
    if (letters.size() != kLine || sodium_init() < 0) return {};
    std::array<unsigned char, kSecret> secret{};
    for (size_t bit = 0; bit < 8 * kSecret; bit++) {
        if (kLetters.find(letters[bit / 5]) >> (4 - bit % 5) & 1)
            secret[bit / 8] |= static_cast<unsigned char>(0x80 >> bit % 8);
    }
    const std::string_view text(reinterpret_cast<const char*>(secret.data()), secret.size());
    if (letters != Letters(text, kLine - kChecksum) + Checksum(text)) return {};
    return Keys(secret);
}

std::string Keys::Line() const {
    const std::string_view text(reinterpret_cast<const char*>(secret_.data()), secret_.size());
    const std::string letters = Letters(text, kLine - kChecksum) + Checksum(text);
    std::string line;
    for (size_t i = 0; i < letters.size(); i += kGroup)
        line += (i > 0 ? "-" : "") + letters.substr(i, kGroup);
    return line;
}

std::string Keys::IdOf(std::string_view public_key) { return Hex(Hash(public_key, 16)); }

std::string Keys::Sign(std::string_view text) const {
    std::string signature(crypto_sign_BYTES, '\0');
    crypto_sign_detached(Bytes(signature), nullptr, Bytes(text), text.size(), signing_key_.data());
    return Hex(signature);
}

bool Keys::IsSigned(std::string_view text, std::string_view public_key, std::string_view signature) {
    const auto key = Unhex(public_key, crypto_sign_PUBLICKEYBYTES),
               proof = Unhex(signature, crypto_sign_BYTES);
    return key && proof &&
           crypto_sign_verify_detached(Bytes(*proof), Bytes(text), text.size(), Bytes(*key)) == 0;
}

std::string Keys::Encrypt(std::string_view content, std::string_view about) const {
    std::string encrypted = RandomBytes(crypto_aead_xchacha20poly1305_ietf_NPUBBYTES);
    const size_t start = encrypted.size();
    encrypted.resize(start + content.size() + crypto_aead_xchacha20poly1305_ietf_ABYTES);
    crypto_aead_xchacha20poly1305_ietf_encrypt(Bytes(encrypted) + start, nullptr, Bytes(content),
                                               content.size(), Bytes(about), about.size(), nullptr,
                                               Bytes(encrypted), storage_key_.data());
    return encrypted;
}

std::optional<std::string> Keys::Decrypt(std::string_view encrypted, std::string_view about) const {
    constexpr size_t kStart = crypto_aead_xchacha20poly1305_ietf_NPUBBYTES,
                     kMore = kStart + crypto_aead_xchacha20poly1305_ietf_ABYTES;
    if (encrypted.size() < kMore) return {};
    std::string content(encrypted.size() - kMore, '\0');
    const bool is_right =
        crypto_aead_xchacha20poly1305_ietf_decrypt(
            Bytes(content), nullptr, nullptr, Bytes(encrypted) + kStart, encrypted.size() - kStart,
            Bytes(about), about.size(), Bytes(encrypted), storage_key_.data()) == 0;
    return is_right ? std::optional(std::move(content)) : std::nullopt;
}

// The sender's id is inside, so neither of the two can present the other's words as their own.
std::string Keys::EncryptFor(std::string_view other, std::string_view text) const {
    const auto shared = SharedSecret(other, exchange_key_.data());
    if (!shared) return {};
    const std::string content = id_ + std::string(text), nonce = RandomBytes(crypto_box_NONCEBYTES);
    std::string encrypted(content.size() + crypto_box_MACBYTES, '\0');
    crypto_box_easy_afternm(Bytes(encrypted), Bytes(content), content.size(), Bytes(nonce), Bytes(*shared));
    return Hex(nonce + encrypted);
}

std::optional<std::string> Keys::DecryptFrom(std::string_view other, std::string_view encrypted,
                                             std::string_view from) const {
    const auto bytes = Unhex(encrypted), shared = SharedSecret(other, exchange_key_.data());
    constexpr size_t kLeast = crypto_box_NONCEBYTES + crypto_box_MACBYTES;
    if (!bytes || !shared || bytes->size() < kLeast) return {};
    std::string content(bytes->size() - kLeast, '\0');
    const unsigned char* const box = Bytes(*bytes) + crypto_box_NONCEBYTES;
    if (crypto_box_open_easy_afternm(Bytes(content), box, bytes->size() - crypto_box_NONCEBYTES,
                                     Bytes(*bytes), Bytes(*shared)) != 0 ||
        !content.starts_with(from))
        return {};
    return content.substr(from.size());
}
