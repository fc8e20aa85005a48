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

// Tolerant readers: what is missing or malformed is 0 or empty.
int XMLReadInt(pugi::xml_node element, const char* name);
int XMLReadIntDef(pugi::xml_node element, const char* name,
                  int def_value);  // for a missing one; malformed is 0
int64_t XMLReadInt64(pugi::xml_node element, const char* name);
float XMLReadFloat(pugi::xml_node element, const char* name);
std::string XMLReadString(pugi::xml_node element, const char* name);

// Numbers as any device writes them: with a comma or a full stop. None when the text is no number.
std::optional<float> ReadFloatFromString(std::string_view text);
std::optional<double> ReadDoubleFromString(std::string_view text);

// Strict readers: they refuse the row.
struct BadRow {
    pugi::xml_node element;
    std::string attribute;
};
int NeedInt(pugi::xml_node element, const char* name);
int64_t NeedInt64(pugi::xml_node element, const char* name);
double NeedReal(pugi::xml_node element, const char* name);
std::string NeedText(pugi::xml_node element, const char* name);

class Table {
public:
    // Loads and parses a table. A missing or broken one is logged and has no rows.
    explicit Table(std::string_view path);

    // Calls `read` for each element of this name, in document order. Rows for a newer version of the game are
    // left out unless asked for; a row that `read` refuses is logged and skipped.
    enum Versions { kUpToThis, kAll };
    template <class Read>
    void Each(const char* element, Read read, Versions versions = kUpToThis) const {
        for (pugi::xml_node row = First(element, versions); row; row = Next(row, element, versions)) {
            try {
                read(row);
            } catch (const BadRow& bad) {
                Complain(row, bad);
            }
        }
    }

    pugi::xml_node Root() const { return document_.document_element(); }

private:
    pugi::xml_node First(const char* element, Versions versions) const;
    pugi::xml_node Next(pugi::xml_node row, const char* element, Versions versions) const;
    void Complain(pugi::xml_node row, const BadRow& bad) const;

    std::string path_;
    pugi::xml_document document_;
};

}  // namespace GameCoreData
