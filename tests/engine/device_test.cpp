#include "engine/device/device.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>

#include "engine/device/preferences.h"
#include "tests/engine/samples.h"

namespace {

TEST(Device, FoldersAreWhereTheDesktopWantsThem) {
    setenv("HOME", "/home/ann", 1);
    unsetenv("XDG_CACHE_HOME");
    setenv("XDG_DATA_HOME", "not/absolute", 1);
    EXPECT_EQ(Device::Find("game").save_folder, "/home/ann/.local/share/game");
    EXPECT_EQ(Device::Find("game").cache_folder, "/home/ann/.cache/game");
    setenv("XDG_DATA_HOME", "/data", 1);
    EXPECT_EQ(Device::Find("game").save_folder, "/data/game");
    EXPECT_GT(Device::Find("game").free_bytes("/tmp/not/yet/there").value_or(0), 0u);
}

// One run of the program, from its start to its end.
template <class Run>
void RunProgram(Run run) {
    const pid_t program = fork();
    if (program == 0) {
        run();
        _exit(testing::Test::HasFailure());
    }
    int result = 0;
    waitpid(program, &result, 0);
    EXPECT_EQ(result, 0);
}

TEST(Preferences, OutliveARestartAndADamagedFile) {
    const TestFolder folder;
    Device::Current().save_folder = folder / "save";
    RunProgram([] {
        Preferences::SetInt("Gems", -7);
        Preferences::SetReal("Volume", 0.3f);
        Preferences::SetText("Name", "Ann\n\"Zoë\" \xff");
        Preferences::SetInt("Gone", 1);
        EXPECT_TRUE(Preferences::Save());
        Preferences::Remove("Gone");
        EXPECT_TRUE(Preferences::Save());
    });
    const auto check = [] {
        EXPECT_EQ(Preferences::GetInt("Gems"), -7);
        EXPECT_EQ(Preferences::GetReal("Volume"), 0.3f);
        EXPECT_EQ(Preferences::GetText("Name"), "Ann\n\"Zoë\" \xef\xbf\xbd");
        EXPECT_EQ(Preferences::GetInt("Name", 5), 5);
        EXPECT_EQ(Preferences::GetText("Missing", "none"), "none");
    };
    RunProgram([&] {
        check();
        EXPECT_FALSE(Preferences::Has("Gone"));
    });
    folder.Write("save/preferences.json", "{\"Gems\": 5, \"Volu");
    RunProgram(check);  // what was saved before
    folder.Write("save/preferences.json", "{\"Gems\": 1e300, \"Volume\": []}");
    RunProgram([] {
        EXPECT_EQ(Preferences::GetInt("Gems", 3), 3);
        EXPECT_EQ(Preferences::GetReal("Volume", 1), 1);
    });
}

}  // namespace
