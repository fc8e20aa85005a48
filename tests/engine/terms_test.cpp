#include "engine/assets/terms.h"

#include <gtest/gtest.h>

namespace {

TEST(Terms, FollowTheLanguageAndFallBackToEnglish) {
    ASSERT_TRUE(
        Terms::Add("\xef\xbb\xbfterm\tEnglish\tRussian\r\n"
                   "YES\tYes\tДа\r\n"
                   "TWO_LINES\tOne\\nTwo\\t!\t\r\n"
                   "broken line\r\n"
                   "\tno term\tnichts\r\n"
                   "TOO\tmany\tcolumns\there\r\n"
                   "NO\tNo\tНет",
                   "terms"));
    ASSERT_TRUE(Terms::Add("term\ttext\nYES\tJa\nNO\t\n", "terms.de"));
    EXPECT_EQ(Terms::Count(), 3u);
    EXPECT_EQ(Terms::Languages(), (std::vector<std::string>{"en", "ru", "de"}));

    const struct {
        const char *language, *code, *yes, *no, *two_lines;
    } cases[] = {
        {"ru", "ru", "Да", "Нет", "One\nTwo\t!"},
        {"German", "de", "Ja", "No", "One\nTwo\t!"},
        {"ja", "ja", "Yes", "No", "One\nTwo\t!"},
        {"tlh", "en", "Yes", "No", "One\nTwo\t!"},
    };
    for (const auto& [language, code, yes, no, two_lines] : cases) {
        const uint64_t shown = Terms::Revision();
        Terms::SetLanguage(language);
        EXPECT_NE(Terms::Revision(), shown);  // so labels must read their terms again
        EXPECT_EQ(Terms::Language(), code);
        EXPECT_EQ(Terms::Get("YES"), yes);
        EXPECT_EQ(Terms::Get("NO"), no);
        EXPECT_EQ(Terms::Get("TWO_LINES"), two_lines);
        EXPECT_EQ(Terms::Get("MISSING"), "");
        EXPECT_EQ(Terms::Get("YES", "ru"), "Да");
    }

    const uint64_t shown = Terms::Revision();
    EXPECT_FALSE(Terms::Add("<Data/>", "no table"));
    EXPECT_FALSE(Terms::Add("", "empty"));
    EXPECT_FALSE(Terms::Add("term\ttext\nYES\tHISlaH\n", "terms.tlh"));
    EXPECT_EQ(Terms::Revision(), shown);
    EXPECT_TRUE(Terms::Add("term\ten\nYES\tAye\n", "later"));
    EXPECT_NE(Terms::Revision(), shown);
    EXPECT_EQ(Terms::Get("YES"), "Aye");
}

}  // namespace
