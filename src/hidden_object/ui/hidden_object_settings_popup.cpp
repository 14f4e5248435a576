/*
 * Gives the pause popup its title and reports the wish to leave the level. Setup writes the title
 * found by FindTitle, EnableQuit decides which of the two button objects is seen, and
 * ExitButtonPressed raises OnQuitButtonPressed for the popup's owner to act on.
 */
#include "hidden_object/ui/hidden_object_settings_popup.h"

#include "core/scenes/task_context.h"
#include "ui/text/localisation_utils.h"

namespace Velmora::HiddenObject {

REGISTER_COMPONENT(HiddenObjectSettingsPopup);

void HiddenObjectSettingsPopup::Setup(const HiddenObjectGameplayData& gameplayData) {
    if (m_title) LocalisationUtils::PopulateDynamicTextField(FindTitle(gameplayData), *m_title);
}

// A level of the story goes by the name of its task.
std::string HiddenObjectSettingsPopup::FindTitle(const HiddenObjectGameplayData& gameplayData) const {
    const auto& parameters = m_transitionService->SceneParameters;
    const auto task =
        parameters ? parameters->TryGetParameterOfType<TaskContext>(TaskContext::k_sceneParameter) : std::nullopt;
    // Mastery levels skip the task title even when a task was passed to the scene. They share the
    // introTitle fallback with levels that have no task or whose task has no title.
    if (task && !gameplayData.IsMasteryLevel()) {
        if (const auto title = m_resolvedAssetProvider->TryGetResolvedAsset<std::string>(task->Key, "title"))
            return *title;
    }
    return m_resolvedAssetProvider->TryGetResolvedAsset<std::string>(gameplayData.LevelDataPath, "introTitle")
        .value_or(std::string());
}

void HiddenObjectSettingsPopup::EnableQuit(bool isEnabled) {
    if (ActiveButton) ActiveButton->SetActive(isEnabled);
    if (InactiveButton) InactiveButton->SetActive(!isEnabled);
}

void HiddenObjectSettingsPopup::ExitButtonPressed() {
    // A press while the popup is already closing must not raise the quit event.
    if (IsDismissing()) return;
    PlaySound("ui_select");
    OnQuitButtonPressed();
}

}  // namespace Velmora::HiddenObject
