#include "game/data/table.h"

#include <cmath>
#include <limits>

#include "engine/base/log.h"
#include "game/data/asks.h"
#include "game/data/versions.h"

namespace GameCoreData {

namespace {

// The next node in document order, children first.
pugi::xml_node Step(pugi::xml_node node) {
    if (node.first_child()) return node.first_child();
    while (node && !node.next_sibling()) node = node.parent();
    return node.next_sibling();
}

pugi::xml_node Seek(pugi::xml_node node, const char* element, Table::Versions versions) {
    const auto is_wanted = [&] {
        return std::string_view(node.name()) == element &&
               (versions == Table::kAll || IfCodeVersionSameOrNewer(node.attribute("version").value()));
    };
    while (node && !is_wanted()) node = Step(node);
    return node;
}

}  // namespace

int XMLReadInt(pugi::xml_node element, const char* name) {
    return Text::Int(element.attribute(name).value()).value_or(0);
}

int XMLReadIntDef(pugi::xml_node element, const char* name, int def_value) {
    return element.attribute(name) ? XMLReadInt(element, name) : def_value;
}

int64_t XMLReadInt64(pugi::xml_node element, const char* name) {
    return Text::Int64(element.attribute(name).value()).value_or(0);
}

float XMLReadFloat(pugi::xml_node element, const char* name) {
    return ReadFloatFromString(element.attribute(name).value()).value_or(0.0f);
}

std::string XMLReadString(pugi::xml_node element, const char* name) {
    return element.attribute(name).value();
}

std::optional<float> ReadFloatFromString(std::string_view text) {
    const auto value = Text::Real(text);
    if (!value || std::abs(*value) > static_cast<double>(std::numeric_limits<float>::max())) return {};
    return static_cast<float>(*value);
}

std::optional<double> ReadDoubleFromString(std::string_view text) { return Text::Real(text); }

int NeedInt(pugi::xml_node element, const char* name) {
    const auto value = Text::Int(element.attribute(name).value());
    if (!value) throw BadRow{element, name};
    return *value;
}

int64_t NeedInt64(pugi::xml_node element, const char* name) {
    const auto value = Text::Int64(element.attribute(name).value());
    if (!value) throw BadRow{element, name};
    return *value;
}

double NeedReal(pugi::xml_node element, const char* name) {
    const auto value = Text::Real(element.attribute(name).value());
    if (!value) throw BadRow{element, name};
    return *value;
}

std::string NeedText(pugi::xml_node element, const char* name) {
    if (!element.attribute(name)) throw BadRow{element, name};
    return element.attribute(name).value();
}

Table::Table(std::string_view path) : path_(path) {
    const auto text = LoadTextObject(path);
    if (!text) {
        Log::Error("table ", path, " is missing");
        return;
    }
    const pugi::xml_parse_result result = document_.load_buffer(text->data(), text->size());
    if (result) return;
    Log::Error("table ", path, " can't be parsed: ", std::string_view(result.description()), " at byte ",
               result.offset);
    document_.reset();
}

pugi::xml_node Table::First(const char* element, Versions versions) const {
    return Seek(Root(), element, versions);
}
pugi::xml_node Table::Next(pugi::xml_node row, const char* element, Versions versions) const {
    return Seek(Step(row), element, versions);
}

void Table::Complain(pugi::xml_node row, const BadRow& bad) const {
    const pugi::xml_attribute first = row.first_attribute();
    const pugi::xml_attribute wrong = bad.element.attribute(bad.attribute.c_str());
    Log::Error("table ", path_, ": ", std::string_view(row.name()), " ", std::string_view(first.name()),
               "=\"", std::string_view(first.value()), "\" is left out: attribute ", bad.attribute, " of ",
               std::string_view(bad.element.name()), wrong ? " is malformed" : " is missing");
}

}  // namespace GameCoreData
