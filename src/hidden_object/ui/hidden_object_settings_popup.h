/*
 * Declares the pause popup, which reports the wish to quit but does not change scenes itself. Its
 * owner calls Setup and EnableQuit after making it and listens to OnQuitButtonPressed.
 */
#pragma once

#include "content/asset_resolution.h"
#include "core/popups/abstract_popup_controller.h"
#include "core/scenes/transition_service.h"
#include "hidden_object/levels/hidden_object_gameplay_data.h"
#include "ui/text/localised_text.h"

namespace Velmora::HiddenObject {

// The pause during a level, and the way out of it.
class HiddenObjectSettingsPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/HiddenObjectSettingsPopup";

    engine::Event<> OnQuitButtonPressed;

    void Setup(const HiddenObjectGameplayData& gameplayData);
    void EnableQuit(bool isEnabled);
    void ExitButtonPressed();

private:
    std::string FindTitle(const HiddenObjectGameplayData& gameplayData) const;

    engine::Ref<UI::LocalisedText> m_title;
    // EnableQuit sets these to opposite states, so with both assigned exactly one is active.
    engine::Ref<engine::Object> ActiveButton, InactiveButton;
    engine::Inject<Content::ResolvedAssetProvider> m_resolvedAssetProvider;
    // Gives the scene parameters in which FindTitle looks for the task.
    engine::Inject<TransitionService> m_transitionService;
    DESCRIBE(HiddenObjectSettingsPopup, (AbstractPopupController), m_title, ActiveButton, InactiveButton,
             ExitButtonPressed)
};

}  // namespace Velmora::HiddenObject
