#pragma once

#include "content/asset_resolution.h"
#include "core/input/gesture_service.h"
#include "core/popups/abstract_popup_controller.h"
#include "ui/animated/ui_animated_game_component.h"
#include "ui/characters/ceremony_characters.h"
#include "ui/text/localised_text.h"

namespace Velmora::HiddenObject {

// Names the scene before play begins. In the story it goes by itself; before a replay it
// waits for the player.
class HiddenObjectGameIntroPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/HiddenObject/HiddenObjectGameIntroPopup";

    void Setup(const std::string& levelDataPath, bool isReplay, const std::string& theme);

    // --- what clips call
    void ConditionalQuit();  // the scene has been named
    void WaitForTap();
    // What the player's tap anywhere calls.
    void OnTapped();

protected:
    void OnDestroying() override;

private:
    void ClosePopup(bool wasTapped);
    void SetPinchAllowed(bool isAllowed);

    engine::Ref<UI::LocalisedText> m_titleText;
    engine::Ref<UI::UIAnimatedGameComponent> m_tapPrompt;
    engine::Ref<CeremonyCharacterPlace> m_friend;
    engine::Inject<Content::ResolvedAssetProvider> m_resolvedAssetProvider;
    engine::Inject<GestureService> m_gestureService;
    bool m_isWaitingForTap = false;
    bool m_isReplay = false;
    bool m_isPinchTaken = false;
    DESCRIBE(HiddenObjectGameIntroPopup, (AbstractPopupController), m_titleText, m_tapPrompt, m_friend, ConditionalQuit,
             WaitForTap, OnTapped)
};

}  // namespace Velmora::HiddenObject
