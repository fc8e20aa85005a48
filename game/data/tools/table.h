// Reads the game's tables. A table is an XML text in the content; its rows are the elements of one name, at
// any depth. A bad row is skipped, the others are still read.
#pragma once

#include <cstdint>
#include <optional>
#include <pugixml.hpp>
#include <string>
#include <string_view>

#include "engine/base/text.h"

namespace GameCoreData {

using Element = pugi::xml_node;  // a row of a table or a part of one

// Tolerant readers: a missing or malformed value is 0 or empty.
int XMLReadInt(Element element, const char* name);
int XMLReadIntDef(Element element, const char* name, int def_value);  // missing: def_value; malformed: 0
int64_t XMLReadInt64(Element element, const char* name);
float XMLReadFloat(Element element, const char* name);
std::string XMLReadString(Element element, const char* name);

// Accepts a comma or a full stop. None when the text is no number.
std::optional<float> ReadFloatFromString(std::string_view text);
std::optional<double> ReadDoubleFromString(std::string_view text);

// Strict readers: they throw BadRow when the value is missing or malformed.
struct BadRow {
    Element element;
    std::string attribute;
};
int NeedInt(Element element, const char* name);
int64_t NeedInt64(Element element, const char* name);
double NeedReal(Element element, const char* name);
std::string NeedText(Element element, const char* name);

// Reads the integer fields of a record. Attributes that the row lacks leave their fields unchanged.
template <class Record>
struct NumberField {
    const char* attribute;
    int Record::*field;
};
template <class Record, size_t kFields>
void ReadNumbers(Element row, const NumberField<Record> (&fields)[kFields], Record& record) {
    for (const auto& [attribute, field] : fields) {
        if (row.attribute(attribute)) record.*field = XMLReadInt(row, attribute);
    }
}

class Table {
public:
    // A missing or broken table is logged and has no rows.
    explicit Table(std::string_view path);
    bool IsRead() const { return document_.document_element(); }

    // Calls `read` for each element of this name, in document order. Rows for newer versions of the game are
    // skipped unless `versions` is kAll; rows that `read` refuses are logged and skipped.
    enum Versions { kUpToThis, kAll };
    template <class Read>
    void Each(std::string_view element, Read read, Versions versions = kUpToThis) const {
        for (Element row = document_.document_element(); row; row = After(row)) {
            if (row.name() != element || (versions == kUpToThis && IsForLater(row))) continue;
            try {
                read(row);
            } catch (const BadRow& bad) {
                Complain(row, bad);
            }
        }
    }

private:
    static Element After(Element row);  // in document order
    static bool IsForLater(Element row);
    void Complain(Element row, const BadRow& bad) const;

    std::string path_;
    pugi::xml_document document_;
};

}  // namespace GameCoreData
