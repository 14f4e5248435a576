// Plays boards in a terminal, without pictures.
#include <atomic>
#include <charconv>
#include <future>
#include <iostream>
#include <map>
#include <mutex>
#include <span>
#include <thread>

#include "attentive_hand.h"
#include "board/play/board_game.h"
#include "board/rules/swaps.h"
#include "engine/base/files.h"

namespace {

using namespace Velmora;
using namespace Velmora::Grid;

constexpr const char* k_usage = R"(board LEVEL.json [--seed N] [--grid N] [--records] [--moves MOVE...]
    Makes the level's board, plays the moves and prints each step.
    A move is X,Y:Right (or Up, Left, Down) for a swap, X,Y:tap or X,Y:double; X counts from the left, Y from below.
    With --records every step also tells what happened in it.
board --random GAMES [--wild | --attentive] [--seed N] LEVEL.json...
    Plays games to their end, each move any that is possible, and tells how many were won, and how closely. Checks that
    boards come to rest without holes. A wild hand also uses boosts, and does what is not possible. An attentive one
    plays about as people do.
)";

// With randomGames at 0 the given moves are played; otherwise they are ignored. Wild and attentive
// can be combined: about a quarter of the moves are wild then and the rest attentive.
struct Options {
    std::vector<std::string> levels;
    std::vector<std::string> moves;
    std::int64_t seed = 100'000;
    std::size_t grid = 0;
    int randomGames = 0;
    bool records = false;
    bool wild = false;
    bool attentive = false;
};

template <class Number>
Number ParseNumber(std::string_view text) {
    // The whole text must be the number. For "12x" reading stops at the x, before the end, and
    // that is refused like an empty text or a number too large for the type.
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size())
        throw std::runtime_error(fmt::format("expected a number, found \"{}\"", text));
    return number;
}

Options ParseOptions(std::span<char*> arguments) {
    Options options;
    // Once --moves has been read, words that aren't options are moves, so the levels have to come
    // before it. Options are still understood after it.
    bool readsMoves = false;
    // Starts at 1, as the first argument is the program's own name.
    for (std::size_t i = 1; i < arguments.size(); ++i) {
        const std::string argument = arguments[i];
        // Steps i forward, so that the loop doesn't read the value again as an argument of its
        // own.
        const auto value = [&]() -> std::string_view {
            if (i + 1 >= arguments.size()) throw std::runtime_error(argument + " needs a value");
            return arguments[++i];
        };
        if (argument == "--seed") options.seed = ParseNumber<std::int64_t>(value());
        else if (argument == "--grid") options.grid = ParseNumber<std::size_t>(value());
        else if (argument == "--random") options.randomGames = ParseNumber<int>(value());
        else if (argument == "--records") options.records = true;
        else if (argument == "--wild") options.wild = true;
        else if (argument == "--attentive") options.attentive = true;
        else if (argument == "--moves") readsMoves = true;
        else (readsMoves ? options.moves : options.levels).push_back(argument);
    }
    return options;
}

std::string ReadFile(const std::string& path) {
    const auto text = engine::Files::Read(path);
    if (!text) throw std::runtime_error(path + ": can't be read");
    return *text;
}

void PrintSteps(const BoardGame& game, const BoardText& text, bool withRecords) {
    const GridResolver& resolver = game.Resolver();
    for (const auto& stage : resolver.AllResolutionStages()) {
        std::cout << text.Write(stage->GridEntityModel(), resolver.Layout());
        if (withRecords) std::cout << WriteRecords(*stage);
        std::cout << '\n';
    }
}

