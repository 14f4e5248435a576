/*
 * Shows the running leagues and a preview of the coming ones, with buttons that bring the player
 * or the clock to a certain moment. One page reads the league controllers live and changes real
 * progress through them. The other takes a copy of the settings, builds its own schedule and board
 * from it and leaves the player's leagues alone. Both print their standings through Board and take
 * the present from DebugClock, so a move of the clock shows in the texts of both.
 */
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/utils/event_notifier.h"
#include "debug/framework/debug_clock.h"
#include "debug/framework/debug_menu_items.h"
#include "events/league/random_bot_name_provider.h"
#include "events/league/zeve_popup.h"

namespace Velmora {

namespace {

using namespace std::chrono_literals;

// Turns entries into one line each. The rank is just the position plus one, so the entries have to
// arrive in the order of their standing.
std::string Board(const std::vector<LeaderboardEntry>& entries) {
    std::string text;
    for (std::size_t i = 0; i < entries.size(); ++i) {
        const LeaderboardEntry& entry = entries[i];
        const std::string line =
            fmt::format("{}) {}: {}", i + 1, RandomBotNameProvider::Localised(entry.Name), entry.Score);
        text += entry.IsCurrentPlayer ? fmt::format("<b>{}Player</b>\n", line) : line + '\n';
    }
    return text;
}

// The leagues as the player meets them, and a way to each of their moments.
class LeaguePage : public DebugPage {
public:
    LeaguePage(EoCLeagueController& leagues, ZeVEEventController& zeve, GameDataModelProvider& models,
               MatchThree::MatchThreeAvailabilityService& availability, EventNotifier& notifier, DebugClock& clock)
        : m_leagues(leagues),
          m_zeve(zeve),
          m_models(models),
          m_availability(availability),
          m_notifier(notifier),
          m_clock(clock) {}

    void Populate(DebugMenuItems& items) override {
        items.AddLongText([this] { return Player(); });
        items.BeginRow();
        items.AddButton("Win all levels", [this] { WinAllLevels(); });
        items.AddButton("Join", [this] { m_zeve.IsJoinedOrTryJoinCurrentLeague(); });
        // A player without a score is shown with 0 trophies, like one who has joined but won
        // nothing yet.
        items.AddText([this] { return fmt::format("{} trophies", m_zeve.GetPlayersCurrentScore().value_or(0)); });
        // Each is a level won, which nobody can take back.
        for (const int trophies : {1, 5})
            items.AddButton(fmt::format("+{}", trophies), [this, trophies] { AddTrophies(trophies); });
        items.AddButton("Take the reward", [this] {
            // Rewards are owed for the league before the current one. If there is none, the press
            // does nothing.
            if (auto* league = m_leagues.GetPreviousLeague()) m_leagues.ClaimRewardsForFinishedLeague(*league);
        });
        items.BeginRow();
        // Counts from the moved clock and not from the real time, so three presses add up to 72
        // hours.
        items.AddButton("A day later", [this] { m_clock.GoTo(m_clock.Now() + 24h); });
        items.AddButton("A minute before its end", [this] {
            // For a league that ends at 12:00 the clock goes to 11:59, which leaves a minute to
            // watch the end come. Without a current league it stays where it is.
            if (const auto* league = m_leagues.GetCurrentLeague()) m_clock.GoTo(league->Leaderboard().EndDate() - 1min);
        });
        items.AddButton("To the next one", [this] {
            if (const auto start = m_leagues.GetStartDateOfNextEvent()) m_clock.GoTo(*start);
        });
        // The flag is static in the popup's class. The lambdas therefore capture nothing, and the
        // setting remains when the page is gone.
        items.AddToggle(
            "ZeVE No Internet", [] { return ZeVEPopup::DebugNoInternet; },
            [](bool isOn) { ZeVEPopup::DebugNoInternet = isOn; });
        items.AddLongText([this] { return "Owes a reward: " + About(m_leagues.GetPreviousLeague()); });
        items.AddLongText([this] { return "On now: " + About(m_leagues.GetCurrentLeague()); });
    }

private:
    // Can't be const, because asking for the progress model may register it first.
    std::string Player() {
        const auto& progress = m_models.GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>();
        const auto next = m_leagues.GetStartDateOfNextEvent();
        return fmt::format("{}. Level {}/{}{}, sees the league from {} on, joins at {}. The next one begins {}",
                           m_clock.Now().ToText(), progress.CurrentLevelIndex, m_availability.GetLastLevelAvailable(),
                           progress.EndOfContentReached ? " (all won)" : "", m_leagues.M3LevelForHype(),
                           m_leagues.M3LevelForJoin(), next ? next->ToText() : "never");
    }

    // Takes null as well, since there may be no previous or no current league, and answers "none"
    // for it.
    std::string About(const EoCLeagueInstance* league) {
        if (!league) return "none";
        std::string levels, rewards;
        // Each number brings its own blank in front, so levels 3 and 7 read "Levels: 3 7". The
        // rewards below are joined in the same way, which is why their "none" also begins with a
        // blank.
        for (const int level : m_zeve.BuildMasteryLevelList(*league)) levels += fmt::format(" {}", level);
        for (const auto& reward : m_leagues.GetRewardsForCurrentPosition(*league)) rewards += ' ' + reward.ToString();
        const FakeLeaderboard& board = league->Leaderboard();
        return fmt::format("{} from {} to {}\nLevels:{}, {} won\nThe player's reward:{}\n{}", league->ID(),
                           board.StartDate().ToText(), board.EndDate().ToText(), levels, league->MasteryLevelProgress,
                           rewards.empty() ? " none" : rewards, Board(m_leagues.GetEntries(*league)));
    }

