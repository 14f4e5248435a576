/*
 * Keeps the display of a running match up to date and settles which of its controls are open.
 * Moves are written when they change, while coins have a target that SetCoins sets and Update
 * approaches frame by frame. OnStart connects boosts, options, popups and touches, so that opening
 * one thing closes another, and OnDestroyed leaves the services whose handlers hold this
 * component.
 */
#include "match3/view/match3_ui_controller.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/base/frame_time.h"
#include "engine/scene/camera.h"
#include "engine/scene/scene.h"
#include "engine/ui/button.h"
#include "engine/ui/grid_layout.h"
#include "match3/flow/boost_purchaser_popup.h"
#include "match3/view/flying_goal.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(Match3UIController);

// The panel is as large as its goals ask for, and keeps its upper edge.
void Match3UIController::SetUpObjectives(const GameObjectiveModel& objectives) {
    m_objectives->SetUpObjectives(objectives);
    const auto* layout = m_objectives->GetObject().Get<engine::GridLayout>();
    if (!m_goals || !layout) return;
    const engine::Vec2 size = m_goals->Size();
    const engine::Vec2 room = m_objectives->GetObject().Size();
    constexpr float k_margin = 24;
    // With a room of 300 and goals that ask for 200, 300 - 200 - 24 leaves 76 to spare. Both
    // heights shrink by 76, and moving the panel up by half of it, 38, makes up for what its upper
    // edge lost. Goals that need all the room leave the sizes alone.
    const float spare = room.y - layout->PreferredSize(engine::Axis::Y) - k_margin;
    if (spare <= 0) return;
    m_goals->SetSize({size.x, size.y - spare});
    m_objectives->GetObject().SetSize({room.x, room.y - spare});
    m_goals->SetAnchoredPosition(m_goals->AnchoredPosition() + engine::Vec2{0, spare / 2});
}

void Match3UIController::ReceiveObjectives(const ObjectivesDisplay& from) {
    if (m_flights) FlyingGoal::SendAll(from, *m_objectives, *m_flights);
}

void Match3UIController::SetMoveCounter(int count) {
    // The scene controller calls this every frame, so an unchanged count must return before it
    // sets the text or triggers the animation again.
    if (count == std::exchange(m_shownMoves, count)) return;
    const bool isInfinite = count == k_numberOfMovesForInfinite;
    if (m_infinitySymbol) m_infinitySymbol->SetActive(isInfinite);
    if (!m_moveCounter) return;
    m_moveCounter->GetObject().SetActive(!isInfinite);
    m_moveCounter->SetText(std::to_string(count));
    auto* animator = m_moveCounter->GetObject().Get<engine::Animator>();
    if (animator && count <= k_fewMoves) animator->SetTrigger("Punch");
}

void Match3UIController::SetLevelIndicator(const LevelRequest& request) {
    if (m_levelIndicator) m_levelIndicator->Populate(request.titleKey, {{{"LEVEL", std::to_string(request.Number())}}});
}

void Match3UIController::HidePanels() {
    for (const auto& panel : m_panels) panel->Hide();
}

void Match3UIController::PresentPanels() {
    for (const auto& panel : m_panels) panel->Present();
}

// All of them take the same time.
void Match3UIController::DismissPanels(const std::function<void()>& onGone) {
    // The loop runs over references, so comparing addresses finds the last panel. It alone carries
    // onGone, which is thus handed over once, and only if there is a panel.
    for (const auto& panel : m_panels) panel->Dismiss(&panel == &m_panels.back() ? onGone : nullptr);
}

void Match3UIController::ShowCoins(int count) {
    if (m_goals) m_goals->SetActive(false);
    if (m_rewards) m_rewards->SetActive(true);
    // Setting target and shown number together makes the counter start at this sum instead of
    // rolling up to it.
    m_coins = m_shownCoins = count;
    if (m_coinCounter) m_coinCounter->SetText(std::to_string(count));
}

// Changes only the target; the text follows in Update. The counter punches for a gain, not for a
// loss or the same sum.
void Match3UIController::SetCoins(int count) {
    const bool isMore = count > std::exchange(m_coins, count);
    auto* animator = m_coinCounter ? m_coinCounter->GetObject().Get<engine::Animator>() : nullptr;
    if (animator && isMore) animator->SetTrigger("Punch");
}

