// The road to the map, and what a frame of it costs with everything that players see on it, at 1920 x 1080.
// The waits that belong to the start (the picture of the town, the bar that fills) pass on a clock by hand
// and cost nothing here.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <vector>

#include "bench/cpu_time.h"
#include "bench/playing.h"
#include "engine/draw/draw_list.h"
#include "game/data/inventory.h"
#include "game/data/map_progress.h"
#include "game/data/task_kinds.h"
#include "game/data/tasks.h"
#include "game/map/camera.h"
#include "game/map/map_zoom.h"
#include "game/map/rewards.h"
#include "game/map/task_panel.h"
#include "game/map/trailers.h"

using Playing::NextFrame;
using Playing::OnTheMap;

namespace {

// From the launch to the first picture of the map.
void TheStart(benchmark::State& state) {
    for (auto _ : state) {
        const auto launched = std::chrono::steady_clock::now();
        if (!Playing::Start("mornvale_map_bench", 1920, 1080))
            return state.SkipWithError("the game can't start");
        for (int frames = 0; !OnTheMap(); frames++) {
            if (frames > 1000) return state.SkipWithError("the map never came");
            NextFrame(0.1);
        }
        Display::Draw(Overlay::Painting());
        state.SetIterationTime(
            std::chrono::duration<double>(std::chrono::steady_clock::now() - launched).count());
    }
}
BENCHMARK(TheStart)->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);

// While the player pans: everything moves.
void MapFrame(benchmark::State& state) {
    if (!OnTheMap()) return state.SkipWithError("the start comes first");
    for (int i = 0; i < 120; i++) NextFrame(1.0 / 60);  // the loading screen goes
    Display::Draw(Overlay::Painting());
    DrawList list;
    double steps = 0, layout = 0, drawing = 0;
    int frame = 0;
    for (auto _ : state) {
        GameCoreData::GetMapZoom()->camera.Pan({++frame / 100 % 2 ? 4.0f : -4.0f, 1}, 1.0f / 60);
        const double game = CpuSeconds([] { NextFrame(1.0 / 60); });
        const double laid = CpuSeconds([&] { list.Build(); });
        const double drawn = CpuSeconds([] { Display::Draw(Overlay::Painting()); });
        steps += game;
        layout += laid;
        drawing += drawn - laid;  // it lays out as well
        state.SetIterationTime(game + drawn);
    }
    const auto each = [&](double seconds) {
        return seconds / static_cast<double>(state.iterations()) * 1000;
    };
    state.counters["in_sight"] = static_cast<double>(list.BackToFront().size());
    state.counters["steps_ms"] = each(steps);
    state.counters["layout_ms"] = each(layout);
    state.counters["drawing_ms"] = each(drawing);
}
BENCHMARK(MapFrame)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(60);

// The median frame of a second, in milliseconds.
double MedianFrame() {
    std::vector<double> frames(60);
    for (double& frame : frames) {
        frame = 1000 * CpuSeconds([] {
                    NextFrame(1.0 / 60);
                    Display::Draw(Overlay::Painting());
                });
    }
    std::ranges::nth_element(frames, frames.begin() + 30);
    return frames[30];
}

void GiveTenQuests(MapZoom& map) {
    for (const GameCoreData::t_restaskitem& task : GameCoreData::TaskGetList()) {
        if (GameCoreData::lstTask.size() >= 10) break;
        if (!GameCoreData::IsQuest(task.ID) || !GameCoreData::HasIcon(task.ID)) continue;
        GameCoreData::lstTask.push_back(task.ID);
        GameCoreData::map_progress.TaskAnimeList.push_back({.task_id = task.ID});
    }
    map.task_panel.UpdateWidgets();
}

void ThrowRewards(MapZoom& map) {
    using namespace GameCoreData;
    map.rewards.HODone(0, GetHOItemListByItemList({{kGold, 100}, {kCrystals, 5}, {3000, 2}, {1004, 1}}),
                       "bench", "");
}

// Beside the quiet map: first with ten quests, everybody who stands there by day and rewards in the air, then
// with a film as well, which hides the quests.
void BusyMapFrame(benchmark::State& state) {
    if (!OnTheMap()) return state.SkipWithError("the start comes first");
    MapZoom& map = *GameCoreData::GetMapZoom();
    constexpr int kAuctionInvites = 50, kAuctionSells = 52, kMasquerade = 22;
    for (int i = 0; i < 120; i++) NextFrame(1.0 / 60);
    MedianFrame();  // pictures arrive
    const double quiet = MedianFrame();
    GiveTenQuests(map);
    for (const int who : {kAuctionInvites, kAuctionSells}) map.trailers.TrailerStart(who, true);
    for (int i = 0; i < 120; i++) NextFrame(1.0 / 60);
    double busy = 0, film = 0;
    for (auto _ : state) {
        ThrowRewards(map);
        busy = MedianFrame();
        map.trailers.TrailerStart(kMasquerade, true);
        for (int i = 0; i < 180; i++) NextFrame(1.0 / 60);  // the camera flies there
        ThrowRewards(map);
        film = MedianFrame();
        state.SetIterationTime(std::max(busy, film) / 1000);
    }
    state.counters["quiet_ms"] = quiet;
    state.counters["busy_ms"] = busy;
    state.counters["film_ms"] = film;
    state.counters["times_quiet"] = std::max(busy, film) / quiet;
}
BENCHMARK(BusyMapFrame)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace

BENCHMARK_MAIN();