// Returns whether the game accepted the move, and throws if the text isn't one. For "3,4:Right"
// the comma is at 1 and the colon at 3, so X is "3", Y is the 3 - 1 - 1 = 1 character after the
// comma, and the rest is "Right".
bool PlayMove(BoardGame& game, const std::string& move) {
    const std::size_t comma = move.find(','), colon = move.find(':');
    if (comma == std::string::npos || colon == std::string::npos) throw std::runtime_error("not a move: " + move);
    // Braces evaluate from left to right, so X is parsed first. With the colon before the comma,
    // as in "1:2,3", X would be "1:2" and is refused before the length for Y is worked out.
    const GridIndex index{ParseNumber<int>(std::string_view(move).substr(0, comma)),
                          ParseNumber<int>(std::string_view(move).substr(comma + 1, colon - comma - 1))};
    const std::string what = move.substr(colon + 1);
    if (what == "tap") return game.Tap(index);
    if (what == "double") return game.DoubleTap(index);
    const auto direction = engine::EnumFromName<Direction>(what);
    if (!direction) throw std::runtime_error("not a move: " + move);
    return game.Swap(index, *direction);
}

void PlayMoves(const Options& options, const TextResourceLoader& resources, const BoardText& text) {
    // Only the first level is used here; main has made sure that there is one.
    const BoardLevel level =
        BoardLevel::Read(ReadFile(options.levels.front()), options.levels.front(), text, options.grid);
    BoardGame game(resources, level, options.seed);
    // The board comes to rest before the first move, and these steps are printed too.
    game.Resolve();
    PrintSteps(game, text, options.records);
    for (const std::string& move : options.moves) {
        // A move that is refused is reported and the next one is tried, but no steps are printed
        // for it.
        const bool counted = PlayMove(game, move);
        std::cout << "---- " << move << (counted ? "\n\n" : " is not possible\n\n");
        if (counted) PrintSteps(game, text, options.records);
    }
    std::cout << text.WriteRest(game.Resolver().CurrentModel(), game.Resolver().Layout()) << game.CurrentStateID()
              << '\n';
    for (const auto& objective : game.Resolver().ObjectiveModel()->Objectives()) {
        std::cout << fmt::format("{} {}%\n", objective->Type(), objective->PercentageComplete());
    }
}

template <class List>
auto Pick(const List& list, RandomNumberProvider& hand) {
    // The list must not be empty. The element is returned as a copy, so a temporary list, such as
    // the boosts below, can be passed.
    return list[static_cast<std::size_t>(hand.Next(static_cast<std::int32_t>(list.size())))];
}

// Anything that a hand may do, possible or not.
void PlayWildMove(BoardGame& game, RandomNumberProvider& hand) {
    const IGridLayout& layout = game.Resolver().Layout();
    // Braces fix the order of the two draws, column before row, so the same seed gives the same
    // place.
    const GridIndex anywhere{hand.Next(layout.Width()), hand.Next(layout.Height())};
    switch (hand.Next(3)) {
        case 0: game.Swap(anywhere, Pick(layout.AdjacencyDirections(), hand)); return;
        case 1: game.Tap(anywhere); return;
        default:
            // Selecting a boost is only half of the move; the tap that follows says where to use
            // it.
            game.SelectBoost(Pick(std::array<std::string, 3>{"BoostM3InGameRemoveOne", "BoostM3InGameRemoveMultiple",
                                                             "BoostM3InGameFreeSwap"},
                                  hand));
            game.Tap(anywhere);
    }
}

void PlayPossibleMove(BoardGame& game, RandomNumberProvider& hand) {
    GridResolver& resolver = game.Resolver();
    const auto pick = [&hand](const auto& list) { return Pick(list, hand); };
    const IGridLayout& layout = resolver.Layout();
    const GridEntityList specials = GridRuleUtils::GetActivatableEntities(resolver);
    const auto swaps = GridRuleUtils::GetValidSwapActions(resolver, 1000);
    // Specials are used when there are no swaps, and otherwise about one time in three. With
    // neither, nothing is played, and the limit on moves in PlayRandomGame ends such a game.
    if (!specials.empty() && (swaps.empty() || hand.Next(3) == 0)) {
        const GridEntity& special = *pick(specials);
        // Half of the time a special is set off in place, otherwise it is swapped in a direction
        // that may turn out not to be possible.
        if (hand.Next(2) == 0) game.DoubleTap(special.Origin());
        else game.Swap(special.Origin(), pick(layout.AdjacencyDirections()));
    } else if (!swaps.empty()) {
        const auto swap = pick(swaps);
        game.Swap(swap->entity->Origin(), layout.GetDirectionFromCoordinateOffset(swap->offset));
    }
}

