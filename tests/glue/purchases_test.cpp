// A purchase is credited exactly once, even if the process is killed at any moment after the payment.
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <thread>

#include "engine/base/log.h"
#include "engine/template/scenes.h"
#include "game/data/controllers.h"
#include "game/data/inventory.h"
#include "game/platform/bindings/store.h"
#include "tests/driver/driver.h"
#include "tests/driver/session.h"
#include "tests/engine/samples.h"
#include "tests/map/owned.h"

namespace {

constexpr char kGold[] = "com.dravx.ulvo.android.4000gold";

struct Purchase : testing::Test {
    Purchase() {
        Pack("builtin",
             {{"scenes/Platform.xml", R"(<Scene name="Platform"><Group><DravoScript/></Group></Scene>)"},
              {"scenes/Map.xml", R"(<Scene name="Map"><Group tag="MAP"><MapZoom/></Group></Scene>)"}});
        Pack("xml_short", {{"texts/BankData/bank_data.xml", R"(
<Data><Slot ID="1" CoinsCnt="4000" CrystalsCnt="0" CoinsPlus="0" CrystalsPlus="0"/></Data>)"}});
    }
    void Pack(const std::string& bundle, const std::map<std::string, std::string>& files) const {
        folder.Write("bundles/" + bundle + ".zip", Zip(files));
    }
    Program::Options Options() const {
        Program::Options options;
        options.app.drawing = false;
        options.scene = "Platform";
        options.bundles = folder / "bundles";
        options.save_folder = folder / "saves";
        return options;
    }
    static void OpenMap(Driver& game) {
        Scenes::Load("Map");
        game.Play(0.2);
        ASSERT_TRUE(GameCoreData::GetMapZoom());
    }

    // Pays, then kills the process when it has written this many more lines to its log. False if it finished
    // before.
    bool KilledAfter(int lines, bool map_is_there) const {
        std::filesystem::remove_all(folder / "saves");
        std::filesystem::remove(folder / "idle");
        Session([&] {
            Driver game(Options());
            if (map_is_there) OpenMap(game);
            zevro::RequestPurchase(kGold);
            Log::Listen([&lines](auto...) {
                if (lines-- == 0) _exit(0);
            });
            game.Play(0.1);
            if (!map_is_there) OpenMap(game);
            folder.Write("idle", "");
            _exit(0);
        });
        return !std::filesystem::exists(folder / "idle");
    }

    // After two more starts, the player has the gold exactly once, and the store has no open purchase.
    void IsThereOnce(const std::string& after) const {
        for (int start = 1; start <= 2; start++) {
            Session([&] {
                const int before = Owned(GameCoreData::kGold);
                Driver game(Options());
                OpenMap(game);
                EXPECT_EQ(Owned(GameCoreData::kGold), before + 4000) << after << ", start " << start;
                zevro::EnumPurchases(
                    [](const auto& left) { ADD_FAILURE() << left.ProductID << " is still owned"; });
            });
        }
    }

    void IsCreditedOnce(bool bought_on_the_map) const {
        int lines = 0;
        for (bool killed = true; killed; lines++) {
            killed = KilledAfter(lines, bought_on_the_map);
            IsThereOnce(Text::Cat("killed after ", lines, " lines"));
            ASSERT_LT(lines, 100);
        }
        EXPECT_GT(lines, 5);
    }

    const TestFolder folder;
};

TEST_F(Purchase, IsCreditedOnceWheneverTheGameIsKilled) { IsCreditedOnce(true); }
TEST_F(Purchase, FromBeforeTheMapIsCreditedOnceWheneverTheGameIsKilled) { IsCreditedOnce(false); }

TEST_F(Purchase, GoesAsTheStoreSays) {
    static constexpr std::pair<const char*, int> kWays[] = {
        {"cancelled", 0}, {"refunded", 0}, {"repeated", 4000}, {"delayed 1", 4000}};
    for (const auto& [how, paid_for] : kWays) {
        std::filesystem::remove_all(folder / "saves");
        folder.Write("saves/zevro/settings.tsv", Text::Cat("purchase\t", kGold, '\t', how, '\n'));
        for (const bool is_bought : {false, true}) {
            Session([&, how = how, paid_for = paid_for] {
                const int before = Owned(GameCoreData::kGold);
                Driver game(Options());
                OpenMap(game);
                if (!is_bought) zevro::RequestPurchase(kGold);
                game.Play(0.2);
                EXPECT_TRUE(!is_bought || Owned(GameCoreData::kGold) == before + paid_for) << how;
            });
            if (!is_bought) std::this_thread::sleep_for(std::chrono::milliseconds(1100));
        }
    }
}

TEST_F(Purchase, StaysWithTheStoreUntilItsGoodsAreSaved) {
    Session([&] {
        Driver game(Options());
        OpenMap(game);
        signal(SIGXFSZ, SIG_IGN);
        const rlimit full{500, RLIM_INFINITY};  // the store's journal still fits
        setrlimit(RLIMIT_FSIZE, &full);
        zevro::RequestPurchase(kGold);
        game.Play(0.1);
        _exit(0);
    });
    IsThereOnce("not saved");
}

}  // namespace
