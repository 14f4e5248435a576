// Run from the project's folder: what the player waits for when a board is made, searched and resolved.
#include <benchmark/benchmark.h>

#include "board/play/board_game.h"
#include "board/rules/swaps.h"

namespace Velmora::Grid {
namespace {

// Makes a picture of nine rows with nine question marks, 81 cells, and five colours. The three
// benchmarks use this level, so a change here shifts their results together.
BoardLevel FullBoard() {
    const BoardText text(*engine::Files::Read("tools/board/legend.json"));
    std::string picture;
    for (int row = 0; row < 9; ++row) picture += "?????????\n";
    return {BoardLevel::WithColours(text.Read(picture), {"Red", "Blue", "Green", "Yellow", "Pink"}, true), {}, 0};
}

void NewBoard(benchmark::State& state) {
    const TextResourceLoader resources = ResourcesIn("assets/resources");
    const BoardLevel level = FullBoard();
    std::int64_t seed = 1'000'000;
    // A new seed for each board, starting with 1,000,001, so that the average doesn't hang on one
    // layout.
    for (auto _ : state) BoardGame(resources, level, ++seed);
}
BENCHMARK(NewBoard)->Unit(benchmark::kMicrosecond);

// A swap with all its cascades, as the median player sees it.
void MoveWithCascades(benchmark::State& state) {
    BoardGame game(ResourcesIn("assets/resources"), FullBoard(), 1'000'000);
    game.Resolve();
    std::int64_t steps = 0;
    for (auto _ : state) {
        state.PauseTiming();
        auto swaps = GridRuleUtils::GetValidSwapActions(game.Resolver(), 1);
        // With no valid swap, something that can be activated is double-tapped until one appears.
        // at(0) throws if there is nothing to activate.
        while (swaps.empty()) {
            game.DoubleTap(GridRuleUtils::GetActivatableEntities(game.Resolver()).at(0)->Origin());
            swaps = GridRuleUtils::GetValidSwapActions(game.Resolver(), 1);
        }
        // Copied out before the clock runs, so that only the swap itself and the count of its
        // stages are timed.
        const GridIndex from = swaps.front()->entity->Origin();
        const Direction direction = game.Resolver().Layout().GetDirectionFromCoordinateOffset(swaps.front()->offset);
        state.ResumeTiming();
        game.Swap(from, direction);
        steps += static_cast<std::int64_t>(game.Resolver().AllResolutionStages().size());
    }
    // Divided by the iterations: 6,000 stages over 2,000 swaps show as 3.
    state.counters["steps"] = benchmark::Counter(static_cast<double>(steps), benchmark::Counter::kAvgIterations);
}
// Swaps follow each other on one board, so the fixed number keeps runs comparable.
BENCHMARK(MoveWithCascades)->Unit(benchmark::kMicrosecond)->Iterations(2000);

void SearchForAMove(benchmark::State& state) {
    BoardGame game(ResourcesIn("assets/resources"), FullBoard(), 1'000'000);
    game.Resolve();
    for (auto _ : state)
        benchmark::DoNotOptimize(GridRuleUtils::GetValidSwapActions(game.Resolver(), static_cast<int>(state.range(0))));
}
BENCHMARK(SearchForAMove)->Arg(1)->Arg(10)->Arg(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Velmora::Grid
