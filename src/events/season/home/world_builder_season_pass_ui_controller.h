#pragma once

#include "core/audio/background_music_dispatcher.h"
#include "core/scenes/world_builder_session_state.h"
#include "economy/player/shop_door.h"
#include "events/season/home/season_pass_tasks.h"
#include "events/season/popups/season_pass_popup.h"
#include "store/purchase/packs/pass_for_sale.h"
#include "world/choices/world_builder_choice_data_provider.h"
#include "world/choices/world_builder_pending_choices_ui_controller.h"
#include "world/story/world_builder_task_controller.h"
#include "world/ui/level_popup_launcher.h"
#include "world/ui/scene_entry.h"

namespace Velmora {

class SeasonPassPurchasePopup;

// Shows the season at home: its beginning, its main screen with all that leads on from there, an offer in its middle, a
// warning before its end, and a farewell. At each visit at most one of them comes by itself.
class WorldBuilderSeasonPassUIController : public engine::Tracked, public IPassForSale {
public:
    WorldBuilderSeasonPassUIController(SeasonPassEventController& seasons, SceneEntrySequencer& sequencer,
                                       const SceneEntry& sceneEntry, SeasonPassTasks& stories,
                                       WorldBuilderTaskController& taskController, LevelPopupLauncher& levelPopups,
                                       WorldBuilderSessionState& session, const ServerSyncedTimeService& clock,
                                       const WorldBuilderChoiceDataProvider& choices);

    // The main screen has closed, and what the player has seen there may have changed.
    engine::Event<> OnSeasonPassPopupClosedEvent;

    // What fits how the season stands. False when there is nothing to show.
    bool TryPresentRelevantPopup();

    // --- IPassForSale
    std::string GetPurchasableID() const override;
    void PresentBehindShop() override;

    // --- what is due
    bool ShouldShowSeasonPassWBIntroSequence() const;
    bool ShouldShowMidEventPurchasePopup() const;
    bool ShouldShowEventEndingSoonPopup() const;
    bool ShouldShowEndedPopup() const;
    bool ShouldShowLockedHypePopup() const;
    bool ShouldShowStartSeasonPopup() const;
    bool ShouldShowSeasonPassPopup() const;

    // --- for developers
    void ShowMidEventPurchasePopup() { Start(OfferInMidEvent()); }
    void ShowSeasonPassEndingSoonPopupTest() { Start(WarnOfEnd()); }

private:
    void Initialise();
    // It only announces something, or offers it.
    bool CanOpeningCeremonyWait() const;
    // A pass may be paid for when its season is over: it still brings what was reached. None otherwise.
    SeasonPassEventData* FindLateGifts() const;
    void PlanSteps(SceneEntryPlan& plan);
    void Start(engine::Routine routine) { engine::RoutineRunner::Start(std::move(routine), this); }

    // Each ends when the player has closed everything that belongs to it.
    engine::Routine ShowOpeningCeremony();
    engine::Routine ShowHype();
    engine::Routine EnterSeason(SeasonPassPopup::LaunchContext context);
    engine::Routine OfferInMidEvent();
    engine::Routine WarnOfEnd();
    engine::Routine SayGoodbye();
    engine::Routine HandOverGifts(engine::Ref<SeasonPassEventData> season);
    engine::Routine SellPass();
    engine::Routine ShowSeasonPassPopup(SeasonPassPopup::LaunchContext context, std::string finishedTask = {});
    engine::Routine TellStory(std::string taskId);

    void OnTaskCompleted(const TaskContext& task);
    void ShowPurchasePopup();
    void SetUpPurchase(SeasonPassPurchasePopup& popup) const;
    void ShowPreview(const std::vector<std::string>& unlockableIds);

    SeasonPassEventController& m_seasons;
    const SceneEntry& m_sceneEntry;
    SeasonPassTasks& m_stories;
    WorldBuilderTaskController& m_taskController;
    LevelPopupLauncher& m_levelPopups;
    WorldBuilderSessionState& m_session;
    const ServerSyncedTimeService& m_clock;
    const WorldBuilderChoiceDataProvider& m_choices;
    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<WorldBuilderPendingChoicesUIController> m_previews;
    engine::Inject<BackgroundMusicDispatcher> m_music;
    engine::Inject<IShopDoor> m_shop;
    engine::Inject<SeasonPassRewards> m_rewards;
    engine::Inject<SeasonPassRewardAssetProvider> m_pictures;
    engine::Inject<WorldObjectRewardCeremony> m_worldObjects;
    engine::Inject<IWorldBuilderUI> m_ui;
    engine::Ref<SeasonPassEventData> m_season;
    engine::Ref<SeasonPassPopup> m_popup;
    bool m_isTellingStory = false;
};

}  // namespace Velmora
