// Reading the game's tables. A table is an XML text in the content; its rows are the elements of one name, at
// any depth. One bad row never costs the player the rest of the table.
#pragma once

#include <cstdint>
#include <optional>
#include <pugixml.hpp>
#include <string>
#include <string_view>

#include "engine/base/text.h"

namespace GameCoreData {

using Element = pugi::xml_node;  // a row of a table or a part of one

// Tolerant readers: what is missing or malformed is 0 or empty.
int XMLReadInt(Element element, const char* name);
int XMLReadIntDef(Element element, const char* name, int def_value);  // a malformed one is still 0
int64_t XMLReadInt64(Element element, const char* name);
float XMLReadFloat(Element element, const char* name);
std::string XMLReadString(Element element, const char* name);

// Numbers as any device writes them: with a comma or a full stop. None when the text is no number.
std::optional<float> ReadFloatFromString(std::string_view text);
std::optional<double> ReadDoubleFromString(std::string_view text);

// Strict readers: they refuse the row.
struct BadRow {
    Element element;
    std::string attribute;
};
int NeedInt(Element element, const char* name);
int64_t NeedInt64(Element element, const char* name);
double NeedReal(Element element, const char* name);
std::string NeedText(Element element, const char* name);

// The plain whole numbers of a record, by attribute. Those that the row leaves out keep what they are.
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
    // Loads and parses a table. A missing or broken one is logged and has no rows.
    explicit Table(std::string_view path);

    // Calls `read` for each element of this name, in document order. Rows for a newer version of the game are
    // left out unless asked for; a row that `read` refuses is logged and skipped.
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
