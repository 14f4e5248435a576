/*
 * Runs the cycle of the hint button: one timer charges it, drains it while a hint is on show, and
 * starts from zero again once the hinted item is found. A tap goes from ProcessHintRequest through
 * a camera reset to SpawnNewHint, which picks a wanted item and sends a beam that leaves a light
 * where it lands. InitialiseAndAssignController must come first, because the later steps need
 * m_game. Shutdown and Dispose share one flag, so only the first of them does its work.
 */
#include "hidden_object/game/hog_hint_controller.h"

#include "engine/base/frame_time.h"
#include "engine/scene/screen.h"
#include "hidden_object/game/hidden_object_game_controller.h"
#include "hidden_object/ui/hog_ui_controller.h"

namespace Velmora::HiddenObject {

HOGHintController::HOGHintController(AudioDispatcher& audioDispatcher, HOGUIController& hud,
                                     UpdateController& updateController, const HiddenObjectGameSettings& settings,
                                     EventNotifier& eventNotifier)
    : m_audioDispatcher(audioDispatcher),
      m_hud(hud),
      m_updateController(&updateController),
      m_settings(settings),
      m_eventNotifier(eventNotifier) {}

void HOGHintController::InitialiseAndAssignController(HiddenObjectGameController& game) {
    m_game = &game;
    m_hud.HintButton().OnButtonClicked.Add(this, &HOGHintController::ProcessHintRequest);
    m_hud.OnPauseStateChanged.Add(this, [this](bool isPaused) { m_isPaused = isPaused; });
    m_updateController->RegisterCallback({this, &HOGHintController::Update});
    m_hud.HintButton().Initialise();
}

// With the scene its objects go, too.
void HOGHintController::Dispose() {
    // Only the update callback is taken back here, because the HUD may already be gone. Without a
    // game nothing was registered, and the flag stays unset.
    if (!m_game || std::exchange(m_isShutDown, true)) return;
    if (m_updateController) m_updateController->RemoveCallback({this, &HOGHintController::Update});
}

void HOGHintController::Shutdown() {
    if (!m_game || std::exchange(m_isShutDown, true)) return;
    if (m_updateController) m_updateController->RemoveCallback({this, &HOGHintController::Update});
    m_hud.OnPauseStateChanged.RemoveAll(this);
    m_game->OnItemFound.RemoveAll(this);
    // Must come before m_selectedObjectView is cleared: the beam is flown to that item, and
    // without it the call returns at once.
    ForceBeamToComplete();
    m_selectedObjectView = nullptr;
    RemoveLights();
}

void HOGHintController::Update() {
    HOGHintButton& button = m_hud.HintButton();
    // While the game is paused or the button is primed the timer stands still, so a pause neither
    // charges nor drains the button.
    if (m_isPaused || button.ButtonPrimed()) return;
    m_hintTimer += engine::Time::Delta();
    // With a hint on show the timer drains the button: at a discharge time of 2 seconds, 0.5
    // seconds in gives 1 - 0.25 = 0.75. It then stays at 0, and no charging begins until
    // CheckItemFoundIsHint clears the flag.
    if (m_isHintDisplayed)
        return button.UpdateHintCooldown(1 - engine::Clamp01(m_hintTimer / m_settings.hintButtonDischargeTime));
    const float fraction = engine::Clamp01(m_hintTimer / m_settings.hintCoolDownTime);
    if (fraction >= 1) SetHintAvailable();
    button.UpdateHintCooldown(fraction);
}

void HOGHintController::SetHintAvailable() {
    m_hud.HintButton().HideChargingFX();
    m_hud.HintButton().ShowHighlightButton();
    m_audioDispatcher.Play("hog/hog_hint_full");
    m_eventNotifier.NotifyListeners("OnHiddenObjectHintAvailable");
}

void HOGHintController::ProcessHintRequest() {
    if (!HintButtonEnabled || m_isHintDisplayed || m_isShutDown) return;
    // A second tap on the way asks for nothing more.
    if (std::exchange(m_isHintRequested, true)) return;
    // The hint waits for the camera. Shutdown is tested again in the callback because it may have
    // happened on the way.
    m_game->ResetCamera(true, [this] {
        m_isHintRequested = false;
        if (!m_isShutDown) SpawnNewHint();
    });
}

void HOGHintController::SpawnNewHint() {
    m_audioDispatcher.Play("hog/hog_hint_activate");
    const std::vector<std::string>& wanted = m_game->ActiveObjectives();
    if (wanted.empty()) return;
    const auto chosen = static_cast<std::size_t>(m_random.Next(static_cast<int>(wanted.size())));
    m_selectedObjectView = m_game->Items().Find(wanted[chosen]);
    // Both early returns leave the timer and m_isHintDisplayed as they were, so a later tap can
    // try again.
    if (!m_selectedObjectView) return;
    m_game->OnItemFound.Add(this, &HOGHintController::CheckItemFoundIsHint);
    SendBeam();
    m_hintTimer = 0;
    m_isHintDisplayed = true;
    m_audioDispatcher.Play("hog/hog_hint_land");
    m_audioDispatcher.Play("hog/hog_hint_sparkle");
    m_hud.HintButton().ShowNonHighlightedButton();
    m_game->OnHintShown();
}

void HOGHintController::SendBeam() {
    const engine::Vec3 start(m_hud.HintButton().PfxSpawnPosition().XY());
    const engine::Vec3 end(m_selectedObjectView->GetObject().WorldPosition().XY());
    engine::Object& beam = m_settings.hintTravelFXTemplate.Instantiate();
    beam.SetWorldPosition(start);
    m_hintBeamFXView = beam.Get<ArcingSelfDestructor>();
    // The item is read when the beam lands, not when it leaves; if it was found meanwhile, no
    // light is set.
    FlyBeam(start, end, false, [this] { SpawnIntroHintToScene(m_selectedObjectView); });
}

// It swings out to one side and comes back over the other, the further the longer its way is.
void HOGHintController::FlyBeam(engine::Vec3 from, engine::Vec3 to, bool isFast, std::function<void()> onLanded) {
    if (!m_hintBeamFXView) return;
    const engine::Vec3 way = to - from;
    const engine::Vec2 aside = engine::Vec2{-way.y, way.x}.Normalized();
    const float size = m_game->InitialCameraSize();
    // The way's length as a share of the starting view's diagonal. With size 3 and aspect 4/3 the
    // view is 8 by 6 and its diagonal 10, so a way of (3, 4) gives 0.5; a curve setting of 2 then
    // makes the swing (-0.8, 0.6).
    const float ratio = way.Length() / engine::Vec2{2 * size * engine::Screen::Aspect(), 2 * size}.Length();
    const engine::Vec3 swing(aside * (ratio * m_settings.hintFXMaxPathCurveSetting));
    m_hintBeamFXView->Initialise({.startPosition = from,
                                  .endPosition = to,
                                  .controlPoint1 = engine::Lerp(from, to, 0.25f) + swing,
                                  .controlPoint2 = engine::Lerp(from, to, 0.75f) - swing,
                                  .duration = isFast ? 0.1f : ratio * m_settings.hintFXMaxTransitionTime},
                                 std::move(onLanded));
}

void HOGHintController::SpawnIntroHintToScene(HiddenObjectItemView* view) {
    if (!view || view->IsFound()) return;
    const engine::Vec3 place = view->GetObject().WorldPosition();
    engine::Object& flash = m_settings.hintSpawnFXTemplate.Instantiate();
    flash.SetWorldPosition(place);
    m_hintSpawnFXView = &flash;
    engine::Object& light = m_settings.hintFXTemplate.Instantiate();
    light.SetWorldPosition(place);
    light.SetParent(view->HiddenView(), true);
    m_hintFXView = &light;
}

void HOGHintController::CheckItemFoundIsHint() {
    // The event does not say which item was found, so the hinted one is asked, and finds of other
    // items leave the hint on show.
    if (!m_selectedObjectView || !m_selectedObjectView->IsFound()) return;
    ForceBeamToComplete();
    RemoveLights();
    m_selectedObjectView = nullptr;
    m_game->OnItemFound.RemoveAll(this);
    m_hintTimer = 0;
    m_isHintDisplayed = false;
    m_audioDispatcher.StopSound("hog/hog_hint_sparkle");
    m_hud.HintButton().ShowChargingFX();
}

void HOGHintController::ForceBeamToComplete() {
    if (!m_hintBeamFXView || !m_selectedObjectView) return;
    const engine::Vec3 here(m_hintBeamFXView->GetObject().WorldPosition().XY());
    FlyBeam(here, engine::Vec3(m_selectedObjectView->GetObject().WorldPosition().XY()), true);
}

void HOGHintController::RemoveLights() {
    if (m_hintSpawnFXView) m_hintSpawnFXView->Destroy();
    if (m_hintFXView) m_hintFXView->Destroy();
}

}  // namespace Velmora::HiddenObject
