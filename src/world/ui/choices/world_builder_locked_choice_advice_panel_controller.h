/*
 * Shows why a choice is locked and passes a press on its button on as an event, without knowing
 * what unlocks the choice. The strip calls Init before Present and answers the event for its
 * highlighted choice.
 */
#pragma once

#include <string>

#include "engine/ui/button.h"
#include "ui/animated/ui_animated_game_component.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// Tells why a choice is locked, with a button that leads to what unlocks it.
class WorldBuilderLockedChoiceAdvicePanelController : public UI::UIAnimatedGameComponent {
public:
    engine::Event<> UnlockActionButtonPressedEvent;

    // Sets text and button anew on each call, so one panel can serve one locked choice after
    // another.
    void Init(const std::string& body, bool hasUnlockAction) {
        if (m_bodyText) m_bodyText->SetText(body);
        if (m_unlockActionButton) m_unlockActionButton->GetObject().SetActive(hasUnlockAction);
    }
    void OnUnlockActionButtonPressed() { UnlockActionButtonPressedEvent(); }

private:
    engine::Ref<UI::LocalisedText> m_bodyText;
    engine::Ref<engine::Button> m_unlockActionButton;
    DESCRIBE(WorldBuilderLockedChoiceAdvicePanelController, (UI::UIAnimatedGameComponent), m_bodyText,
             m_unlockActionButton, OnUnlockActionButtonPressed)
};

}  // namespace Velmora
