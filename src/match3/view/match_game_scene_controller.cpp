/*
 * Sets up the services of a match and leads it from loading to play. OnStart prepares music and
 * board and loads the chosen level, or leaves the scene if there is none or it can't be played.
 * The goals are then told in a popup while the board is hidden; when it closes, or if it can't be
 * shown, the board fades in and BeginGameplay hands over to the player. From then on Update
 * carries the moves left to the display and chooses the variation of the music.
 */
#include "match3/view/match_game_scene_controller.h"

#include "autotest/hooks/game_hooks.h"
#include "board/view/board_view_bindings.h"
#include "core/services/user_properties_signal.h"
#include "core/utils/bind_record.h"
#include "core/utils/log_utils.h"
#include "engine/scene/scene.h"
#include "match3/boosts/boost_inventory_listener.h"
#include "match3/flow/bonus_ceremonies.h"
#include "match3/flow/objective_popups.h"
#include "match3/game/match3_bindings.h"
#include "match3/game/match_attempt_recorder.h"
#include "match3/view/grid_gravity_overlay.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(MatchGameSceneController);

namespace {

void InstallMatchGame(engine::Container& container) {
    auto& signals = container.Get<engine::SignalBus>();
    signals.Declare<SelectBoostSignal>();
    signals.Declare<ClearBoostSignal>();
    signals.Declare<ConsumeBoostSignal>();
    Grid::BindBoardView(container);
    BindMatchGame(container);
    // The overlay and the background provider keep references to their settings, so these records
    // are bound in the same container.
    BindRecord<GridGravityOverlay::Settings>(container, "Settings/GravityOverlay");
    container.Single<GridGravityOverlay>().AtStart();
    BindRecord<MatchBackgroundProvider::Settings>(container, "Settings/MatchBackgrounds");
    container.Single<MatchBackgroundProvider>();
    container.Single<BoostInventoryListener>().AtStart();
    container.Single<BonusCeremonies>();
    container.Single<AdRewardCeremonyController>();
    container.Single<MatchAttemptRecorder>().AtStart();
}
REGISTER_INSTALLER(MatchGame, InstallMatchGame);

}  // namespace

void MatchGameSceneController::OnStart() {
    LET_TESTS_CALL(this);
    m_eventNotifier->AddListener(this, &MatchGameSceneController::OnEventNotified);
    // Both events lead to the same call, which can therefore come more than once in a level.
    for (auto* event : {&m_game->OnInputSucceeded, &m_game->OnLevelQuitEvent})
        event->Add(this, [this] { m_preGameBoosts->OnUsedItemsPlayed(); });
    m_music->Play(BackgroundMusicDefs::k_matchThree);
    m_boards->SetPlace({m_boardArea, m_particles, m_hud});
    const LevelDataDefs::RawLevelData* level = m_levelConfiguration->Data();
    if (!level) {
        LogUtils::ErrorLog("No level was chosen");
        return m_exit->Leave();
    }
    // StartLevel may throw halfway through, with the board or display only partly set up. Leaving
    // is then the way out, as nothing after it would start the game.
    try {
        StartLevel(*level);
    } catch (const std::exception& exception) {
        LogUtils::ExceptionLog(exception, "The level can't be played");
        m_exit->Leave();
    }
}

void MatchGameSceneController::StartLevel(const LevelDataDefs::RawLevelData& level) {
    // Each level starts with these three reported as limited. OnEventNotified reports true once a
    // tutorial lifts the limit.
    for (const char* boost : {ItemBankTypes::k_boostM3InGameRemoveOne, ItemBankTypes::k_boostM3InGameRemoveMultiple,
                              ItemBankTypes::k_boostM3InGameFreeSwap})
        TellWhetherUnlimited(boost, false);
    // Asked for once and used for both picture and music: a request can clear the story's latch,
    // so a second one might choose differently.
    const engine::SpriteRef scenery = m_backgrounds->RequestBackgroundSprite();
    m_background->SetSprite(scenery);
    m_musicVariation = m_backgrounds->MusicFor(scenery);
    // Must come before the objectives are set up, as they are read from the state model of the
    // loaded level.
    m_game->LoadLevel(level, m_levelConfiguration->LevelFileName(), m_levelConfiguration->Request().moves,
                      m_help->ExtraMoves());
    m_hud->SetLevelIndicator(m_levelConfiguration->Request());
    m_hud->SetUpObjectives(m_game->StateModel()->ObjectiveModel());
    ShowObjectiveInfo();
}