// Single coins count at once, and a large sum rolls up in a moment.
void Match3UIController::Update() {
    if (m_shownCoins == m_coins || !m_coinCounter) return;
    constexpr float k_partInASecond = 7;
    const int missing = m_coins - m_shownCoins;
    // With 300 missing and a frame of 1/60 second, the step is 300 * 7 / 60 = 35. With 5 missing
    // it would be 0.58, which is cut to 0, so a step of one coin towards the target keeps the
    // counter from standing still. A falling sum works the same way with negative steps.
    const int step = static_cast<int>(static_cast<float>(missing) * k_partInASecond * engine::Time::Delta());
    m_shownCoins += step != 0 ? step : missing > 0 ? 1 : -1;
    m_coinCounter->SetText(std::to_string(m_shownCoins));
}

// Empty if no view shows this objective, so the caller needs an answer for that case.
std::optional<engine::Vec2> Match3UIController::GetLocationOfObjectiveView(NumericID objectiveID) const {
    const ObjectiveView* view = m_objectives ? m_objectives->Find(objectiveID) : nullptr;
    if (!view) return std::nullopt;
    return view->GetObject().WorldBounds().Center();
}

void Match3UIController::ShowBanner(Banner banner) {
    if (banner == Banner::Shuffle) m_toasts->LaunchShuffleCeremony(GetObject());
    else m_toasts->LaunchOutOfMoves(GetObject());
}

void Match3UIController::OnStart() {
    // A level that is only tried out has neither.
    if (!m_boostsWindow || !m_options) return;
    if (m_tutorialBridge) m_tutorialBridge->Hud = this;
    m_boostsWindow->OnBoostUnavailable.Add(this, &Match3UIController::OnBoostUnavailable);
    m_popupManager->OnPopupLaunchedEvent.Add(this, &Match3UIController::CloseOptions);
    m_signalBus->Subscribe<SelectBoostSignal>(this, [this](const SelectBoostSignal&) { CloseOptions(); });
    m_inputService->OnTouchBeganEvent.Add(
        this, [this](int, const DateTime&, engine::Vec2 screenPosition) { CloseOptionsOnTouch(screenPosition); });
    // Boosts and options exclude each other: a picked boost closes the options, and opening the
    // options puts the boost away.
    m_options->onAccordionToggled.Add(this, [this](bool isOpen) {
        if (isOpen) ClearActiveBoosts();
    });
}

// These handlers hold this component and would otherwise be called after it is gone.
void Match3UIController::OnDestroyed() {
    m_inputService->OnTouchBeganEvent.RemoveAll(this);
    m_signalBus->Unsubscribe<SelectBoostSignal>(this);
}

void Match3UIController::SetInputEnabled(bool isEnabled, Target target) {
    if (target == Target::BOOSTS) return SetBoostsInputEnabled(isEnabled);
    for (auto* button : m_options->GetObject().GetAll<engine::Button>()) button->SetInteractable(isEnabled);
}

// A locked boost gets no offer; one that has run out can be bought in a popup.
void Match3UIController::OnBoostUnavailable(const std::string& boostID, bool isLocked) {
    if (isLocked) return;
    auto* popup = BoostPurchaserUIPopup::Create(GetObject().GetScene().GetContainer(), boostID);
    if (popup) m_popupManager->EnqueuePopup(*popup);
}

void Match3UIController::CloseOptionsOnTouch(engine::Vec2 screenPosition) {
    const engine::Camera* camera = engine::Camera::Main();
    // Closed options need no test. The touch comes in screen coordinates and must be converted,
    // since the bounds below are in the world.
    if (!camera || !m_options || !m_options->IsOpen()) return;
    // What has unrolled lies beside the button.
    const engine::Vec2 point = camera->ScreenToWorld(screenPosition);
    const auto parts = m_options->GetObject().GetAll<engine::Drawable>();
    if (std::ranges::none_of(parts,
                             [point](const auto* part) { return part->GetObject().WorldBounds().Contains(point); }))
        CloseOptions();
}

}  // namespace Velmora::MatchThree
