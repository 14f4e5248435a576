/*
 * Follows rewarded adverts from the request to the gift, with a practice provider in place of a
 * real one. The fixture notes what it is told in three lists: the gifts, how each request ended,
 * and the contexts of the adverts that were seen. A test sets the provider's behaviour, asks, lets
 * game time pass and compares the lists. Payment, leaving early, daily limits, rests between
 * adverts and offers made in advance are covered.
 */
#include <gmock/gmock.h>

#include "analytics/adverts/practice/practice_adverts.h"
#include "analytics/adverts/stu_advertisement_service.h"
#include "analytics/signals/advert_signals.h"
#include "core/popups/popup_manager.h"
#include "engine/base/storage/joint_write.h"
#include "ui/game_with_player.h"

namespace Velmora {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using Behaviour = PracticeAdvertsSettings::Behaviour;

// A player who looks at posters.
struct Adverts : GameWithPlayer {
    Adverts() {
        project.Single<PracticeAdverts>().As<IAdProvider>();
        project.Single<AdService>().AtStart();
        project.Single<STUAdvertisementService>().As<IAdvertisementService>();
        popups = engine::Instantiate<PopupManager>("Prefabs/UI/PopupLayer");
        adverts = &project.Get<IAdvertisementService>();
        project.Start();
        // Set after the start and kept short, so that the four seconds of Watch are enough for a
        // whole poster.
        Practice().posterSeconds = 1;
        project.Get<engine::SignalBus>().Subscribe<AdSeenSignal>(
            this, [this](const AdSeenSignal& signal) { seen.push_back(signal.Context); });
    }
    PracticeAdvertsSettings& Practice() { return project.Get<PracticeAdverts>().settings; }
    void Ask(AdPlacements placement) {
        adverts->ShowRewardedAd(
            placement,
            [this](const ItemInformation& reward) {
                // If the game stopped between two separate writes, the player could have the gift
                // without the note of it, or the other way round.
                EXPECT_TRUE(engine::JointWrite::IsOpen()) << "the gift, and that he has had it, are stored as one";
                rewards.push_back(reward);
            },
            [this](bool wasWatched) { ends.push_back(wasWatched); });
    }
    void Watch(AdPlacements placement) {
        Ask(placement);
        Play(4);
    }
    // Null when no popup is open, and also when the one on top is something else, such as a
    // message.
    PosterPopup* Poster() const { return dynamic_cast<PosterPopup*>(popups->CurrentPopup()); }
    PlacementConfiguration Rules(AdPlacements placement) {
        const auto settings =
            project.Get<GlobalRemoteSettingsProvider>().GetDataModelCopy<AdvertisementSettingsModel>();
        // The placement has to be listed in the settings, as the entry found is copied out at
        // once.
        return *std::ranges::find(settings->Placements, engine::EnumName(placement),
                                  &PlacementConfiguration::PlacementId);
    }
    void Pass(TimeSpan time) {
        auto& clock = project.Get<ServerSyncedTimeService>();
        // Adds to the offset that is there, so several calls sum up and a negative time sets the
        // clock back. The frame played after it lets the game take notice.
        clock.SetOffset(clock.Offset() + time);
        Play(k_frame);
    }

