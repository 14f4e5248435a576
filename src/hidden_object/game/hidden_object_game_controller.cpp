/*
 * Runs a round of finding things in a picture, from loading the level to the account of how it
 * went. RunLevel chooses the items and makes them the objective; the state provider then calls for
 * the introduction and the victory. Taps are queued and tested in Update against the items on
 * show. A hit counts as found at once, while its successor and the check for victory wait until it
 * has landed. Scoring exists in mastery levels only, and WinLevel or QuitLevel fires the account.
 */
#include "hidden_object/game/hidden_object_game_controller.h"

#include <cfloat>
#include <chrono>
#include <cmath>

#include "analytics/signals/play_signals.h"
#include "autotest/hooks/game_hooks.h"
#include "core/input/screen_utils.h"
#include "core/utils/log_utils.h"
#include "engine/base/frame_time.h"
#include "engine/scene/screen.h"
#include "hidden_object/game/hog_hint_controller.h"
#include "hidden_object/levels/item_choice.h"
#include "hidden_object/ui/camera_controller_utils.h"
#include "hidden_object/ui/hog_ui_controller.h"

namespace Velmora::HiddenObject {

HiddenObjectGameController::HiddenObjectGameController(
    HOGUIController& hud, HiddenObjectCameraInputController& cameraInput, HOGHintController& hints,
    HiddenObjectLevelLoader& levelLoader, HOGManager& replays, const HiddenObjectGameSettings& settings,
    AudioDispatcher& audioDispatcher, GestureService& gestureService, UpdateController& updateController,
    EventNotifier& eventNotifier, engine::SignalBus& signalBus, GlobalRemoteSettingsProvider& remoteSettings,
    PerformanceMonitor& performance)
    : m_hud(hud),
      m_cameraInput(cameraInput),
      m_hints(hints),
      m_levelLoader(levelLoader),
      m_replays(replays),
      m_settings(settings),
      m_audioDispatcher(audioDispatcher),
      m_updateController(&updateController),
      m_eventNotifier(eventNotifier),
      m_signalBus(signalBus),
      m_performance(performance) {
    // Without remote settings the defaults of m_hogSettings stay.
    if (const auto tuned = remoteSettings.TryGetDataModelCopy<HOGSettingsModel>()) m_hogSettings = *tuned;
    FrameScene();
    hud.UpdateMultiplier(0);
    hud.UpdateComboTimer(0);
    // The threshold grows with the density of the screen, so a finger may slip equally far on
    // each. A threshold of 0.1 at 400 dpi gives 40 pixels, kept as 1600 because the gesture takes
    // the square.
    const float slip = ScreenUtils::Dpi() * settings.tapDisplacementThreshold;
    m_tap.MaxDisplacementSquared = slip * slip;
    m_tap.OnTappedEvent.Add(this, [this](TapGesture&, engine::Vec2 point) { OnTapped(point); });
    gestureService.AddGesture(m_tap);
    updateController.RegisterCallback({this, &HiddenObjectGameController::Update});
    hud.OnPauseStateChanged.Add(this, &HiddenObjectGameController::OnPauseStateChanged);
    hud.OnCrossFeatureActionEvent.Add(this, [this] { OnCrossFeatureActionEvent(); });
    hud.OnGameFinishedEvent.Add(this, &HiddenObjectGameController::CompleteGame);
    hud.OnQuitButtonPressed.Add(this, [this] { OnQuitButtonPressed(); });
    engine::Screen::ResizedEvent().Add(this, &HiddenObjectGameController::FrameScene);
    performance.StartTrackingFPS();
}

HiddenObjectGameController::~HiddenObjectGameController() { Dispose(); }

// The destructor calls this, too, so it must bear a second call; the cleared pointer sees to that.
// Without the removal, the update controller would call an object that is gone.
void HiddenObjectGameController::Dispose() {
    if (m_updateController) m_updateController->RemoveCallback({this, &HiddenObjectGameController::Update});
    m_updateController = nullptr;
}

// --- the camera

void HiddenObjectGameController::FrameScene() {
    // The middle of the picture is as large as the interface's sheet, so that every screen shows all that matters.
    const engine::Vec2 middle = engine::Canvas::k_referenceSize;
    // This also runs when the screen changes its size, and the camera then goes back to the whole
    // picture.
    m_initialCameraPosition = {};
    // The camera's size is half the height that it shows. For a middle of 1000 by 600, an aspect
    // of 2 gives max(600, 500) / 2 = 300, and an aspect of 1 gives max(600, 1000) / 2 = 500, so
    // that the width fits as well.
    m_initialCameraSize = std::max(middle.y, middle.x / engine::Screen::Aspect()) / 2;
    CameraController& camera = m_cameraInput.Camera();
    // A smaller size is nearer: with a size of 300 and a zoom of 3, the player can go from 300
    // down to 100.
    const engine::Vec2 zoom{m_initialCameraSize / m_settings.zoom, m_initialCameraSize};
    const engine::Vec2 half{m_initialCameraSize * engine::Screen::Aspect(), m_initialCameraSize};
    const auto view = engine::Rect::FromCorners(-half, half);
    camera.SetZoomBounds(zoom, zoom);
    camera.SetMovementBounds(view, view);
    camera.SetRawPosition(m_initialCameraPosition, m_initialCameraSize);
}

void HiddenObjectGameController::ResetCamera(bool disableInput, std::function<void()> onComplete) {
    if (disableInput) DisableInput();
    m_cameraInput.Camera().AnimateToPosition(m_initialCameraPosition, m_initialCameraSize, -1,
                                             [this, disableInput, onComplete = std::move(onComplete)] {
                                                 // If the play was stopped during the flight, taps
                                                 // are off by now, and the input must stay off with
                                                 // them.
                                                 if (disableInput && m_isTapInputEnabled) EnableInput();
                                                 if (onComplete) onComplete();
                                             });
}

bool HiddenObjectGameController::IsFullyZoomedOut() const {
    const float size = m_cameraInput.Camera().GetCameraOrthographicSize();
    const float larger = std::max(std::abs(size), std::abs(m_initialCameraSize));
    // An animation may miss its target by a rounding error, so the tolerance goes with the size:
    // at 5 it is 0.000005. The equality covers sizes that match exactly.
    return std::abs(size - m_initialCameraSize) < std::max(0.000001f * larger, 8 * FLT_TRUE_MIN) ||
           size == m_initialCameraSize;
}

// --- the beginning

void HiddenObjectGameController::RunLevel(engine::Object& parent) {
    LET_TESTS_CALL(this);
    m_level = m_levelLoader.Load(parent);
    m_signalBus.Fire(HogLevelSignal{m_level.sceneID});
    m_states = std::make_unique<HiddenObjectGameStateProvider>(m_objectives);
    m_states->OnLevelIntroductionEvent.Add(this, &HiddenObjectGameController::IntroduceLevel);
    m_states->OnLevelWonEvent.Add(this, &HiddenObjectGameController::WinLevel);
    ChooseItems();
    // This comes last, because it may ask for the introduction at once, and by then the listeners,
    // the items and the scoring have to be there.
    m_states->InvokeStateActionsUntilSettled();
}

void HiddenObjectGameController::ChooseItems() {
    RandomNumberProvider random;
    ItemChoice choice;
    // Data of neither kind leaves the choice empty, which ends in the exception below.
    if (const auto* mastery = dynamic_cast<const HiddenObjectMasteryGameplayData*>(&GameplayData())) {
        choice = ItemChoice::ForMastery(*mastery, m_hogSettings, OnItemUsedCheck, random);
    } else if (const auto* task = dynamic_cast<const HiddenObjectTaskGameplayData*>(&GameplayData())) {
        choice = ItemChoice::ForTask(*task, random);
    }
    // What isn't in the picture can't be found, and the level would never end.
    std::erase_if(choice.Selection, [this](const std::string& itemId) {
        const bool isMissing = !Items().Find(itemId);
        if (isMissing) LogUtils::ErrorLog(fmt::format("{}: the picture has no \"{}\"", m_level.sceneID, itemId));
        return isMissing;
    });
    if (choice.Selection.empty()) throw engine::DataError(m_level.sceneID + ": there is nothing to find");
    // This comes after the erasing, so that what is reported as picked is really in the picture.
    if (GameplayData().IsMasteryLevel()) OnItemsPicked(choice.Selection);
    const std::vector<std::string> shown = choice.ItemsToDisplay();
    Items().SetActiveItemViews(shown);
    StartScoring();
    PrepareAccount(shown.size(), choice.Selection.size());
    // The selection is moved away here, so its size and the items to display are taken before.
    SetObjectives(std::move(choice.Selection));
}

void HiddenObjectGameController::StartScoring() {
    m_hud.SetMultiplierShown(GameplayData().IsMasteryLevel());
    // Here m_scoring stays null, and whoever uses it has to test for that.
    if (!GameplayData().IsMasteryLevel()) return;
    m_scoring = std::make_unique<HOGScoringSystem>(*m_updateController, m_hogSettings);
    m_scoring->MultiplierChanged.Add(this, [this](int multiplier) { m_hud.UpdateMultiplier(multiplier); });
    m_scoring->ComboTimerChanged.Add(this, [this](float fraction) { m_hud.UpdateComboTimer(fraction); });
}

void HiddenObjectGameController::SetObjectives(std::vector<std::string> selection) {
    auto objective =
        std::make_unique<GameObjectiveDefs::FindAllHiddenObjectsObjective>(NumericID{0}, std::move(selection));
    // The model owns the objective. Moving the list moves the unique_ptr and not the objective
    // itself, so this pointer stays good until other objectives are set.
    m_findAll = objective.get();
    GameObjectiveModel::ObjectiveList objectives;
    objectives.push_back(std::move(objective));
    // Whoever sets others gives up the old ones.
    m_objectives = GameObjectiveModel(std::move(objectives));
    const auto& items = m_findAll->ItemsToFind();
    // At least one item is shown and no more than there are: a setting of 0 shows one of ten, and
    // a setting of 5 shows three of three.
    const auto count = std::min(items.size(), static_cast<std::size_t>(std::max(m_settings.activeObjectivesCount, 1)));
    m_activeObjectives.assign(items.begin(), items.begin() + static_cast<std::ptrdiff_t>(count));
    m_hud.Setup(m_activeObjectives, m_settings, m_level);
}

void HiddenObjectGameController::PrepareAccount(std::size_t itemsShown, std::size_t itemsToFind) {
    const auto* mastery = dynamic_cast<const HiddenObjectMasteryGameplayData*>(&GameplayData());
    m_account = {};
    m_account.m_sceneId = m_level.sceneID;
    m_account.m_mode = mastery ? "replay" : "narrative";
    m_account.m_sceneEntry = mastery ? "replay" : "task";
    m_account.m_replay = mastery != nullptr;
    m_account.m_energyCost = mastery ? EnergyIn(m_replays.GetPricesForMasteryLevel(mastery->MasteryLevel)) : 0;
    m_account.m_objectsAvailable = static_cast<int>(itemsShown);
    m_account.m_numObjects = static_cast<int>(itemsToFind);
    // The account's time counts from here and so includes the introduction, while the score's
    // clock starts in BeginPlay.
    m_launchTime = engine::Time::RealNow();
}

void HiddenObjectGameController::IntroduceLevel() {
    m_isTapInputEnabled = false;
    m_hud.ShowGameIntroductionCeremony(GameplayData(), [this] { BeginPlay(); });
}

void HiddenObjectGameController::BeginPlay() {
    if (GameplayData().IsMasteryLevel()) m_replays.RedeemReplay();
    // However long he reads the card before.
    if (m_scoring) m_scoring->BeginScoreTracking();
    m_hints.InitialiseAndAssignController(*this);
    m_eventNotifier.NotifyListeners("OnHiddenObjectStart");
    // Taps are let in last, when the hints and the scoring are ready for them.
    m_isTapInputEnabled = true;
}

// --- finding

void HiddenObjectGameController::OnTapped(engine::Vec2 screenPoint) {
    // Whoever moves the picture looks for something and has not pointed at anything.
    if (!m_isTapInputEnabled || m_cameraInput.HasJustMovedCamera()) return;
    // The point is turned into a place in the picture now, because the camera may have moved by
    // the time Update tests it.
    m_pendingPlayerInput.push_back({engine::Camera::Main()->ScreenToWorld(screenPoint)});
}

void HiddenObjectGameController::Update() {
    // Update is registered in the constructor and can run before RunLevel has loaded a level.
    if (!m_states) return;
    if (!m_pendingPlayerInput.empty()) {
        const float pixels = m_settings.tapDistanceFromItemThreshold * ScreenUtils::Dpi();
        // The tap is tested in world units, so the tolerance is converted from pixels by the
        // camera's present ratio and stays the same for the finger at different zooms. 40 pixels
        // at a ratio of 0.01 give 0.4.
        const float tolerance = pixels * m_cameraInput.Camera().GetScreenRatios().x;
        // The queue is emptied before the tests, so a tap that comes in during them waits for the
        // next frame and doesn't disturb the loop.
        for (const TapPositionData& tap : std::exchange(m_pendingPlayerInput, {})) TestTap(tap.position, tolerance);
    }
    UpdateLabels();
}

void HiddenObjectGameController::UpdateLabels() {
    // Zoomed out, everything counts as in sight and the test of the single items is spared.
    // Otherwise an item without a view counts as out of sight.
    const bool isAllInSight = IsFullyZoomedOut();
    for (const std::string& itemId : m_activeObjectives) {
        const HiddenObjectItemView* view = Items().Find(itemId);
        const bool isInSight =
            isAllInSight || (view && CameraControllerUtils::IsObjectPartiallyContainedInCameraBounds(
                                         m_cameraInput.Camera(), *view, m_settings.objectVisibilityRatio));
        m_hud.SetItemLabelTransparent(itemId, !isInSight);
    }
}

void HiddenObjectGameController::TestTap(engine::Vec2 worldPoint, float tolerance) {
    // The active items are what can be hit; one that is still to come up in the list counts as a
    // miss.
    if (HiddenObjectItemView* view = Items().TestTouchAtPoint(worldPoint, m_activeObjectives, tolerance)) {
        // Without scoring the indicator gets a 0.
        ShowScoreFloatUI(worldPoint, m_scoring ? m_scoring->OnTapLanded() : 0);
        ClaimItem(*view);
        return;
    }
    m_audioDispatcher.Play("hog/hog_miss");
    m_hud.ShowFailedTapOverlay(worldPoint);
    if (m_scoring) m_scoring->OnTapMissed();
}

void HiddenObjectGameController::ShowScoreFloatUI(engine::Vec2 position, int delta) {
    m_hud.ShowScoreIndicator(position, delta);
}

// This goes past the tap and its scoring, so the item is claimed without points. An unknown name
// throws.
void HiddenObjectGameController::ClaimItemByName(const std::string& itemId) {
    HiddenObjectItemView* view = Items().Find(itemId);
    if (!view) throw std::invalid_argument("Couldn't find HiddenObjectItemView by name " + itemId);
    ClaimItem(*view);
}

void HiddenObjectGameController::ClaimItem(HiddenObjectItemView& view) {
    const std::string itemId = view.ItemID();
    const auto* task = dynamic_cast<const HiddenObjectTaskGameplayData*>(&GameplayData());
    const bool isClue =
        task && std::find(task->ClueItemIDs.begin(), task->ClueItemIDs.end(), itemId) != task->ClueItemIDs.end();
    if (isClue) {
        m_account.m_clueFound = true;
        m_hud.ShowClueOverlay(view.GetObject().WorldPosition().XY());
    }
    // The place is asked for while the label still belongs to this item; OnItemLanded replaces it
    // later.
    const HiddenObjectItemView::Place target = m_hud.GetPlaceOfObjective(itemId);
    m_eventNotifier.NotifyListeners({"OnHiddenObjectItemFoundTapped", {{"Item", itemId}}});
    m_audioDispatcher.Play(isClue ? "hog/hog_clue" : "hog/hog_object_found");
    // The item leaves the list before it flies, so that a second tap can't claim it again on its
    // way.
    std::erase(m_activeObjectives, itemId);
    m_findAll->SetItemFound(itemId);
    // The last item is found now, though it has yet to land. Hints end here, and the victory
    // follows in OnItemLanded.
    if (m_findAll->IsMet()) {
        m_hints.HintButtonEnabled = false;
        m_hud.OnAllFound();
    }
    // Counted before the flight starts, so that the count is right even if the landing is reported
    // at once.
    ++m_itemsInFlight;
    view.ShowItemFound(isClue, target, [this, itemId] { OnItemLanded(itemId); });
}

// Takes the first item that is neither found nor on show: with a, b and c remaining and a and b
// active, it is c. The result is empty when nothing more waits.
std::string HiddenObjectGameController::NextItem() const {
    for (const std::string& itemId : m_findAll->RemainingItems()) {
        if (std::find(m_activeObjectives.begin(), m_activeObjectives.end(), itemId) == m_activeObjectives.end())
            return itemId;
    }
    return {};
}

void HiddenObjectGameController::OnItemLanded(const std::string& itemId) {
    m_audioDispatcher.Play("hog_object_land");
    const std::string next = NextItem();
    // The new item is active before the next landing asks for one, so two items that land one
    // after the other don't get the same successor.
    if (!next.empty()) m_activeObjectives.push_back(next);
    OnItemFound();
    m_eventNotifier.NotifyListeners({"OnHiddenObjectItemFound", {{"Item", itemId}}});
    m_hud.ClaimAndReplaceView(itemId, next);
    // The feast waits for everything that was found.
    if (--m_itemsInFlight == 0) m_states->InvokeStateActionsUntilSettled();
}

void HiddenObjectGameController::OnHintShown() {
    // Hints go into the account in both kinds of level, but cost points only where there is
    // scoring.
    ++m_account.m_hintsUsed;
    if (m_scoring) m_scoring->OnHintUsed();
}

void HiddenObjectGameController::OnPauseStateChanged(bool isPaused) {
    // A pause reaches the score's clock; the time in the account is taken from the launch and
    // isn't stopped here.
    if (m_scoring) m_scoring->ToggleScoreTracking(!isPaused);
}

// --- the end

void HiddenObjectGameController::StopPlay() {
    // Taps are shut out before the queue is emptied, so that none is left for the next Update. The
    // flag also keeps a camera flight that ends later from giving the input back.
    m_isTapInputEnabled = false;
    m_pendingPlayerInput.clear();
    DisableInput();
    m_hints.Shutdown();
}

void HiddenObjectGameController::WinLevel() {
    OnLevelWon();
    std::optional<HOGScore> score;
    if (m_scoring) {
        // The tracking ends before the score is read, so that the ceremony and the account get the
        // same final numbers.
        m_scoring->EndScoreTracking();
        score = m_scoring->Score();
        m_account.m_baseScore = score->ComboBonusScore();
        m_account.m_accuracyBonus = score->AccuracyBonusScore();
        m_account.m_hintBonus = score->HintBonusScore();
        m_account.m_timeBonus = score->TimeBonusScore();
        m_account.m_overallScore = score->Score();
    }
    m_hud.ShowGameFinishedCeremony({m_hogSettings, m_level, score});
    StopPlay();
    // StopPlay has just switched the input off, and false keeps this flight from switching it on
    // again.
    ResetCamera(false);
    m_account.m_timeTaken = static_cast<int>(engine::Time::RealNow() - m_launchTime);
    FireAccount(true);
}

void HiddenObjectGameController::FireAccount(bool isWon) {
    // Read at the end of the round, so that the frame rate covers the play and not just its
    // beginning.
    const auto performance = m_performance.GetScenePerformance(PerformanceDefs::k_hogScene);
    m_account.m_loadTime = performance.loadTime;
    m_account.m_fpsSessionData = performance.frameRate;
    m_account.m_won = isWon;
    m_signalBus.Fire(m_account);
}

void HiddenObjectGameController::CompleteGame() {
    // In a level without scoring the result carries no score.
    OnGameComplete(m_scoring ? std::optional(m_scoring->Score()) : std::nullopt);
}

void HiddenObjectGameController::QuitLevel() {
    if (GameplayData().IsMasteryLevel()) m_replays.RedeemReplay();
    // A change of the pause state on the way out would otherwise switch the score's clock again.
    m_hud.OnPauseStateChanged.RemoveAll(this);
    StopPlay();
    FireAccount(false);
}

}  // namespace Velmora::HiddenObject
