// The camera's flight to a film passes the expected positions and zooms at any distance, and ends exactly at
// its target.
#include "game/map/films/flight.h"

#include <gtest/gtest.h>

namespace {

using Look = MapFlight::Look;

TEST(MapFlight, GoesStraightOnAndZoomsOverTheLastPart) {
    const MapFlight flight(MapView(), 0, {{0, 0}, 1}, {{1000, 0}, 0.5f});
    const std::vector<MapFlight::Sample>& way = flight.Samples();
    ASSERT_EQ(way.size(), 18u);
    EXPECT_EQ(way.front().distance, 0);
    for (size_t i = 1; i <= 14; i++) {
        EXPECT_NEAR(way[i].distance, 22 + 66 * (static_cast<float>(i) - 1), 0.1f);
        EXPECT_EQ(way[i].scale, 1);
    }
    EXPECT_NEAR(way[15].distance, 941, 0.1f);
    EXPECT_NEAR(way[15].scale, 0.8333f, 1e-4f);
    EXPECT_NEAR(way[16].distance, 1000, 0.1f);
    EXPECT_NEAR(way[16].scale, 0.6667f, 1e-4f);
}

TEST(MapFlight, ArrivesWithoutAJump) {
    for (const Look to :
         {Look{{1000, 0}, 0.5f}, Look{{1000, 300}, 1}, Look{{1000, 0}, 1.01f}, Look{{80, 0}, 0.5f},
          Look{{0, 0}, 1.8f}, Look{{-2000, 1900}, 1.8f}, Look{{0, 0}, 1}}) {
        for (const int oid : {0, 1}) {
            const MapFlight flight(MapView(), oid, {{0, 0}, 1}, to);
            const int frames = static_cast<int>(flight.Duration() * 60);
            SCOPED_TRACE(testing::Message() << to.center.x << " " << to.scale << " in " << flight.Duration());
            EXPECT_LT(flight.Duration(), 8);
            Look before{{0, 0}, 1};
            for (int i = 0; i <= frames; i++) {
                const Look now = flight.At(static_cast<float>(i) / static_cast<float>(frames));
                EXPECT_LT((now.center - before.center).Length(), 35);  // half a screen in half a second
                EXPECT_LT(std::abs(now.scale - before.scale), 0.05f);
                before = now;
            }
            EXPECT_LT((before.center - to.center).Length(), 0.1f);
            EXPECT_NEAR(before.scale, to.scale, 1e-4f);
        }
    }
}

}  // namespace