// The player learns what the level asks for before he sees the board. From there the goals fly to their panel.
void MatchGameSceneController::ShowObjectiveInfo() {
    m_boardFader->HideBoard();
    m_hud->HidePanels();
    const bool isShown = m_popupManager->Enqueue<ObjectiveInfoPopup>([this](ObjectiveInfoPopup& popup) {
        popup.Setup(m_levelConfiguration->Request(), m_game->StateModel()->ObjectiveModel());
        popup.OnPopupClosingBegins.Add(this, [this, shown = engine::Ref(&popup)] {
            if (GetObject().IsDestroyed()) return;  // the popup also closes with the scene
            m_hud->ReceiveObjectives(shown->Objectives());
            FadeBoardIn();
        });
    });
    // Without a popup no closing event would come, and the board would stay hidden.
    if (!isShown) FadeBoardIn();
}

// The routine starts when the fade is over, so input stays off while the board appears.
void MatchGameSceneController::FadeBoardIn() {
    m_hud->PresentPanels();
    m_boardFader->FadeIn([this] { StartRoutine(BeginGameplay()); });
}

// The order counts: rewards from ads are played first, then the chosen boosts are placed, and only
// then may the player touch the board. Listeners hear of the start last, when all this is done.
engine::Routine MatchGameSceneController::BeginGameplay() {
    const std::vector<ItemInformation> won = m_preGameBoosts->AdRewards();
    if (!won.empty()) co_await m_adRewards->Play(won, m_hud->GetLocationOfMoveCounter());
    m_game->PlacePreGameBoosts(m_preGameBoosts->UseSelectedItems());
    m_game->InputEnabled = true;
    m_game->OnBoardBecameVisible();
    OnBoardBecameVisibleEvent.Raise();
    m_eventNotifier->NotifyListeners("OnMatchGameGameplayBegan");
}

// A tutorial lets the player try a boost as often as he likes.
void MatchGameSceneController::OnEventNotified(const EventNotifierArgs& args) {
    const std::any* boostID = args.EventID == "markBoostAsUnlimited" ? args.Parameters.Find("BoostID") : nullptr;
    if (!boostID) return;
    // The parameter must hold a std::string; any other type makes the cast throw.
    const std::string id = std::any_cast<std::string>(*boostID);
    // The callback has its own reference to the display and tests it, since the display may be
    // gone by then.
    m_game->MarkBoostUnlimited(id, [hud = m_hud] {
        if (hud) hud->RefreshBoostUI();
    });
    TellWhetherUnlimited(id, true);
}

void MatchGameSceneController::TellWhetherUnlimited(const std::string& boostID, bool isUnlimited) {
    if (auto* signals = m_signalBus.Find())
        signals->Fire(UserPropertiesSignal{{{"infinite_" + boostID + "_active", isUnlimited}}});
}

void MatchGameSceneController::Update() {
    // Moves that were left fly off the counter one by one.
    if (m_game->IsHeroModeActive()) return;
    const GameStateModel* game = m_game->StateModel();
    if (!game) return;
    // Without a move count the level has no limit, and the display gets the value for infinite
    // moves.
    m_hud->SetMoveCounter(game->MoveCount() ? game->MovesRemaining() : Match3UIController::k_numberOfMovesForInfinite);
    // While another piece is playing, its variation is left alone.
    if (m_music->CurrentKey() != BackgroundMusicDefs::k_matchThree) return;
    // HasFewMoves looks at the number on display, so the counter has to be set before this.
    const bool isUrgent = game->MoveCount() && m_hud->HasFewMoves();
    m_music->Vary(isUrgent ? "LastMoves" : m_musicVariation);
}

}  // namespace Velmora::MatchThree
