#pragma once

#include "engine/ui/label.h"
#include "ui/animated/ui_animated_game_component.h"
#include "ui/text/localised_text.h"

namespace Velmora::HiddenObject {

// One bonus at a time, which is shown and then falls into the total.
class HOGOutroPopupBonusController : public UI::UIAnimatedGameComponent {
public:
    engine::Event<> ScoreLandedEvent;

    void Populate(const std::string& titleKey, int score);
    void Clear();
    // Shows it for a moment and lets it fall.
    void PlayInto(std::function<void()> onLanded);

private:
    engine::Routine ShowThenLand(std::function<void()> onLanded);

    engine::Ref<UI::LocalisedText> m_titleText;
    engine::Ref<engine::Label> m_scoreText;
    float m_showTime = 0.35f;  // seconds
    DESCRIBE(HOGOutroPopupBonusController, (UI::UIAnimatedGameComponent), m_titleText, m_scoreText, m_showTime)
};

// Sparks where points arrive in the total.
class HOGOutroPopupVFXController : public engine::Component {
protected:
    void OnStart() override;

private:
    engine::Ref<HOGOutroPopupBonusController> m_bonusController;
    engine::Ref<engine::Object> m_baseScore;
    engine::TemplateLink m_scoreLandedVFX;
    DESCRIBE(HOGOutroPopupVFXController, (engine::Component), m_bonusController, m_baseScore, m_scoreLandedVFX)
};

}  // namespace Velmora::HiddenObject
