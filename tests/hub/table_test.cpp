#include "game/data/table.h"

#include <gtest/gtest.h>

#include "tests/hub/asked.h"

namespace GameCoreData {

TEST(Table, ReadersAreTolerantAndStrict) {
    TableText text;
    ASSERT_FALSE(text.Parse(R"(<a n=" 42 " real="0,25" broken="1.000,5" word="x" big="4294967296"/>)"));
    const Element a = text.At(0);
    EXPECT_EQ(XMLReadInt(a, "n"), 42);
    EXPECT_EQ(XMLReadInt(a, "real"), 0);
    EXPECT_EQ(XMLReadInt(a, "big"), 0);
    EXPECT_EQ(XMLReadInt64(a, "big"), 4294967296);
    EXPECT_EQ(XMLReadIntDef(a, "missing", 3), 3);
    EXPECT_EQ(XMLReadIntDef(a, "word", 3), 0);
    EXPECT_EQ(XMLReadFloat(a, "real"), 0.25f);
    EXPECT_EQ(XMLReadFloat(a, "broken"), 0);
    EXPECT_EQ(XMLReadInt({}, "n"), 0);
    EXPECT_FALSE(ReadFloatFromString("1e39"));
    EXPECT_THROW(NeedInt(a, "word"), BadRow);
    EXPECT_THROW(NeedText(a, "missing"), BadRow);
}

TEST(Table, KeepsGoodRowsAndNamesBadOnes) {
    asked.texts["things"] = R"(<Data>
        <Thing ID="1"><Thing ID="2"/></Thing>
        <Group><Thing ID="3" count="three"/></Group>
        <Thing ID="4" version="9.0.0"/>
        <Thing ID="5" version="1.5.401"/>
    </Data>)";
    const Complaints complaints;
    std::vector<int> ids;
    Table("BundleXMLShort/Things/things").Each("Thing", [&](Element row) {
        if (row.Find("count")) NeedInt(row, "count");
        ids.push_back(NeedInt(row, "ID"));
    });
    EXPECT_EQ(ids, (std::vector<int>{1, 2, 5}));
    for (const char* part : {"things", "Thing ID=\"3\"", "count", "malformed"}) {
        EXPECT_NE(complaints.Text().find(part), std::string::npos) << complaints.Text();
    }
}

TEST(TableText, IsReadInPlace) {
    TableText text;
    ASSERT_FALSE(text.Parse(
        "\xef\xbb\xbf<?xml version='1.0'?><!DOCTYPE Data><!-- <No/> -->\n"
        "<Data><![CDATA[<No/>]]><a one = 'x > y' two=\"&lt;&#x416;&#33;&amp;\" ><b/><c n='7'></c ></a>"
        "text<b big='123456789012345678901'/></Data>\n"));
    const Element data = text.At(0), a = data.Child("a");
    EXPECT_EQ(a.Value("one"), "x > y");
    EXPECT_EQ(a.Value("two"), "<\u0416!&");
    EXPECT_EQ(a.Child("c").Parent().Name(), "a");
    EXPECT_FALSE(a.Child("c").Child("n"));
    std::string names;
    for (const Element part : data.Children()) names += part.Name();
    EXPECT_EQ(names, "ab");
    EXPECT_EQ(XMLReadInt64(data.Child("b"), "big"), 0);
    EXPECT_FALSE(data.Parent());
}

TEST(TableText, RefusesWhatIsNotWhole) {
    const std::pair<const char*, size_t> cases[] = {{"", 0},
                                                    {"words", 5},
                                                    {"<a>", 3},
                                                    {"<a></b>", 3},
                                                    {"</a>", 0},
                                                    {"<a/></a>", 4},
                                                    {"<a b='1>", 0},
                                                    {"<a b=1/>", 0},
                                                    {"<a b/>", 0},
                                                    {"<a b='&no;'/>", 0},
                                                    {"<a b='&#0;'/>", 0},
                                                    {"<a b='&lt'/>", 0},
                                                    {"<a><!-- </a>", 3},
                                                    {"<a / >", 0},
                                                    {"<a", 0},
                                                    {"<", 0},
                                                    {"< a/>", 0},
                                                    {"<a/><", 4}};
    for (const auto& [xml, bad_tag] : cases) {
        TableText text;
        EXPECT_EQ(text.Parse(xml), bad_tag) << xml;
        EXPECT_EQ(text.Count(), 0u) << xml;
    }
}

TEST(Table, MissingOrBrokenHasNoRows) {
    asked.texts["broken"] = "<Data><Thing/></Dat";
    for (const char* path : {"broken", "missing"}) {
        Table(path).Each("Thing", [](Element) { FAIL(); });
    }
}

}  // namespace GameCoreData