// How the random games of a level ended.
struct Tally {
    // Its size is also the number of games won.
    std::vector<int> movesLeft;  // of each game that was won
    std::int64_t moves = 0;
    int closeLosses = 0;
    // Must have one entry for each goal from the start, since Add and PlayRandomGame write to it
    // by index and don't make it grow.
    std::vector<int> met;                 // for each goal
    // The order of the keys lists failures by game, whichever thread played them.
    std::map<int, std::string> failures;  // by the number of the game

    // Both tallies must belong to the same level, as goals are added by their position.
    void Add(const Tally& other) {
        movesLeft.insert(movesLeft.end(), other.movesLeft.begin(), other.movesLeft.end());
        moves += other.moves;
        closeLosses += other.closeLosses;
        for (std::size_t i = 0; i < met.size(); ++i) met[i] += other.met[i];
        failures.insert(other.failures.begin(), other.failures.end());
    }
};

// One piece short of a small goal, a quarter short of a large one: here five more moves are worth their price.
bool IsNearlyWon(const BoardLevel& level, const BoardGame& game) {
    // A goal of 10 is close with 9 pieces, while one of 11 or more is close at 75 percent. Every
    // goal has to be close, so a single one far behind makes the loss a clear one.
    constexpr int k_smallGoal = 10, k_nearly = 75;
    const auto& objectives = game.Resolver().ObjectiveModel()->Objectives();
    for (std::size_t i = 0; i < level.objectives.size(); ++i) {
        // The level's goals and the game's are paired by position and must be in the same order.
        const int quota = level.objectives[i].data.at("goal");
        const int enough =
            quota > k_smallGoal ? k_nearly : GameObjectiveDefs::CalculatePercentageComplete(quota - 1, quota);
        if (objectives[i]->PercentageComplete() < enough) return false;
    }
    return true;
}

// Plays a game to its end.
void PlayRandomGame(const Options& options, const BoardLevel& level, const BoardText& text, BoardGame& game,
                    RandomNumberProvider& hand, Tally& tally) {
    constexpr int k_mostMoves = 100;
    game.Resolve();
    // The limit ends games that would go on forever, for example when no move is left. Moves that
    // the game refuses count towards it as well.
    for (int move = 0; move < k_mostMoves && !game.IsOver(); ++move, ++tally.moves) {
        // The draw is made only for wild games, so other games with the same seed don't have their
        // random numbers shifted.
        if (options.wild && hand.Next(4) == 0) PlayWildMove(game, hand);
        else if (options.attentive) AttentiveHand(game, hand).PlayMove();
        else PlayPossibleMove(game, hand);
        // Looked for after each move, so that the message names the move at fault. The exception
        // leaves before the game is counted as won or close and before this move is added, but the
        // moves before it stay in the tally.
        const std::vector<GridIndex> holes = game.FindHoles();
        if (holes.empty()) continue;
        throw std::runtime_error(fmt::format("move {} left a hole at {}\n{}", move, holes.front().ToString(),
                                             text.Write(game.Resolver().CurrentModel(), game.Resolver().Layout())));
    }
    // A game stopped by the limit counts as not won, too.
    if (game.IsWon()) tally.movesLeft.push_back(game.MovesLeft());
    else tally.closeLosses += IsNearlyWon(level, game);
    const auto& objectives = game.Resolver().ObjectiveModel()->Objectives();
    for (std::size_t i = 0; i < objectives.size(); ++i) tally.met[i] += objectives[i]->IsMet();
}