    PopupManager* popups = nullptr;
    IAdvertisementService* adverts = nullptr;
    std::vector<ItemInformation> rewards;
    std::vector<bool> ends;
    std::vector<std::string> seen;
};

TEST_F(Adverts, PayOnceAndOnlyWhoHasWatched) {
    struct Case {
        Behaviour behaviour;
        bool isPaid;
        // Whether a poster came up at all. BreaksOff shows one and still pays nothing, so it needs
        // no message.
        bool isThere = true;
    };
    for (const Case& tried :
         {Case{Behaviour::Usual, true}, Case{Behaviour::ReportsTwice, true}, Case{Behaviour::Refuses, false, false},
          Case{Behaviour::BreaksOff, false}, Case{Behaviour::FindsNothing, false, false},
          Case{Behaviour::NeverAnswers, false, false}}) {
        SCOPED_TRACE(engine::EnumName(tried.behaviour));
        rewards.clear();
        ends.clear();
        seen.clear();
        Practice().behaviour = tried.behaviour;
        const engine::LogCapture log;
        Ask(AdPlacements::Lives);
        // NeverAnswers ends only when the service gives up, so each case plays two seconds longer
        // than the longest wait.
        Play(AdService::k_longestWait + 2);
        EXPECT_THAT(ends, ElementsAre(tried.isPaid)) << "whoever waits is told, and once";
        EXPECT_EQ(rewards.size(), tried.isPaid ? 1u : 0u);
        EXPECT_EQ(seen.size(), rewards.size());
        EXPECT_EQ(popups->HasNoActivePopup(), tried.isThere) << "he hears that there is no poster";
        // An open message would otherwise still be there in the next case, which counts on an
        // empty screen.
        if (AbstractPopupController* message = popups->CurrentPopup()) message->Dismiss(true);
    }
}

TEST_F(Adverts, CanBeLeftAndAreNotPaidThen) {
    Ask(AdPlacements::Lives);
    Play(2.5);
    ASSERT_TRUE(Poster());
    // Asked while the first poster is up. This request is turned down at once, before any time is
    // played, and the first one gets its answer only after the close button.
    Ask(AdPlacements::Lives);
    EXPECT_THAT(ends, ElementsAre(false)) << "one at a time";
    Poster()->OnCloseButtonPressed();
    Play(1);
    EXPECT_THAT(ends, ElementsAre(false, false));
    EXPECT_TRUE(popups->HasNoActivePopup()) << "he knows why himself";
    EXPECT_THAT(rewards, testing::IsEmpty());
}

TEST_F(Adverts, RestAndAreUsedUpForADay) {
    // Taken from the settings, so the test follows them: with a limit of 3 it watches three times
    // and is refused the fourth.
    const int limit = Rules(AdPlacements::LevelRetry).DailyLimit;
    ASSERT_GT(limit, 0);
    for (int i = 0; i < limit; ++i) {
        ASSERT_TRUE(adverts->IsAdEnabled(AdPlacements::LevelRetry)) << i;
        Watch(AdPlacements::LevelRetry);
    }
    EXPECT_FALSE(adverts->IsAdEnabled(AdPlacements::LevelRetry));
    Pass(24h);
    EXPECT_TRUE(adverts->IsAdEnabled(AdPlacements::LevelRetry));

    const std::chrono::seconds rest(Rules(AdPlacements::LevelStart).AdCooldownInSeconds);
    Watch(AdPlacements::LevelStart);
    // For a rest of 60 seconds this stops at 50, where the placement must still be closed, and the
    // next ten seconds open it.
    Pass(rest - 10s);
    EXPECT_FALSE(adverts->IsAdEnabled(AdPlacements::LevelStart));
    Pass(10s);
    EXPECT_TRUE(adverts->IsAdEnabled(AdPlacements::LevelStart));
    Watch(AdPlacements::LevelStart);
    // The last advert now lies two days in the future. It must not keep the placement closed until
    // then.
    Pass(-48h);
    EXPECT_TRUE(adverts->IsAdEnabled(AdPlacements::LevelStart)) << "the clock was set back";
}

TEST_F(Adverts, AreOfferedOnceTheyAreThere) {
    std::vector<bool> answers;
    adverts->RequestAd(AdPlacements::TaskBar, [&answers](bool isThere) { answers.push_back(isThere); });
    // No frame has been played since the request, so nothing can be offered yet.
    EXPECT_FALSE(adverts->CanOffer(AdPlacements::TaskBar));
    Play(2);
    EXPECT_THAT(answers, ElementsAre(true)) << "whoever asked first is told";
    EXPECT_TRUE(adverts->CanOffer(AdPlacements::TaskBar));
    EXPECT_FALSE(adverts->CanOffer(AdPlacements::GiftPost)) << "the gift of the day is free";
}

}  // namespace
}  // namespace Velmora
