// The XML of a table, read in place: its elements and attributes stand in two flat lists, in document order.
// Tables load in the middle of play, and rows are asked for many attributes that they leave out; with a tree
// of nodes that took four times as long. For tables alone: nothing here can be changed or written.
#pragma once

#include <cstdint>
#include <iterator>
#include <limits>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/text.h"

namespace GameCoreData {

class Element;

struct Attribute {
    std::string_view name, value;
    int64_t number = -1;  // of plain digits, as most values are; -1: something else

    std::optional<int> Int() const {
        return number >= 0 && number <= std::numeric_limits<int>::max() ? static_cast<int>(number)
                                                                        : Text::Int(value);
    }
    std::optional<int64_t> Int64() const { return number >= 0 ? number : Text::Int64(value); }

    // Names differ mostly in their length or their end.
    bool Is(std::string_view other) const {
        return name.size() == other.size() && name.back() == other.back() && name == other;
    }
};

class TableText {
public:
    TableText() = default;
    TableText(const TableText&) = delete;  // elements point into it

    // None when all is well, else the byte of the tag that makes no sense; then there are no elements.
    std::optional<size_t> Parse(std::string text);

    uint32_t Count() const { return static_cast<uint32_t>(nodes_.size()); }
    Element At(uint32_t place) const;  // in document order

private:
    friend Element;
    class Parser;
    struct Node {
        std::string_view name;
        uint32_t parent = 0;
        uint32_t end = 0;  // the first place behind everything in it
        uint32_t first_attribute = 0, last_attribute = 0;
        uint64_t marks = 0;  // of all its attributes
    };
    // One bit for a name. Most attributes that are asked for are missing, and one look at the marks tells.
    static uint64_t Mark(std::string_view attribute) {
        return uint64_t{1} << ((attribute.size() * 5 + static_cast<unsigned char>(attribute.back())) % 64);
    }

    std::string text_;
    std::vector<Node> nodes_;
    std::vector<Attribute> attributes_;
};

// A row of a table or a part of one. The empty one has no name, no attributes and no children.
class Element {
public:
    Element() = default;
    Element(const TableText* text, uint32_t place) : text_(text), place_(place) {}
    explicit operator bool() const { return text_ != nullptr; }

    std::string_view Name() const { return text_ ? Node().name : std::string_view(); }
    std::string Describe() const;  // with its first attribute: Task ID="7"

    std::span<const Attribute> Attributes() const {
        if (!text_) return {};
        return std::span(text_->attributes_)
            .subspan(Node().first_attribute, Node().last_attribute - Node().first_attribute);
    }
    const Attribute* Find(std::string_view attribute) const {
        if (!text_ || !(Node().marks & TableText::Mark(attribute))) return nullptr;
        for (const Attribute& each : Attributes()) {
            if (each.Is(attribute)) return &each;
        }
        return nullptr;
    }
    std::string_view Value(std::string_view attribute) const {  // empty when it is missing
        const Attribute* found = Find(attribute);
        return found ? found->value : std::string_view();
    }

    Element Parent() const;
    Element Child(std::string_view name) const;  // the first one
    // for (const Element part : row.Children("ItemReward")) ...
    class Parts;
    Parts Children(std::string_view name = {}) const;  // without a name: all of them

private:
    const TableText::Node& Node() const { return text_->nodes_[place_]; }

    const TableText* text_ = nullptr;
    uint32_t place_ = 0;
};

class Element::Parts {
public:
    Parts(const TableText* text, uint32_t first, uint32_t end, std::string_view name);
    Parts begin() const { return *this; }
    std::default_sentinel_t end() const { return {}; }

    bool operator==(std::default_sentinel_t) const { return place_ == end_; }
    Element operator*() const { return {text_, place_}; }
    Parts& operator++();

private:
    void SkipOthers();

    const TableText* text_;
    uint32_t place_, end_;
    std::string_view name_;
};

inline Element TableText::At(uint32_t place) const { return {this, place}; }

}  // namespace GameCoreData
