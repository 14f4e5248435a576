/*
 * Moves the parts of the home interface in and out and hands the player's presses to the UI
 * controller. For a change of mode it works out which elements the mode needs, sends the others
 * away and presents the needed ones when the last has gone. Countdown callbacks join the separate
 * animations into one event, and a running number silences those of a change that a newer one has
 * replaced.
 */
#include "world/ui/world_builder_hud.h"

#include <algorithm>

#include "world/ui/world_builder_scene_controller.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

REGISTER_COMPONENT(WorldBuilderHud);

namespace {

// Calls back when it was called as often as asked; at once when that is not at all.
std::function<void()> After(std::size_t count, std::function<void()> callback) {
    // With nothing to wait for, nobody would call the returned function, so the callback runs
    // here.
    if (count == 0) {
        callback();
        return [] {};
    }
    // Each element gets its own copy of this function, so the count is shared between the copies.
    // With 3 elements it goes 2, 1, 0, and the third call runs the callback.
    return [left = std::make_shared<std::size_t>(count), callback = std::move(callback)] {
        if (--*left == 0) callback();
    };
}

}  // namespace

void WorldBuilderHud::OnStart() {
    // Comes first because the scene controller's Begin already asks the UI controller for the HUD;
    // OnDestroyed goes the other way round.
    m_ui->Begin(*this);
    m_scene->Begin();
}

void WorldBuilderHud::OnDestroyed() {
    m_scene->End();
    m_ui->End();
}

WorldBuilderHud::Elements WorldBuilderHud::All() const {
    Elements elements{m_nextLevelButton, m_taskListButton, m_redeploySelectionModeEnterButton, m_hogSelectionButton,
                      m_redeploySelectionModeExitButton};
    elements.insert(elements.end(), m_transientIconPanels.begin(), m_transientIconPanels.end());
    // A layout may leave elements out. Nulls must go, since callers dereference the rest and wait
    // for as many answers as there are entries.
    std::erase(elements, nullptr);
    return elements;
}

WorldBuilderHud::Elements WorldBuilderHud::RequiredBy(WorldBuilderUIMode mode) const {
    Elements elements;
    if (mode == WorldBuilderUIMode::Default) {
        elements = All();
        std::erase(elements, m_redeploySelectionModeExitButton.Get());
    } else if (mode == WorldBuilderUIMode::RedeploySelectionMode && m_redeploySelectionModeExitButton) {
        elements = {m_redeploySelectionModeExitButton};
    }
    // Empty for the remaining modes, so everything leaves.
    return elements;
}

void WorldBuilderHud::ShowElementsOf(WorldBuilderUIMode mode, bool skipAnimation, Callback onDismissed,
                                     Callback onPresented) {
    // Marks this call as the newest. If call 6 comes while the elements of call 5 are still
    // leaving, the callback of 5 finds 6 here and stops, so it neither reports nor presents
    // anything.
    const int update = ++m_update;
    const Elements required = RequiredBy(mode);
    Elements leaving = All();
    std::erase_if(leaving, [&](auto* element) { return std::ranges::find(required, element) != required.end(); });
    // When nothing has to leave, this runs onDismissed and starts presenting before the next line
    // is reached.
    const auto hasLeft = After(leaving.size(), [=, this] {
        if (update != m_update) return;
        onDismissed();
        // Whoever was told may have asked for something else.
        if (update == m_update) Present(required, skipAnimation, update, onPresented);
    });
    for (UI::UIAnimatedGameComponent* element : leaving) {
        if (!skipAnimation) {
            element->Dismiss(hasLeft);
            continue;
        }
        // Hide takes no callback, so the element is counted by hand; the last one starts Present
        // within this same call.
        element->Hide();
        hasLeft();
    }
}

void WorldBuilderHud::Present(const Elements& elements, bool skipAnimation, int update, const Callback& onPresented) {
    // Runs onPresented at once for a mode that needs no elements. The number is compared again
    // because a newer change may come during the animations.
    const auto isThere = After(elements.size(), [=, this] {
        if (update == m_update) onPresented();
    });
    for (UI::UIAnimatedGameComponent* element : elements) {
        if (!skipAnimation) {
            element->Present(isThere);
            continue;
        }
        element->Show();
        isThere();
    }
}

void WorldBuilderHud::PresentAll() {
    for (UI::UIAnimatedGameComponent* element : All()) element->Present();
}

void WorldBuilderHud::DismissAll(Callback onDismissed) {
    const Elements elements = All();
    // One callback for the whole group, after the last element has gone, or at once when there is
    // none.
    const auto hasLeft = After(elements.size(), std::move(onDismissed));
    for (UI::UIAnimatedGameComponent* element : elements) element->Dismiss(hasLeft);
}

void WorldBuilderHud::SetInteractable(bool isInteractable) {
    if (!m_canvasGroup) return;
    m_canvasGroup->SetInteractable(isInteractable);
    m_canvasGroup->SetBlocksTouches(isInteractable);
}

void WorldBuilderHud::SetVisible(bool isVisible) {
    // Alpha only changes the look, so touches are switched along with it.
    SetInteractable(isVisible);
    if (m_canvasGroup) m_canvasGroup->SetAlpha(isVisible ? 1 : 0);
}

void WorldBuilderHud::SetAllowed(engine::CanvasGroup* group, bool isAllowed) {
    if (!group) return;
    group->SetInteractable(isAllowed);
    group->SetBlocksTouches(isAllowed);
    group->SetAlpha(isAllowed ? 1 : 0);
}

void WorldBuilderHud::OnTaskListPressed() { m_ui->PresentTaskList(); }
void WorldBuilderHud::OnHogListPressed() { m_ui->PresentHOGList(); }
void WorldBuilderHud::OnSettingsPressed() { m_ui->OnSettingsButtonPressed(); }
void WorldBuilderHud::OnEnterEditModePressed() { m_ui->OnEnterEditModeButtonPressed(); }
void WorldBuilderHud::OnExitEditModePressed() { m_ui->OnExitEditModeButtonPressed(); }

}  // namespace Velmora
