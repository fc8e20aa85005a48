#include "game/data/table_text.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cstring>

namespace GameCoreData {

namespace {

constexpr auto kIsInName = [] {
    std::array<bool, 256> is{};
    for (int c = ' ' + 1; c < 256; ++c) is[c] = c != '=' && c != '/' && c != '<' && c != '>';
    return is;
}();

// The character that a reference such as "lt" or "#10" stands for; 0: none.
char32_t Referred(std::string_view name) {
    constexpr std::pair<std::string_view, char32_t> kNames[] = {
        {"lt", U'<'}, {"gt", U'>'}, {"amp", U'&'}, {"quot", U'"'}, {"apos", U'\''}};
    for (const auto& [known, character] : kNames) {
        if (name == known) return character;
    }
    const bool is_hex = name.starts_with("#x");
    if (!name.starts_with('#')) return 0;
    name.remove_prefix(is_hex ? 2 : 1);
    uint32_t code = 0;
    const char* const end = name.data() + name.size();
    const auto [stop, error] = std::from_chars(name.data(), end, code, is_hex ? 16 : 10);
    return error == std::errc{} && stop == end && code <= 0x10ffff ? code : 0;
}

// Puts characters in the place of their references, which are never shorter. The new end; null: it is
// unsound.
char* Resolve(char* from, char* end) {
    char* to = from;
    while (from != end) {
        if (*from != '&') {
            *to++ = *from++;
            continue;
        }
        char* const stop = std::find(from, end, ';');
        const char32_t character = Referred({from + 1, stop});
        if (stop == end || character == 0) return nullptr;
        const std::string written = Text::Utf8(character);
        to = std::copy(written.begin(), written.end(), to);
        from = stop + 1;
    }
    return to;
}

}  // namespace

// Each step takes a place in the text and gives the next one, or null when it doesn't find what belongs
// there. The text ends with a zero, which belongs nowhere.
class TableText::Parser {
public:
    explicit Parser(TableText& table) : table_(table) {}

    std::optional<size_t> Run() {
        char* const text = table_.text_.data();
        char* at = text;
        while (char* tag = std::strchr(at, '<')) {
            switch (tag[1]) {
                case '!': at = SkipTo(tag, tag[2] == '-' ? "-->" : tag[2] == '[' ? "]]>" : ">"); break;
                case '?': at = SkipTo(tag, "?>"); break;
                case '/': at = End(tag + 2); break;
                default: at = Begin(tag + 1);
            }
            if (!at) return tag - text;
        }
        if (open_ != kNone || table_.nodes_.empty()) return table_.text_.size();
        return {};
    }

private:
    static constexpr uint32_t kNone = UINT32_MAX;

    static char* SkipTo(char* at, const char* word) {
        char* const found = std::strstr(at, word);
        return found ? found + std::strlen(word) : nullptr;
    }
    static char* SkipSpace(char* at) {
        while (*at == ' ' || *at == '\n' || *at == '\t' || *at == '\r') ++at;
        return at;
    }
    static char* SkipName(char* at) {
        while (kIsInName[static_cast<unsigned char>(*at)]) ++at;
        return at;
    }

    char* Begin(char* at) {
        char* const end = SkipName(at);
        if (end == at) return nullptr;
        const auto place = table_.Count(), first = AttributeCount();
        table_.nodes_.push_back({{at, end}, open_, place + 1, first, first, 0});
        open_ = place;
        for (at = SkipSpace(end); *at != '>' && *at != '/'; at = SkipSpace(at)) {
            at = ReadAttribute(at);
            if (!at) return nullptr;
        }
        table_.nodes_[place].last_attribute = AttributeCount();
        for (const Attribute& attribute : table_.At(place).Attributes()) {
            table_.nodes_[place].marks |= Mark(attribute.name);
        }
        if (*at == '/') {
            ++at;
            Close();
        }
        return *at == '>' ? at + 1 : nullptr;
    }

    char* ReadAttribute(char* at) {
        char* const name = at;
        char* const name_end = SkipName(at);
        at = SkipSpace(name_end);
        if (name_end == name || *at != '=') return nullptr;
        at = SkipSpace(at + 1);
        const char quote = *at;
        if (quote != '"' && quote != '\'') return nullptr;

        char* const value = ++at;
        uint64_t number = 0;
        for (unsigned digit; (digit = static_cast<unsigned char>(*at) - '0') <= 9; ++at)
            number = number * 10 + digit;
        const bool is_number = *at == quote && at != value && at - value <= 18;
        while (*at != quote && *at != '\0') ++at;
        char* const value_end = *at == '\0' ? nullptr : has_references_ ? Resolve(value, at) : at;
        if (!value_end) return nullptr;
        table_.attributes_.push_back(
            {{name, name_end}, {value, value_end}, is_number ? static_cast<int64_t>(number) : -1});
        return at + 1;
    }

    char* End(char* at) {
        char* const end = SkipName(at);
        if (open_ == kNone || std::string_view(at, end) != table_.nodes_[open_].name) return nullptr;
        Close();
        at = SkipSpace(end);
        return *at == '>' ? at + 1 : nullptr;
    }

    void Close() {
        Node& node = table_.nodes_[open_];
        node.end = table_.Count();
        open_ = node.parent;
    }
    uint32_t AttributeCount() const { return static_cast<uint32_t>(table_.attributes_.size()); }

    TableText& table_;
    uint32_t open_ = kNone;  // the element around
    const bool has_references_ = table_.text_.find('&') != std::string::npos;
};

std::optional<size_t> TableText::Parse(std::string text) {
    text_ = std::move(text);
    nodes_.clear();
    attributes_.clear();
    nodes_.reserve(text_.size() / 64);  // about what tables have
    attributes_.reserve(text_.size() / 16);
    const std::optional<size_t> bad_tag = Parser(*this).Run();
    if (bad_tag) nodes_.clear();
    return bad_tag;
}

std::string Element::Describe() const {
    const auto attributes = Attributes();
    if (attributes.empty()) return std::string(Name());
    return Text::Cat(Name(), " ", attributes[0].name, "=\"", attributes[0].value, "\"");
}

Element Element::Parent() const {
    return text_ && Node().parent < text_->Count() ? Element(text_, Node().parent) : Element();
}

Element Element::Child(std::string_view name) const {
    const Parts parts = Children(name);
    return parts == parts.end() ? Element() : *parts;
}

Element::Parts Element::Children(std::string_view name) const {
    return text_ ? Parts(text_, place_ + 1, Node().end, name) : Parts(nullptr, 0, 0, name);
}

Element::Parts::Parts(const TableText* text, uint32_t first, uint32_t end, std::string_view name)
    : text_(text), place_(first), end_(end), name_(name) {
    SkipOthers();
}

Element::Parts& Element::Parts::operator++() {
    place_ = text_->nodes_[place_].end;
    SkipOthers();
    return *this;
}

void Element::Parts::SkipOthers() {
    while (place_ != end_ && !name_.empty() && text_->nodes_[place_].name != name_) {
        place_ = text_->nodes_[place_].end;
    }
}

}  // namespace GameCoreData
