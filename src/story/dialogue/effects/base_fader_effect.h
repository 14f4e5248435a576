/*
 * Runs a fade as a routine on the graphic itself and tells its owner when the effect comes into
 * sight or goes. SetFadeLevel and Fade both stop the running routine first, so one source at a
 * time sets the alpha. Switching on and off goes through SetActiveness, which raises
 * ActivenessChanged only on a real change.
 */
#pragma once

#include <algorithm>

#include "engine/scene/component.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "story/dialogue/effects/dialogue_effects.h"

namespace Velmora::DialogueSystem {

// Fades one picture or text of the interface, and switches it off while nothing of it can be seen.
template <class Graphic, class Interface = IFadeEffect>
class BaseFaderEffect : public Interface {
public:
    explicit BaseFaderEffect(Graphic* graphic) : m_fadeImage(graphic) {}

    void SetFadeLevel(float value) override {
        m_activeRoutine.Stop();
        SetActiveness(value != 0);
        SetAlpha(value);
    }

    void Fade(float startAlpha, float endAlpha, float duration, std::function<void()> onComplete) override {
        m_activeRoutine.Stop();
        if (!m_fadeImage) return;
        SetActiveness(true);
        // It goes on while another scene hides this one.
        m_activeRoutine = m_fadeImage->StartRoutine(Run(startAlpha, endAlpha, duration, std::move(onComplete)), true);
    }

protected:
    engine::Ref<Graphic> m_fadeImage;

private:
    engine::Routine Run(float start, float end, float duration, std::function<void()> onComplete) {
        for (float time = 0, progress = 0; progress < 1; time += engine::Time::Delta()) {
            // Without a duration progress is 1 at once, which also avoids a division by 0. Fading
            // from 1 to 0 in 0.5 s, the alpha after 0.25 s is 1 + 0.5 * (0 - 1) = 0.5.
            progress = duration > 0 ? std::clamp(time / duration, 0.0f, 1.0f) : 1;
            SetAlpha(start + progress * (end - start));
            co_await engine::NextFrame();
        }
        // Comes before onComplete, so the callback finds the effect already reported as gone.
        if (end == 0) SetActiveness(false);
        if (onComplete) onComplete();
    }

    void SetAlpha(float value) {
        const float alpha = std::clamp(value, 0.0f, 1.0f);
        if (!m_fadeImage) return;
        if constexpr (std::is_same_v<Graphic, engine::Label>) m_fadeImage->SetTint({1, 1, 1, alpha});
        else m_fadeImage->SetAlpha(alpha);
    }

    void SetActiveness(bool isActive) {
        if (!m_fadeImage || m_fadeImage->IsWorking() == isActive) return;
        m_fadeImage->GetObject().SetActive(isActive);
        // Needs this->, because the member comes from a base that depends on a template parameter.
        if (this->ActivenessChanged) this->ActivenessChanged(isActive);
    }

    engine::RoutineHandle m_activeRoutine;
};

using FadeEffectStrategy = BaseFaderEffect<engine::Image>;

}  // namespace Velmora::DialogueSystem
