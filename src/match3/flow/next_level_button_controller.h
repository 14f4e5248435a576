#pragma once

#include <functional>

#include "match3/levels/level_request.h"
#include "ui/animated/ui_animated_game_component.h"
#include "ui/text/localised_text.h"

namespace Velmora::MatchThree {

// The big button that leads on: it names the next level, or says that there is none left.
class NextLevelButtonController : public UI::UIAnimatedGameComponent {
public:
    void SetCommonState(int levelNumber, std::function<void()> onClick);
    // A level that isn't the story's goes by its own name.
    void SetOtherLevelState(const LevelRequest& level, std::function<void()> onClick);
    // The end of the content.
    void SetEOCState(std::function<void()> onClick);
    void OnButtonPressed() const;

private:
    void SetState(bool isEndOfContent, std::function<void()> onClick);

    engine::Ref<UI::LocalisedText> m_text;
    engine::Ref<engine::Object> m_commonGraphics;
    engine::Ref<engine::Object> m_EOCGraphics;
    std::function<void()> m_onClick;
    DESCRIBE(NextLevelButtonController, (UI::UIAnimatedGameComponent), m_text, m_commonGraphics, m_EOCGraphics,
             OnButtonPressed)
};

}  // namespace Velmora::MatchThree
