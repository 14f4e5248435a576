/*
 * Measures what reporting an evening's play costs the main thread and how much it leaves on the
 * disk. Each round starts with an empty folder and a new sender, and pushes 10,000 calls through
 * the adapter in a fixed mix. Event properties are built inside the timed part, as describing an
 * event is part of its price. The workers are then stopped and the files added up.
 */
#include <unistd.h>

#include <benchmark/benchmark.h>

#include "analytics/reports/events/event_descriptions.h"
#include "analytics/reports/sending/provider_adapters.h"

namespace Velmora {
namespace {

// What every event has in common.
AnalyticsEvent Make(const char* name, EventProperties properties) {
    // The common properties are added to those of the event's kind, which were taken by value and
    // are moved on into the result.
    properties.Add("session_time", 1234.5)
        .Add("in_app_time", std::int64_t{123456})
        .Add("context", "match_game/12/level_complete_popup")
        .Add("sampling_rate", 100.0f);
    return {name, std::move(properties), {}, ""};
}

AnalyticsEvent LevelEvent() {
    MatchThree::MatchThreeSessionModel session{.LevelName = "Harbour", .LevelFilename = "TwoBaskets"};
    session.BoostsUsed = {{"BoostM3InGameRemoveOne", 1}};
    EventProperties properties = Describe(session, LevelStatistics{.won = 1});
    AddPerformance(properties, 0.5f, {60, 58, 59, 60, 100});
    return Make("level_account", std::move(properties));
}

// Offline, so that everything stays on the disk. Of a hundred events, so many are of each kind in an evening's play.
void TellAnEvening(benchmark::State& state) {
    // The process number keeps two runs at the same time out of each other's folder.
    const engine::Path folder = std::filesystem::temp_directory_path() / ("reports_" + std::to_string(::getpid()));
    engine::Folders::Set("assets", folder, folder);
    for (auto _ : state) {
        state.PauseTiming();
        // Emptied before the sender is made, so that it finds no reports of an earlier round and
        // the size below is that of one round.
        std::filesystem::remove_all(folder);
        ReportSender sender("https://localhost", "evening");
        sender.SetIsAllowed(true);
        AmplitudeAdapter adapter(sender);
        state.ResumeTiming();
        for (int i = 0; i < 10'000; ++i) {
            // Every hundred calls hold 5 levels, 10 world interactions, 25 popups, 25 purchases
            // and 35 property changes. In 10,000 that makes 6,500 events and 3,500 changes, evenly
            // mixed rather than in blocks.
            const int kind = i % 100;
            if (kind < 5) adapter.SendEvent(LevelEvent());
            else if (kind < 15)
                adapter.SendEvent(
                    Make("world_interaction", Describe(WorldInteraction{"HARBOUR", "SIGN", "SIGN_WHALE"})));
            else if (kind < 40)
                adapter.SendEvent(Make("popup_shown", Describe(PopupShownSignal{.PopupName = "level_select_popup"})));
            else if (kind < 65)
                adapter.SendEvent(Make("currency_spent", Describe(CurrencySpentSignal{"Coin", 900})));
            else adapter.SetUserProperties({{"current_coin", i}});
        }
        state.PauseTiming();
        // Stopped before the files are measured, so that no worker is still writing to them.
        engine::WorkerPool::Stop();
        std::uintmax_t bytes = 0;
        for (const engine::Path& file : engine::Files::ListBelow(folder)) bytes += std::filesystem::file_size(file);
        // Each round overwrites the value, so the last one is shown. A megabyte is a million bytes
        // here.
        state.counters["megabytes"] = static_cast<double>(bytes) * 1e-6;
        state.ResumeTiming();
    }
    std::filesystem::remove_all(folder);
}
BENCHMARK(TellAnEvening)->Name("10,000 events of an evening: main thread, and disk")->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Velmora
