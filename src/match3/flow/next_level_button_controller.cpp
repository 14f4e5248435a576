/*
 * The setters all go through SetState, which shows one of two sets of graphics and replaces the
 * click action, so that a press runs only what was set last. The two for levels then fill in the
 * text.
 */
#include "match3/flow/next_level_button_controller.h"

#include "ui/text/localisation_utils.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(NextLevelButtonController);

void NextLevelButtonController::SetCommonState(int levelNumber, std::function<void()> onClick) {
    SetState(false, std::move(onClick));
    if (m_text) m_text->Populate("B[PLAY_LEVEL]", {LocalisationUtils::GetLocalisedDouble(levelNumber)});
}

void NextLevelButtonController::SetOtherLevelState(const LevelRequest& level, std::function<void()> onClick) {
    SetState(false, std::move(onClick));
    if (m_text) m_text->Populate(level.titleKey, {{{"LEVEL", std::to_string(level.Number())}}});
}

// Leaves m_text with whatever it said before.
void NextLevelButtonController::SetEOCState(std::function<void()> onClick) { SetState(true, std::move(onClick)); }

void NextLevelButtonController::SetState(bool isEndOfContent, std::function<void()> onClick) {
    if (m_commonGraphics) m_commonGraphics->SetActive(!isEndOfContent);
    if (m_EOCGraphics) m_EOCGraphics->SetActive(isEndOfContent);
    m_onClick = std::move(onClick);
}

void NextLevelButtonController::OnButtonPressed() const {
    // Before the first setter there is no action, and a press does nothing.
    if (m_onClick) m_onClick();
}

}  // namespace Velmora::MatchThree
