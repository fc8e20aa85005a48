#include "engine/base/md5.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>
#include <cstring>
#include <fstream>

namespace {

constexpr size_t kBlock = 64;

constexpr uint32_t kSines[] = {
    0xd76aa478, 0xe8c7b756, 0x242070db, 0xc1bdceee, 0xf57c0faf, 0x4787c62a, 0xa8304613, 0xfd469501,
    0x698098d8, 0x8b44f7af, 0xffff5bb1, 0x895cd7be, 0x6b901122, 0xfd987193, 0xa679438e, 0x49b40821,
    0xf61e2562, 0xc040b340, 0x265e5a51, 0xe9b6c7aa, 0xd62f105d, 0x02441453, 0xd8a1e681, 0xe7d3fbc8,
    0x21e1cde6, 0xc33707d6, 0xf4d50d87, 0x455a14ed, 0xa9e3e905, 0xfcefa3f8, 0x676f02d9, 0x8d2a4c8a,
    0xfffa3942, 0x8771f681, 0x6d9d6122, 0xfde5380c, 0xa4beea44, 0x4bdecfa9, 0xf6bb4b60, 0xbebfbc70,
    0x289b7ec6, 0xeaa127fa, 0xd4ef3085, 0x04881d05, 0xd9d4d039, 0xe6db99e5, 0x1fa27cf8, 0xc4ac5665,
    0xf4292244, 0x432aff97, 0xab9423a7, 0xfc93a039, 0x655b59c3, 0x8f0ccc92, 0xffeff47d, 0x85845dd1,
    0x6fa87e4f, 0xfe2ce6e0, 0xa3014314, 0x4e0811a1, 0xf7537e82, 0xbd3af235, 0x2ad7d2bb, 0xeb86d391};
constexpr int kTurns[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

class Sum {
public:
    void Add(const char* data, size_t size) {
        length_ += size;
        while (size > 0) {
            const size_t part = std::min(size, kBlock - filled_);
            std::memcpy(block_.data() + filled_, data, part);
            data += part;
            size -= part;
            filled_ += part;
            if (filled_ == kBlock) Mix();
        }
    }
    std::string End() {
        const uint64_t bits = length_ * 8;
        Add("\x80", 1);
        while (filled_ != kBlock - 8) Add("", 1);
        for (int i = 0; i < 8; i++) {
            const char byte = static_cast<char>(bits >> 8 * i);
            Add(&byte, 1);
        }
        std::string hex;
        for (const uint32_t part : state_) {
            for (int i = 0; i < 8; i++)
                hex += "0123456789abcdef"[part >> (8 * (i / 2) + (i % 2 ? 0 : 4)) & 15];
        }
        return hex;
    }

private:
    void Mix() {
        uint32_t words[16];
        for (size_t i = 0; i < 16; i++) {
            words[i] = 0;
            for (size_t k = 0; k < 4; k++)
                words[i] |= static_cast<uint32_t>(static_cast<uint8_t>(block_[4 * i + k])) << 8 * k;
        }
        auto [a, b, c, d] = state_;
        for (uint32_t i = 0; i < 64; i++) {
            const uint32_t round = i / 16;
            const uint32_t mixed = round == 0   ? (b & c) | (~b & d)
                                   : round == 1 ? (d & b) | (~d & c)
                                   : round == 2 ? b ^ c ^ d
                                                : c ^ (b | ~d);
            const uint32_t word = round == 0   ? i
                                  : round == 1 ? (5 * i + 1) % 16
                                  : round == 2 ? (3 * i + 5) % 16
                                               : 7 * i % 16;
            const uint32_t turned = std::rotl(a + mixed + kSines[i] + words[word], kTurns[round][i % 4]);
            a = d;
            d = c;
            c = b;
            b += turned;
        }
        const uint32_t more[] = {a, b, c, d};
        for (size_t i = 0; i < 4; i++) state_[i] += more[i];
        filled_ = 0;
    }

    std::array<uint32_t, 4> state_{0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
    std::array<char, kBlock> block_{};
    size_t filled_ = 0;
    uint64_t length_ = 0;
};

}  // namespace

std::string Md5(std::string_view content) {
    Sum sum;
    sum.Add(content.data(), content.size());
    return sum.End();
}

std::string Md5OfFile(const Files::Path& file) {
    std::ifstream in(file, std::ios::binary);
    if (!in) return {};
    Sum sum;
    char part[1 << 16];
    while (in.read(part, sizeof part) || in.gcount() > 0) sum.Add(part, static_cast<size_t>(in.gcount()));
    return in.bad() ? "" : sum.End();
}
