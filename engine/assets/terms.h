// What the game says, in the player's language. A term is the name of a text: "BUTTON_YES".
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Terms {

// A source is a table of tab-separated lines: term, then one text a language. The first line names the
// languages ("term en ru", "term English Russian"); a lone column "text" has the language of the source's
// name ("terms.de"). "\n" and "\t" in a text are a line break and a tab. Later sources add terms and
// languages, and replace what they name again. False when the table can't be used; a broken line is skipped.
// Both leave a line in the log.
bool Add(std::string_view table, std::string_view source_name);
void Clear();

std::string Get(std::string_view term);  // in the current language, else in English, else ""
std::string Get(std::string_view term, std::string_view language);
bool Has(std::string_view term);
size_t Count();

// Languages by code: en ru it de es fr ja ko zh.
void SetLanguage(std::string_view code);  // or by English name; unknown ones mean English
const std::string& Language();
std::vector<std::string> Languages();  // those that some source has

// Grows whenever texts may have changed; labels with a term look at it and follow.
uint64_t Revision();

}  // namespace Terms
