/*
 * Decides which season popup is due at home and leads the player through it. On a scene entry
 * PlanSteps refreshes the season and plans one step, whose routine hands over late gifts and then
 * shows at most one of the other sequences. Taps come in through TryPresentRelevantPopup and use
 * the same routines. These wait for popups, stories and gifts, so m_season and m_popup may have
 * changed after each wait and are checked again where that matters. Popup handlers mostly just
 * note a wish, which the routine acts on after the popup has closed.
 */
#include "events/season/home/world_builder_season_pass_ui_controller.h"

#include "analytics/signals/event_signals.h"
#include "core/utils/log_utils.h"
#include "economy/ui/gifts/gift_award_placeholder_popup.h"
#include "economy/unlockables/world_builder_unlockable_utils.h"
#include "engine/base/storage/joint_write.h"
#include "events/season/popups/season_pass_messages.h"
#include "events/season/popups/season_pass_purchase_popup.h"
#include "hidden_object/replay/hog_replayable_reward.h"
#include "ui/layout/ui_utils.h"
#include "world/scene/held_screen.h"

namespace Velmora {

namespace {

// Opens a popup when those before it are closed, and ends when it has gone itself.
template <class Popup, class SetUp>
engine::Routine ShowUntilClosed(PopupManager& popups, SetUp setUp) {
    // The callers' set-up functions may hold references to their locals, since the callers wait
    // here and their frames live on meanwhile.
    const engine::Ref<Popup> popup = popups.Enqueue<Popup>(setUp);
    co_await UI::UIUtils::WaitForUserToClosePopup(popup);
}

// The season's music can be played for as long as one of its stories is told.
class StoryMusic {
public:
    StoryMusic(BackgroundMusicDispatcher& dispatcher, BackgroundMusicDispatcher::Settings music)
        : m_dispatcher(dispatcher), m_music(std::move(music)) {
        // Uses the member, because the parameter has been moved from by now. The same settings are
        // given back when the music is removed.
        m_dispatcher.InjectMusicSettings(m_music);
    }
    ~StoryMusic() { m_dispatcher.RemoveMusicSettings(m_music); }
    // A copy would take the music away a second time when it is destroyed.
    StoryMusic(const StoryMusic&) = delete;
    StoryMusic& operator=(const StoryMusic&) = delete;

private:
    BackgroundMusicDispatcher& m_dispatcher;
    const BackgroundMusicDispatcher::Settings m_music;
};

}  // namespace

WorldBuilderSeasonPassUIController::WorldBuilderSeasonPassUIController(
    SeasonPassEventController& seasons, SceneEntrySequencer& sequencer, const SceneEntry& sceneEntry,
    SeasonPassTasks& stories, WorldBuilderTaskController& taskController, LevelPopupLauncher& levelPopups,
    WorldBuilderSessionState& session, const ServerSyncedTimeService& clock,
    const WorldBuilderChoiceDataProvider& choices)
    : m_seasons(seasons),
      m_sceneEntry(sceneEntry),
      m_stories(stories),
      m_taskController(taskController),
      m_levelPopups(levelPopups),
      m_session(session),
      m_clock(clock),
      m_choices(choices) {
    // The constructor only listens. The season is first looked up by Initialise.
    sequencer.PlanningEvent.Add(this, &WorldBuilderSeasonPassUIController::PlanSteps);
    taskController.OnTaskCompleted.Add(this, &WorldBuilderSeasonPassUIController::OnTaskCompleted);
}

void WorldBuilderSeasonPassUIController::Initialise() {
    // The refresh must come first, since it may change which season is the current one. Afterwards
    // m_season may be null.
    m_seasons.Refresh();
    m_season = m_seasons.Current();
}

void WorldBuilderSeasonPassUIController::PlanSteps(SceneEntryPlan& plan) {
    Initialise();
    if (!ShouldShowSeasonPassWBIntroSequence()) return;
    // What can't wait takes precedence over popup requests that are still pending in the session.
    if (!CanOpeningCeremonyWait()) m_session.OverrideAnyPendingPopupRequestsForSeasonPass();
    plan.Add(
        {.type = SequenceTaskType::SeasonPass,
         .body =
             [this](const SceneEntryTask::Pointer& task) {
                 task->MarkPopupShown();
                 // The lambda gets what it needs as parameters, not captures: a routine keeps its
                 // parameters in its frame, while captures would go with the lambda, which is gone
                 // before the first wait is over.
                 Start([](WorldBuilderSeasonPassUIController& self, SceneEntryTask::Pointer step) -> engine::Routine {
                     co_await self.ShowOpeningCeremony();
                     step->Complete();
                 }(*this, task));
             },
         .waitsForTransition = true,
         .isPopup = true,
         .canWait = CanOpeningCeremonyWait()});
}

// --- what is due

bool WorldBuilderSeasonPassUIController::ShouldShowSeasonPassWBIntroSequence() const {
    // Late gifts stand outside the check for m_season, because they belong to an archived season
    // and may be due with no current one. Each condition here has its branch in
    // ShowOpeningCeremony; a new one needs both, or a step is planned that shows nothing.
    return FindLateGifts() || (m_season && (ShouldShowMidEventPurchasePopup() || ShouldShowEventEndingSoonPopup() ||
                                            ShouldShowEndedPopup() || ShouldShowLockedHypePopup() ||
                                            ShouldShowStartSeasonPopup() || ShouldShowSeasonPassPopup()));
}

bool WorldBuilderSeasonPassUIController::CanOpeningCeremonyWait() const {
    // That leaves the hype, the start and the offer in mid-season as things that may be put off.
    return !FindLateGifts() && !ShouldShowEventEndingSoonPopup() && !ShouldShowEndedPopup() &&
           !ShouldShowSeasonPassPopup();
}

SeasonPassEventData* WorldBuilderSeasonPassUIController::FindLateGifts() const {
    // Gives the first match only. Further archived seasons with gifts get their turn at a later
    // planning.
    for (SeasonPassEventData* season : m_seasons.GetEvents()) {
        if (season->EventState == SeasonPassEventState::Archived && season->SaveData().HasBeenActivated &&
            season->HasCollectableReward())
            return season;
    }
    return nullptr;
}

bool WorldBuilderSeasonPassUIController::ShouldShowMidEventPurchasePopup() const {
    // Null when there is no season or when its terms hold no such offer, so the conditions below
    // can use terms freely.
    const auto* terms = m_season && m_season->Terms.MidEventPopupData ? &*m_season->Terms.MidEventPopupData : nullptr;
    // Both limits include their own value. MinimumHoursLeftToRun works as an upper bound: with 48
    // the offer can come once 48 hours or less are left. With a pause of 3600 seconds, an offer
    // seen 3000 seconds ago still holds the next one back.
    return terms && m_season->EventState == SeasonPassEventState::Active && !m_season->HasPurchasedPremiumPass() &&
           m_season->CurrentTier() >= terms->MinimumTierShown &&
           TotalSeconds(m_clock.UtcNow() - m_season->SaveData().LastTimeMidEventPopupSeen) >=
               terms->MinimumSecondsBetweenPopups &&
           TotalHours(m_season->TimeLeft()) <= terms->MinimumHoursLeftToRun &&
           m_session.TransitionOrigin == WorldBuilderTransitionOrigin::MatchThree &&
           !m_season->HasPendingTierUpgradeCeremony() &&
           m_rewards->IsPassSoldIn(SeasonPassRewards::k_midEventPurchasable, *m_season);
}

bool WorldBuilderSeasonPassUIController::ShouldShowEventEndingSoonPopup() const {
    if (!m_season || m_season->EventState != SeasonPassEventState::Active) return false;
    const std::chrono::hours before(m_season->View.EndingSoonPopupTriggerPointInHours),
        pause(m_season->View.EndingSoonPopupMaxFrequencyInHours);
    // SinceLastSeenEndingSoonPopup is a point in time, not a span. With a pause of 8 hours, a
    // warning seen at 10:00 may come again just after 18:00.
    return m_season->TimeLeft() < before && m_sceneEntry.TransitionedFromScene() == "M3" &&
           !m_season->HasPendingTierUpgradeCeremony() &&
           m_season->SaveData().SinceLastSeenEndingSoonPopup + pause < m_clock.UtcNow();
}

bool WorldBuilderSeasonPassUIController::ShouldShowEndedPopup() const {
    // A season that was not activated ends without a goodbye.
    return m_season && m_season->EventState == SeasonPassEventState::Ended && m_season->SaveData().HasBeenActivated;
}

bool WorldBuilderSeasonPassUIController::ShouldShowLockedHypePopup() const {
    return m_season && m_season->EventState == SeasonPassEventState::Locked &&
           !m_season->SaveData().HasSeenLockedHypePopup;
}

bool WorldBuilderSeasonPassUIController::ShouldShowStartSeasonPopup() const {
    // This has a flag of its own, so who saw the hype while the season was locked is still told
    // when it can start.
    return m_season && m_season->EventState == SeasonPassEventState::LockedPending &&
           !m_season->SaveData().HasSeenSeasonStartPopup;
}

bool WorldBuilderSeasonPassUIController::ShouldShowSeasonPassPopup() const {
    // The session's request stays set until ShowSeasonPassPopup clears it.
    return m_season && m_season->EventState == SeasonPassEventState::Active &&
           (m_season->HasPendingTierUpgradeCeremony() || m_session.RequestPresentSeasonPassPopup);
}

// --- what comes by itself

engine::Routine WorldBuilderSeasonPassUIController::ShowOpeningCeremony() {
    // Everything is asked anew here, as time may have passed since the planning. Late gifts come
    // in addition to what follows.
    if (const engine::Ref<SeasonPassEventData> late = FindLateGifts()) co_await HandOverGifts(late);
    // Only one branch runs. If the offer and the warning are both due, the offer is shown, and the
    // warning stays due because only WarnOfEnd writes its time.
    if (ShouldShowLockedHypePopup() || ShouldShowStartSeasonPopup()) co_await ShowHype();
    else if (ShouldShowEndedPopup()) co_await SayGoodbye();
    else if (m_season && m_season->HasPendingTierUpgradeCeremony())
        co_await ShowSeasonPassPopup(SeasonPassPopup::LaunchContext::Forced);
    else if (ShouldShowMidEventPurchasePopup()) co_await OfferInMidEvent();
    else if (ShouldShowEventEndingSoonPopup()) co_await WarnOfEnd();
    else if (ShouldShowSeasonPassPopup()) co_await ShowSeasonPassPopup(SeasonPassPopup::LaunchContext::Forced);
}

engine::Routine WorldBuilderSeasonPassUIController::ShowHype() {
    // Read before the popup opens, because the state may change while it is up.
    const bool isStart = m_season->EventState == SeasonPassEventState::LockedPending;
    // Saved before the popup is shown, so it counts as seen even if the game is closed meanwhile.
    m_season->SaveData().HasSeenLockedHypePopup = true;
    m_season->RequestSave();
    // The press handler shares this flag, so it stays valid even if the popup should outlive the
    // routine.
    const auto wantsIn = std::make_shared<bool>(false);
    co_await ShowUntilClosed<SeasonPassHypePopup>(*m_popupManager, [this, &wantsIn](SeasonPassHypePopup& popup) {
        popup.Init(*m_season);
        popup.StartPressedEvent.Add(this, [wantsIn] { *wantsIn = true; });
    });
    // A locked season can't be entered yet, so its hype ends here whatever was pressed.
    if (!isStart || !m_season) co_return;
    m_season->SaveData().HasSeenSeasonStartPopup = true;
    m_season->RequestSave();
    // The season begins now, and levels pay for it; who has other plans looks at it later.
    m_season->RequestStateUpdate();
    if (*wantsIn) co_await EnterSeason(SeasonPassPopup::LaunchContext::Forced);
}

// The first story comes with the first look that he asks for, whenever that is.
engine::Routine WorldBuilderSeasonPassUIController::EnterSeason(SeasonPassPopup::LaunchContext context) {
    // May be empty. Then IsTaskDue says no and the popup opens directly.
    const std::string intro = m_season->View.StartPopupIntroTask;
    if (m_stories.IsTaskDue(*m_season, intro)) co_await TellStory(intro);
    co_await ShowSeasonPassPopup(context);
}

engine::Routine WorldBuilderSeasonPassUIController::OfferInMidEvent() {
    if (!m_season) co_return;
    const auto wasBought = std::make_shared<bool>(false);
    // The pause until the next offer is counted from the opening, not from the closing.
    m_season->SaveData().LastTimeMidEventPopupSeen = m_clock.UtcNow();
    m_season->RequestSave();
    co_await ShowUntilClosed<SeasonPassMidEventPurchasePopup>(
        *m_popupManager, [this, &wasBought](SeasonPassMidEventPurchasePopup& popup) {
            popup.Setup(*m_season, SeasonPassRewards::k_midEventPurchasable);
            popup.PurchaseSuccessfulEvent.Add(this, [wasBought] { *wasBought = true; });
        });
    // The buyer is led straight to the pass and its gifts.
    if (*wasBought) co_await ShowSeasonPassPopup(SeasonPassPopup::LaunchContext::User_Input);
}

engine::Routine WorldBuilderSeasonPassUIController::WarnOfEnd() {
    if (!m_season) co_return;
    const auto wantsToSeeIt = std::make_shared<bool>(false);
    // Starts the pause that ShouldShowEventEndingSoonPopup measures.
    m_season->SaveData().SinceLastSeenEndingSoonPopup = m_clock.UtcNow();
    m_season->RequestSave();
    co_await ShowUntilClosed<SeasonPassEndingSoonPopup>(
        *m_popupManager, [this, &wantsToSeeIt](SeasonPassEndingSoonPopup& popup) {
            popup.Init(*m_season);
            popup.OnOpenSeasonPassPressed.Add(this, [wantsToSeeIt] { *wantsToSeeIt = true; });
        });
    if (*wantsToSeeIt) co_await ShowSeasonPassPopup(SeasonPassPopup::LaunchContext::Forced);
}

engine::Routine WorldBuilderSeasonPassUIController::SayGoodbye() {
    // The gifts must be handed over before CanTerminate is set, since the season may be put away
    // from then on.
    co_await HandOverGifts(m_season);
    // A second touch may have been faster.
    if (!m_season || m_season->SaveData().CanTerminate) co_return;
    // Its course goes on from here, and puts it away.
    m_season->SaveData().CanTerminate = true;
    m_season->RequestSave();
    // The popup itself reads nothing from the season, which may already be on its way out.
    co_await ShowUntilClosed<SeasonPassEventOverPopup>(*m_popupManager, [](SeasonPassEventOverPopup&) {});
}

// What the player has reached and not collected is his.
engine::Routine WorldBuilderSeasonPassUIController::HandOverGifts(engine::Ref<SeasonPassEventData> season) {
    // The season is a parameter because it may be an archived one and not m_season.
    if (!season) co_return;
    GiftAward gift{.textKey = "T[SEASON_GIFT]", .isCredited = true, .occasion = ItemReceivedSignal::k_seasonFarewell};
    {
        // Collecting and saving share one JointWrite and come before anything is shown. The popup
        // and ceremonies below only present what has already been collected.
        const engine::JointWrite together;
        gift.rewards = m_rewards->CollectAll(*season);
        m_worldObjects->Save(gift.rewards);
    }
    // SayGoodbye comes here for each ended season, also when nothing was left to collect. No empty
    // gift is shown then.
    if (gift.rewards.empty()) co_return;
    for (const ItemInformation& item : gift.rewards) {
        // The pictures of scenes are registered before the gift popup is queued. Items that don't
        // decode to a scene are passed over.
        if (const auto scene = HiddenObject::HOGReplayableRewardUtils::TryDecodeHOGReplayableFromItemID(item.ItemID))
            m_pictures->RegisterSceneIcon(*season, *scene);
    }
    // Held as a local until the routine ends, so it spans both the gift popup and the ceremonies
    // in the world.
    const HeldScreen screen(&*m_ui, WorldBuilderUIMode::UIHiddenMode);
    co_await engine::UntilDone(
        [&](auto done) { GiftAwardPlaceholderPopup::EnqueueGift(*m_popupManager, gift, std::move(done)); });
    co_await m_worldObjects->PerformCeremonies(gift.rewards);
}

// --- what the player asks for

bool WorldBuilderSeasonPassUIController::TryPresentRelevantPopup() {
    Initialise();
    // An open season popup counts as presented, so a second tap starts nothing. Without a popup
    // and a season the answer is false.
    if (!m_season || m_popup) return m_popup;
    // True means that a routine was started, which may still have to wait for other popups.
    switch (m_season->EventState) {
        case SeasonPassEventState::Locked:
        case SeasonPassEventState::LockedPending: Start(ShowHype()); return true;
        case SeasonPassEventState::Active:
            Start(EnterSeason(SeasonPassPopup::LaunchContext::User_Input));
            return true;
        case SeasonPassEventState::Ended: Start(SayGoodbye()); return true;
        default: return false;
    }
}

engine::Routine WorldBuilderSeasonPassUIController::ShowSeasonPassPopup(SeasonPassPopup::LaunchContext context,
                                                                        std::string finishedTask) {
    // What the player chose in the popup. The handlers fill it in, and it is acted on after
    // closing.
    struct Wish {
        bool toPlay = false;
        std::string story;
    };
    // Cleared even if the popup is already open, or the request would call it up again at the next
    // entry.
    m_session.RequestPresentSeasonPassPopup = false;
    if (m_popup) co_return;
    // One round for each showing. A gift with a story closes the popup, the story is told, and the
    // popup returns with it as the finished task. Tapping the free gift of tier 3 asks for
    // T[TIER_3]; round two starts with that key, and if no other story is chosen there, the loop
    // ends.
    for (bool isAsked = true; isAsked;) {
        // Checked in each round, since the season can run out during a story. The goodbye below
        // then takes over.
        if (!m_season || m_season->EventState == SeasonPassEventState::Ended) break;
        // New for each round, so a wish from the last one can't be carried out twice.
        const auto wish = std::make_shared<Wish>();
        co_await ShowUntilClosed<SeasonPassPopup>(*m_popupManager, [&](SeasonPassPopup& popup) {
            m_popup = &popup;
            popup.SetLaunchContext(context == SeasonPassPopup::LaunchContext::Forced ? "forced" : "user_input");
            // Hands the finished task over once and leaves it empty, so a later round doesn't get
            // it again by mistake.
            popup.Init(*m_season, std::exchange(finishedTask, {}));
            popup.OnPlayButtonPressed.Add(this, [wish] { wish->toPlay = true; });
            popup.OnTaskRewardEvent.Add(this, [wish](const std::string& task) { wish->story = task; });
            // Pushed on top instead of queued, because a queued popup would wait for this one to
            // close.
            popup.OnInfoButtonPressed.Add(this, [this] { m_popupManager->Push<SeasonPassInfoPopup>(); });
            popup.OnPurchasePremiumButtonPressed.Add(this, &WorldBuilderSeasonPassUIController::ShowPurchasePopup);
            popup.OnPreviewPressed.Add(this, &WorldBuilderSeasonPassUIController::ShowPreview);
        });
        // Raised after each round, before any story, so that listeners such as the icon can draw
        // themselves anew.
        OnSeasonPassPopupClosedEvent.Raise();
        isAsked = !wish->story.empty();
        if (isAsked) {
            co_await TellStory(wish->story);
            finishedTask = wish->story;
        }
        // The level popup is launched after the season popup has closed, and the routine waits
        // until it reports that it is done.
        if (wish->toPlay) {
            co_await engine::UntilDone([&](auto done) {
                m_levelPopups.DirectlyLaunchLevelSelectPopupFromPopup(MatchThreeTransitionOrigin::SeasonPass,
                                                                      PopupManager::LaunchTypes::Enqueue, done);
            });
        }
    }
    // The player may have taken the last gift, or the time has run out only now.
    if (m_season && m_season->RequestStateUpdate) m_season->RequestStateUpdate();
    // If the update above has ended the season, the goodbye follows at once and not only at the
    // next scene entry.
    if (ShouldShowEndedPopup()) co_await SayGoodbye();
}

std::string WorldBuilderSeasonPassUIController::GetPurchasableID() const {
    // Asks the controller directly, since m_season is only as fresh as the last Initialise. An
    // empty ID means that there is no pass to sell: no active season, or one already bought.
    const SeasonPassEventData* season = m_seasons.GetActiveEvent();
    return season && !season->HasPurchasedPremiumPass() ? season->Terms.PremiumPassPurchasableID : std::string();
}

// The shop is open, so its door only tells when it has closed.
void WorldBuilderSeasonPassUIController::PresentBehindShop() {
    // The shop may close after this controller has gone, so the callback holds a Ref and checks
    // it.
    m_shop->LaunchShop(false, [self = engine::Ref(this)] {
        if (self) self->Start(self->SellPass());
    });
}

engine::Routine WorldBuilderSeasonPassUIController::SellPass() {
    // The season may have changed while the shop was open.
    Initialise();
    if (!m_season) co_return;
    co_await ShowUntilClosed<SeasonPassPurchasePopup>(*m_popupManager,
                                                      [this](SeasonPassPurchasePopup& popup) { SetUpPurchase(popup); });
    // Looks at the season itself and not at a popup event, so the pass opens whenever it is owned
    // by now.
    if (m_season && m_season->HasPurchasedPremiumPass())
        co_await ShowSeasonPassPopup(SeasonPassPopup::LaunchContext::Forced);
}

void WorldBuilderSeasonPassUIController::SetUpPurchase(SeasonPassPurchasePopup& popup) const {
    // Shared by both ways to the purchase popup. The caller must have made sure that m_season is
    // there.
    popup.SetLaunchContext("User_Input");
    popup.Setup(*m_season, m_season->Terms.PremiumPassPurchasableID);
}

void WorldBuilderSeasonPassUIController::ShowPurchasePopup() {
    // Lies on top of the season popup, which stays open below and is told of a purchase directly.
    // That is why no routine has to open it again, unlike in SellPass.
    m_popupManager->Push<SeasonPassPurchasePopup>([this](SeasonPassPurchasePopup& popup) {
        SetUpPurchase(popup);
        popup.PurchaseSuccessfulEvent.Add(this, [this] {
            if (m_popup) m_popup->ShowPremiumPassPurchased();
        });
    });
}

// Of several looks for one place the last one is shown.
void WorldBuilderSeasonPassUIController::ShowPreview(const std::vector<std::string>& unlockableIds) {
    // Another finger may have begun something else, such as a gift that is put in its place.
    if (!m_popup || !m_popup->IsInteractive() || m_popupManager->CurrentPopup() != m_popup.Get()) return;
    engine::OrderedMap<std::string, std::string> choices;
    for (const std::string& id : unlockableIds) {
        // IDs that don't name a look, or whose look belongs to no known place, are left out.
        const auto look = WorldBuilderUnlockableUtils::TryParseWBCollectionFromID(id);
        const auto* place = look ? m_choices.TryGetChoiceSetFromChoice(look->choice) : nullptr;
        // Keyed by place, so a later look replaces an earlier one: of A and B for one place and C
        // for another, B and C remain.
        if (place) choices[place->ChoiceSetID] = look->choice;
    }
    std::vector<std::string> ids;
    for (const auto& [place, choice] : choices) ids.push_back(choice);
    const auto& view = m_season->View;
    // The locks are overridden so that looks can be shown before the player owns them. The message
    // depends on whether he has the pass.
    Start(m_previews->ShowPreviewOfWorldBuilderItems(
        {.items = m_choices.GetNodeGroupChoicePairsFromChoiceIDs(ids),
         .messageKey = m_season->HasPurchasedPremiumPass() ? view.WBItemPreviewHeaderPassPurchasedLocaleKey
                                                           : view.WBItemPreviewHeaderPassNotPurchasedLocaleKey,
         .overrideLocks = true}));
}

// --- the season's stories

engine::Routine WorldBuilderSeasonPassUIController::TellStory(std::string taskId) {
    // Completion and failure set the same flag, so the caller goes on in both cases. It is shared
    // because the handlers may be kept longer than this routine.
    const auto isOver = std::make_shared<bool>(false);
    // Plays until the routine's frame is gone, which covers the whole story without a call to stop
    // it.
    const StoryMusic music(*m_music, m_stories.LoadMusic(*m_season, taskId));
    // Tells OnTaskCompleted to stay out, as the one who called TellStory goes on by itself.
    m_isTellingStory = true;
    // Added before the start, so that a failure at once is heard too. The flag's address serves as
    // the listener's key, which lets RemoveAll below take off just this handler.
    m_taskController.OnTaskFailed.Add(&m_isTellingStory, [isOver](TaskResult) { *isOver = true; });
    m_taskController.StartActionsForTasks(TaskSourceType::SeasonPassEvent, m_season->ID, taskId, {},
                                          [isOver] { *isOver = true; });
    const auto untilOver = engine::Until([isOver] { return *isOver; });
    co_await untilOver;
    m_taskController.OnTaskFailed.RemoveAll(&m_isTellingStory);
    m_isTellingStory = false;
}

// One that has led into another scene ends when the player is home again.
void WorldBuilderSeasonPassUIController::OnTaskCompleted(const TaskContext& task) {
    // Stories told by TellStory are followed up by their caller. Without this check the popup
    // would be asked for twice.
    if (m_isTellingStory || task.SourceType != TaskSourceType::SeasonPassEvent) return;
    Initialise();
    if (!m_season || m_season->ID != task.TaskManagerKey)
        return LogUtils::ErrorLog("Trying to launch popup for eventID " + task.TaskManagerKey +
                                  " but no current event is set in SeasonPassUIController");
    // A finished intro opens nothing here. Any other story brings the popup back with its key, as
    // the loop in ShowSeasonPassPopup would have done.
    const bool isIntro = task.Key == m_season->View.StartPopupIntroTask;
    if (!isIntro) Start(ShowSeasonPassPopup(SeasonPassPopup::LaunchContext::Forced, task.Key));
}

}  // namespace Velmora
