#pragma once

#include "core/animation/animated_game_component.h"
#include "ui/text/localised_text.h"

namespace Velmora::UI {

// A text that changes behind a movement, so that the eye notices. Its animator has a trigger "change", whose clip
// reports that name when nothing can be read.
class AnimatedText : public AnimatedGameComponent {
public:
    void SetStringWithAnimation(const std::string& key);
    void SetString(const std::string& key);

protected:
    void OnStart() override;

private:
    static constexpr const char* k_triggerString = "change";

    engine::Ref<LocalisedText> m_text;
    float m_pulsePerSecond = 0;  // 0: as fast as the clip is
    DESCRIBE(AnimatedText, (AnimatedGameComponent), m_text, m_pulsePerSecond)
};

}  // namespace Velmora::UI
