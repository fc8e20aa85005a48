#include <gtest/gtest.h>

#include <set>

#include "tests/hub/real_tables.h"

// Whatever a loader refuses, it says in the log; what no loader asks for, nobody will ever see.
TEST(RealTables, AreAllReadWithoutAComplaint) {
    UseRealTables();
    const Complaints complaints;
    LoadAllTables();
    EXPECT_EQ(complaints.Text(), "");
    for (const auto& [name, text] : asked.texts) EXPECT_TRUE(asked.read.contains(name)) << name;
}
