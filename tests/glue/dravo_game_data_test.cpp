#include "game/platform/glue/dravo_game_data.h"

#include <gtest/gtest.h>

TEST(DravoGameData, ComesBackFromItsBinaryForm) {
    DravoGameData data;
    EXPECT_EQ(data.Field.size(), 256u);
    data.Field[1] = std::string(200, 'x');  // its length needs two bytes
    data.Field[255] = "ночь";
    data.QORNPayload = "payload";
    data.Currency = -7;
    data.CurrencyPurchased = 70000;
    data.Coins = 3;
    const std::string binary = data.Save();
    EXPECT_EQ(binary.substr(0, 12), std::string("\2\0\0\0\0\1\0\0\0\xC8\1x", 12));

    DravoGameData read;
    ASSERT_TRUE(read.Load(binary));
    EXPECT_EQ(read.Save(), binary);
    EXPECT_EQ(read.GetLevel(), 3);
    // What is cut off or promises too much changes nothing.
    for (size_t length = 0; length < binary.size(); length++)
        EXPECT_FALSE(read.Load(binary.substr(0, length))) << length;
    for (const std::string& damaged : {std::string("\2\0\0\0\xff\xff\xff\xff", 8), std::string(12, '\xff')})
        EXPECT_FALSE(read.Load(damaged));
    EXPECT_EQ(read.Save(), binary);

    const std::string first("\1\0\0\0\1\0\0\0\1a\0\5\0\0\0\6\0\0\0", 19);  // had no coins
    ASSERT_TRUE(read.Load(first));
    EXPECT_EQ(read.Field, std::vector<std::string>{"a"});
    EXPECT_EQ(read.Currency + read.CurrencyPurchased + read.Coins, 11);
    ASSERT_TRUE(read.Load(std::string(4, '\0')));
    EXPECT_EQ(read.GetLevel(), 1);
}

TEST(DravoGameData, MergesFilledCells) {
    DravoGameData mine, other;
    mine.Field[0] = "a", mine.Field[1] = "b", mine.QORNPayload = "mine";
    other.Field[1] = "c", other.Coins = 5, other.QORNPayload = "other";
    mine.Merge(other);
    EXPECT_TRUE(mine.Field[0] == "a" && mine.Field[1] == "c" && mine.Coins == 5 &&
                mine.QORNPayload == "mine");
    other.Field.resize(16);
    other.Coins = 6;
    mine.Merge(other);
    EXPECT_EQ(mine.Coins, 5) << "of another size";
}
