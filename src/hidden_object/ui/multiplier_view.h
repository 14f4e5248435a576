#pragma once

#include <string>
#include <vector>

#include "core/animation/animated_game_component.h"
#include "core/audio/audio_dispatcher.h"
#include "engine/scene/template.h"
#include "ui/meters/linear_progress_meter.h"

namespace Velmora::HiddenObject {

// How many times the next find counts, and how long the streak lasts without one.
class MultiplierView : public engine::Component {
public:
    void SetMultiplier(int multiplier);
    // The part of the time that is left.
    void SetComboTimer(float fraction);
    void ShowMultiplierChangedEffect();
    void SetAudioDispatcher(AudioDispatcher& audioDispatcher) { m_audioDispatcher = &audioDispatcher; }

protected:
    void OnCreated() override;

private:
    engine::Ref<AnimatedGameComponent> AnimatedComponent;
    engine::Ref<engine::Label> MultiplierText, SecondMultiplierText;
    engine::Ref<engine::Object> MultiplierRoot, ComboTimerRoot, MultiplierBackground;
    engine::Ref<UI::LinearProgressMeter> ComboTimeView;
    engine::TemplateLink MultiplierIncreasedVFX;
    std::vector<std::string> MultiplierSoundKeys;  // by multiplier; the last one for all higher ones

    AudioDispatcher* m_audioDispatcher = nullptr;
    bool m_isVisible = false;
    bool m_progressIndicatorShown = false;
    DESCRIBE(MultiplierView, (engine::Component), AnimatedComponent, MultiplierText, SecondMultiplierText,
             MultiplierRoot, ComboTimerRoot, MultiplierBackground, ComboTimeView, MultiplierIncreasedVFX,
             MultiplierSoundKeys)
};

}  // namespace Velmora::HiddenObject