    void WinAllLevels() {
        auto& progress = m_models.GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>();
        // The index and the flag belong together. If level 300 is the last one available, the text
        // above then reads "Level 300/300 (all won)".
        progress.CurrentLevelIndex = m_availability.GetLastLevelAvailable();
        progress.EndOfContentReached = true;
        m_models.RequestWriteProgressSaveDataToExternal("Debug");
        // The listeners are told last, when the progress they may look up has been changed and its
        // writing requested.
        m_notifier.NotifyListeners("OnMatchGameLevelProgressUpdated");
    }

    void AddTrophies(int trophies) {
        auto* league = m_leagues.GetCurrentLeague();
        // Wins count only for a league the player has joined, otherwise the press is dropped. The
        // button for 5 books them in a single call.
        if (league && league->IsPlayerPresent()) m_leagues.BookWin(*league, trophies);
    }

    EoCLeagueController& m_leagues;
    ZeVEEventController& m_zeve;
    GameDataModelProvider& m_models;
    MatchThree::MatchThreeAvailabilityService& m_availability;
    EventNotifier& m_notifier;
    DebugClock& m_clock;
};
REGISTER_DEBUG_PAGE(LeaguePage);

// What today's settings make of the leagues to come: their dates, their rewards, and how their opponents fare from the
// first hour to the last.
class LeagueSettingsPage : public DebugPage {
public:
    // Both models are copied into the page here. Settings that are refreshed later don't reach it
    // until it is constructed again.
    LeagueSettingsPage(const GlobalRemoteSettingsProvider& settings, DebugClock& clock)
        : m_settings(*settings.GetDataModelCopy<EoCLeagueSettingsModel>()),
          m_opponents(*settings.GetDataModelCopy<FakeLeaderboardsSettingsModel>()),
          m_schedule(m_settings.Schedules),
          m_clock(clock) {}

    void Populate(DebugMenuItems& items) override {
        items.AddLongText([this] { return Calendar() + Rewards(); });
        const ScheduledEvent* next = m_schedule.GetNextEventForDate(m_clock.Now());
        // Without a league to come there is nothing to simulate, so the slider and the standings
        // are left out and the calendar stands alone.
        if (!next) return;
        const std::string id = fmt::format("EoCLeague_{}_Leaderboard", next->Index);
        // Replaces the board of an earlier Populate. The league is chosen here once, so moving the
        // clock afterwards changes the calendar but not this board.
        m_board.emplace(FakeLeaderboard::Data{.ID = id, .StartDate = next->StartDate, .EndDate = next->EndDate},
                        m_opponents);
        items.BeginRow();
        items.AddSlider(
            "Time", 0, 1, [this] { return m_time; }, [this](float time) { m_time = time; });
        items.AddLongText([this] {
            // The slider is a share of the league's length. For a league of 7 days, 0.5 means 84
            // hours after its start, 0 the start and 1 the end.
            const double seconds = TotalSeconds(m_board->EndDate() - m_board->StartDate()) * m_time;
            const DateTime date = m_board->StartDate() + FromSeconds(seconds);
            return date.ToText() + '\n' + Board(m_board->EntriesAt(date));
        });
    }

private:
    std::string Calendar() const {
        constexpr int k_shown = 5;
        // The number covers the whole schedule, while the lines below stop after five leagues.
        std::string text = fmt::format("{} leagues\n", m_schedule.AllScheduledEvents().size());
        const ScheduledEvent* event = m_schedule.GetNextEventForDate(m_clock.Now());
        // Each pass hands the start of the league just listed back to the scheduler to get the one
        // after it. The loop ends early when no further league is scheduled.
        for (int i = 0; event && i < k_shown; ++i, event = m_schedule.GetNextEventForDate(event->StartDate))
            text +=
                fmt::format("League {} - {} to {}\n", event->Index, event->StartDate.ToText(), event->EndDate.ToText());
        return text;
    }
    std::string Rewards() const {
        std::string text;
        for (const RewardBanding& band : m_settings.LeagueSettings.RewardBands) text += band.ToString() + '\n';
        return text;
    }

    // Must stay declared before m_schedule, which is built from its Schedules. Members are
    // initialised in the order of their declaration, whatever the constructor's list says.
    const EoCLeagueSettingsModel m_settings;
    const FakeLeaderboardsSettingsModel m_opponents;
    const RepeatedEventScheduler m_schedule;
    DebugClock& m_clock;
    // Empty until Populate has found a next league. The lambda for the standings is added only
    // after it has been filled.
    std::optional<FakeLeaderboard> m_board;  // of the next league
    // Begins at the end of the league, so the final standings are what the page shows first.
    float m_time = 1;
};
REGISTER_DEBUG_PAGE(LeagueSettingsPage);

}  // namespace

}  // namespace Velmora
