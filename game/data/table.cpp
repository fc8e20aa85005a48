#include "game/data/table.h"

#include <cmath>
#include <limits>

#include "engine/base/log.h"
#include "game/data/asks.h"
#include "game/data/versions.h"

namespace GameCoreData {

namespace {

template <class Value>
Value Need(std::optional<Value> value, Element element, std::string_view name) {
    if (!value) throw BadRow{element, std::string(name)};
    return *value;
}

}  // namespace

int XMLReadInt(Element element, std::string_view name) { return XMLReadIntDef(element, name, 0); }

int XMLReadIntDef(Element element, std::string_view name, int def_value) {
    const Attribute* attribute = element.Find(name);
    return attribute ? attribute->Int().value_or(0) : def_value;
}

int64_t XMLReadInt64(Element element, std::string_view name) {
    return Text::Int64(element.Value(name)).value_or(0);
}

float XMLReadFloat(Element element, std::string_view name) {
    return ReadFloatFromString(element.Value(name)).value_or(0.0f);
}

std::string XMLReadString(Element element, std::string_view name) { return std::string(element.Value(name)); }

std::optional<float> ReadFloatFromString(std::string_view text) {
    const auto value = Text::Real(text);
    if (!value || std::abs(*value) > static_cast<double>(std::numeric_limits<float>::max())) return {};
    return static_cast<float>(*value);
}

std::optional<double> ReadDoubleFromString(std::string_view text) { return Text::Real(text); }

int NeedInt(Element element, std::string_view name) {
    const Attribute* attribute = element.Find(name);
    return Need(attribute ? attribute->Int() : std::nullopt, element, name);
}
int64_t NeedInt64(Element element, std::string_view name) {
    const Attribute* attribute = element.Find(name);
    return Need(attribute ? attribute->Int64() : std::nullopt, element, name);
}
double NeedReal(Element element, std::string_view name) {
    return Need(Text::Real(element.Value(name)), element, name);
}
std::string NeedText(Element element, std::string_view name) {
    if (!element.Find(name)) throw BadRow{element, std::string(name)};
    return std::string(element.Value(name));
}

Table::Table(std::string_view path) : path_(path) {
    auto text = LoadTextObject(path);
    if (!text) {
        Log::Error("table ", path, " is missing");
    } else if (const auto stop = text_.Parse(std::move(*text))) {
        Log::Error("table ", path, " is no sound XML from byte ", *stop, " on");
    }
}

bool Table::IsForLater(Element row) {
    const Attribute* version = row.Find("version");
    return version && !IfCodeVersionSameOrNewer(version->value);
}

void Table::Complain(Element row, const BadRow& bad) const {
    Log::Error("table ", path_, ": ", row.Describe(), " is left out: attribute ", bad.attribute, " of ",
               bad.element.Name(), bad.element.Find(bad.attribute) ? " is malformed" : " is missing");
}

}  // namespace GameCoreData
