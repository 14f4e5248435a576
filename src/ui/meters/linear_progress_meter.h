#pragma once

#include <functional>

#include "engine/animation/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

namespace Velmora::UI {

// A bar that shows how far something is, with a percentage, a mark that travels at its end and a moment of attention.
// A smoothly filling one never goes back, and creeps on by itself while it waits, so that loading never seems to hang.
class LinearProgressMeter : public engine::Component {
public:
    using Callback = std::function<void()>;

    void Show() { GetObject().SetActive(true); }
    void Hide() { GetObject().SetActive(false); }
    void SetPosition(engine::Vec2 position) { GetObject().SetAnchoredPosition(position); }

    // 0 to 1.
    float Progress() const { return m_progress; }
    void SetProgress(float progress);
    // How much of the bar is seen, which lags behind when it fills smoothly.
    float ShownProgress() const { return m_shown; }

    void ShowBackground() { SetShown(backgroundImage, true); }
    void HideBackground() { SetShown(backgroundImage, false); }
    void ShowProgressIndicator() { SetShown(progressIndicatorImage, true); }
    void HideProgressIndicator() { SetShown(progressIndicatorImage, false); }
    // A later fade takes the place of one that runs, whose callback is dropped.
    void FadeInProgressIndicator(float duration, Callback onComplete = {});
    void FadeOutProgressIndicator(float duration, Callback onComplete = {});
    // Lifts the meter out of its surroundings, and back.
    void Highlight(bool instantly = false) { SetHighlight(1, instantly); }
    void Unhighlight(bool instantly = false) { SetHighlight(0, instantly); }
    // Freezes the bar where it is.
    void Stop();

protected:
    void OnCreated() override;
    void Update() override;

private:
    static void SetShown(const engine::Ref<engine::Image>& image, bool isShown);
    void ShowProgress(float progress);
    void FillSmoothly();
    void FadeIndicator(float from, float to, float duration, Callback onComplete);
    void SetHighlight(float highlight, bool instantly);
    void ShowHighlight(float highlight);

    bool smoothFilling = false;
    float maxPercentPerSecond = 100;
    float fakeProgressCoefficient = 0.005f;  // the part of the way to the end that is crept in a sixtieth of a second
    engine::Ref<engine::Image> backgroundImage;
    engine::Ref<engine::Image> fullImage;
    engine::Ref<engine::Image> progressIndicatorImage;  // beside the full image, in the same parent
    engine::Ref<engine::Label> numericalPercentage;
    float m_progress = 0;

    float m_shown = 0;
    float m_highlight = 0;  // 1: fully lifted
    float m_highlightTarget = 0;
    engine::RoutineHandle m_indicatorFade;
    DESCRIBE(LinearProgressMeter, (engine::Component), smoothFilling, maxPercentPerSecond, fakeProgressCoefficient,
             backgroundImage, fullImage, progressIndicatorImage, numericalPercentage, m_progress, SetProgress,
             Highlight, Unhighlight)
};

}  // namespace Velmora::UI
