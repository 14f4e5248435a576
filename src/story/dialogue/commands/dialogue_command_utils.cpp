/*
 * Puts a button on the background canvas and waits for taps on it; the button is destroyed
 * together with the FullScreenTap. Without a canvas there is no button, and Next ends at once.
 */
#include "story/dialogue/commands/dialogue_command_utils.h"

#include "engine/scene/template.h"

namespace Velmora::DialogueSystem {

FullScreenTap::FullScreenTap(ICutSceneSet& set) {
    if (engine::Object* canvas = set.GetBackgroundMidCanvas())
        m_button = engine::Instantiate<engine::Button>(DialogueCommandUtils::k_fullScreenButtonPath, canvas);
}

FullScreenTap::~FullScreenTap() {
    if (m_button) m_button->GetObject().Destroy();
}

void FullScreenTap::OnTap(std::function<void()> handler) {
    if (m_button) m_button->ClickEvent().Add(m_button.Get(), std::move(handler));
}

void FullScreenTap::StopListening() {
    if (m_button) m_button->ClickEvent().Clear();
}

engine::Routine FullScreenTap::Next() {
    if (!m_button) co_return;
    // Both lambdas share the flag, so it lives as long as either needs it.
    const auto isTapped = std::make_shared<bool>(false);
    OnTap([isTapped] { *isTapped = true; });
    const auto tapped = engine::Until([isTapped] { return *isTapped; });
    co_await tapped;
    // Clears the whole click event, handlers added through OnTap included.
    StopListening();
}

}  // namespace Velmora::DialogueSystem