// Every core plays with rules of its own, which it reads once.
Tally PlayRandomGames(const Options& options, const BoardLevel& level, const BoardText& text) {
    Tally all{.met = std::vector<int>(level.objectives.size())};
    // Each thread takes the next number from here, so a thread with short games simply plays more
    // of them.
    std::atomic<int> next = 0;
    std::mutex lock;
    const auto play = [&] {
        Tally tally{.met = std::vector<int>(level.objectives.size())};
        const auto services =
            std::make_shared<BoardServices>(ResourcesIn("assets/resources"), std::make_shared<RandomNumberProvider>());
        for (int number = next++; number < options.randomGames; number = next++) {
            // The seed depends on the number alone, not on the thread, so results can be repeated.
            // From 100000 the games get 100000, 107919, 115838 and so on. To see game 1 again, run
            // one game with --seed 107919 and the same other options.
            const std::int64_t seed = options.seed + number * 7919;
            // Caught for each game, so that one failure doesn't end the thread's remaining games.
            try {
                BoardGame game(services, level, seed);
                RandomNumberProvider hand(seed + 1);
                PlayRandomGame(options, level, text, game, hand, tally);
            } catch (const std::exception& problem) {
                tally.failures.emplace(number, fmt::format("seed {}: {}", seed, problem.what()));
            }
        }
        // Each thread collects in its own tally and needs the lock just once, at its end.
        const std::lock_guard guard(lock);
        all.Add(tally);
    };
    // Declared after the tally, counter and lock that play refers to, so it is destroyed before
    // them, and that waits for threads still running if an exception passes through.
    std::vector<std::future<void>> players;
    // hardware_concurrency may give 0 when the number is unknown, and at least one player is
    // needed.
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
        players.push_back(std::async(std::launch::async, play));
    // Waits for each thread and passes on what was thrown outside the games, such as when the
    // rules can't be loaded.
    for (auto& player : players) player.get();
    return all;
}

// Returns whether all went well.
bool ReportRandomGames(const Options& options, const std::string& path, const BoardText& text) {
    const BoardLevel level = BoardLevel::Read(ReadFile(path), path, text, options.grid);
    Tally tally = PlayRandomGames(options, level, text);
    for (const auto& [number, problem] : tally.failures) std::cout << path << ", " << problem << '\n';
    const std::size_t won = tally.movesLeft.size();
    std::cout << fmt::format("{}: {} games, {} won, {} moves, {} failures\n", path, options.randomGames, won,
                             tally.moves, tally.failures.size());
    // The line below needs the order. With 6 wins that had 1, 2, 4, 6, 8 and 9 moves left, the
    // index is 6 * 2 / 3 = 4 and the line says 8.
    std::ranges::sort(tally.movesLeft);
    if (won > 0)
        std::cout << fmt::format("    two of three wins had {} moves left or less\n", tally.movesLeft[won * 2 / 3]);
    if (const std::size_t lost = static_cast<std::size_t>(options.randomGames) - won; lost > 0)
        std::cout << fmt::format("    {} of {} losses were close\n", tally.closeLosses, lost);
    for (std::size_t i = 0; i < tally.met.size(); ++i)
        std::cout << fmt::format("    {} was met {} times\n", engine::EnumName(level.objectives[i].type), tally.met[i]);
    // Lost games are a result, not a failure; only games that threw make this false.
    return tally.failures.empty();
}

}  // namespace

// The try covers the whole function, so a wrong option or a file that can't be read ends in a
// message and exit code 1.
int main(int count, char** arguments) try {
    const Options options = ParseOptions({arguments, static_cast<std::size_t>(count)});
    if (options.levels.empty()) {
        std::cout << k_usage;
        return 1;
    }
    // This path and those of the resources are relative, so the program has to be run from the
    // project's folder.
    const BoardText text(ReadFile("tools/board/legend.json"));
    if (options.randomGames == 0) {
        PlayMoves(options, ResourcesIn("assets/resources"), text);
        return 0;
    }
    bool isWell = true;
    // With &= every level is played and reported even after one has failed; && would skip the
    // rest.
    for (const std::string& level : options.levels) isWell &= ReportRandomGames(options, level, text);
    return isWell ? 0 : 1;
} catch (const std::exception& problem) {
    std::cerr << problem.what() << '\n';
    return 1;
}
