/*
 * Keeps the progress that was asked for apart from the one that is drawn. Without smooth filling
 * SetProgress draws at once; with it, Update closes the gap a little at a time. The highlight also
 * has a target and a shown value, which Update brings together. The mark's fade runs as a routine
 * of its own.
 */
#include "ui/meters/linear_progress_meter.h"

#include <cmath>

#include "core/animation/coroutine_utils.h"
#include "engine/base/log.h"
#include "engine/ui/progress_bar.h"

namespace Velmora::UI {

REGISTER_COMPONENT(LinearProgressMeter);

namespace {

constexpr float k_highlightFadeTime = 0.25f;
constexpr float k_highlightScale = 1.25f;
constexpr float k_crawlEnd = 0.95f;  // nothing creeps beyond it
constexpr float k_stepsPerSecond = 60;

}  // namespace

void LinearProgressMeter::OnCreated() {
    if (!fullImage) return engine::Log::Error("{}: the meter has no picture to fill", GetObject().Path());
    ShowProgress(m_progress);
    // Puts the scale at 1 and the background's alpha at 0, whatever they were before.
    ShowHighlight(0);
}

void LinearProgressMeter::SetProgress(float progress) {
    m_progress = progress;
    // A smooth bar only takes note of its new goal here; FillSmoothly does the moving.
    if (!smoothFilling) ShowProgress(progress);
}

void LinearProgressMeter::ShowProgress(float progress) {
    m_shown = engine::Clamp01(progress);
    if (fullImage) engine::ProgressBar::Fill(fullImage->GetObject(), m_shown);
    if (numericalPercentage) {
        constexpr float k_rounding = 0.001f;  // 0.29 is a little less than 29 hundredths
        numericalPercentage->SetText(fmt::format("{}%", static_cast<int>(m_shown * 100 + k_rounding)));
    }
    if (progressIndicatorImage) {
        engine::Object& indicator = progressIndicatorImage->GetObject();
        const engine::Placement& place = indicator.Place();
        // Both horizontal anchors sit at the shown fraction, so the mark stands at the bar's end
        // at any parent width. The vertical ones are kept.
        indicator.SetAnchors({m_shown, place.anchorMin.y}, {m_shown, place.anchorMax.y});
    }
}

void LinearProgressMeter::Update() {
    if (smoothFilling) FillSmoothly();
    if (m_highlight == m_highlightTarget) return;
    const float step = engine::Time::Delta() / k_highlightFadeTime;
    // A full lift takes a quarter of a second: a frame of 0.05 s moves it by 0.2. The clamp makes
    // the last step end at the target instead of swinging past it.
    ShowHighlight(m_highlight + std::clamp(m_highlightTarget - m_highlight, -step, step));
}

void LinearProgressMeter::FillSmoothly() {
    const float seconds = engine::Time::UnscaledDelta();
    float shown = m_shown;
    // With the default coefficient, a frame of a sixtieth of a second covers 0.005 of what is
    // left: from 0.5 the bar creeps by 0.0025. The min keeps a very long frame from carrying it
    // past 1.
    if (shown < k_crawlEnd) shown += (1 - shown) * std::min(1.0f, fakeProgressCoefficient * k_stepsPerSecond * seconds);
    // The lower bound of 0 makes a bar that has crept ahead of the real progress wait for it
    // instead of going back. The upper one limits catching up: at 100 percent per second, a tenth
    // of a second adds at most 0.1.
    shown += std::clamp(m_progress - shown, 0.0f, maxPercentPerSecond / 100 * seconds);
    if (shown != m_shown) ShowProgress(shown);
}

void LinearProgressMeter::SetShown(const engine::Ref<engine::Image>& image, bool isShown) {
    if (image) image->GetObject().SetActive(isShown);
}

void LinearProgressMeter::FadeInProgressIndicator(float duration, Callback onComplete) {
    FadeIndicator(0, 1, duration, std::move(onComplete));
}

void LinearProgressMeter::FadeOutProgressIndicator(float duration, Callback onComplete) {
    FadeIndicator(1, 0, duration, [this, onComplete = std::move(onComplete)] {
        // Hidden before the callback runs, so a callback that shows the mark again has the last
        // word.
        HideProgressIndicator();
        if (onComplete) onComplete();
    });
}

void LinearProgressMeter::FadeIndicator(float from, float to, float duration, Callback onComplete) {
    if (!progressIndicatorImage) return;
    // Two fades at once would both write the colour.
    m_indicatorFade.Stop();
    ShowProgressIndicator();
    const auto fade = [image = progressIndicatorImage, from, to](float time) {
        if (image) image->SetColor(engine::Color::k_white.WithAlpha(engine::Lerp(from, to, time)));
    };
    // Sets the starting alpha now, so the mark just shown does not appear with its old one.
    fade(0);
    m_indicatorFade = StartRoutine(CoroutineUtils::NormalisedTimeFunction(duration, fade, std::move(onComplete)), true);
}

void LinearProgressMeter::SetHighlight(float highlight, bool instantly) {
    m_highlightTarget = highlight;
    // Otherwise Update glides there from wherever the highlight is now.
    if (instantly) ShowHighlight(highlight);
    engine::Animator* animator = Get<engine::Animator>();
    if (!animator) return;
    if (highlight > 0) animator->SetTrigger(instantly ? "Highlight" : "PresentHighlight");
    else animator->SetTrigger(instantly ? "Unhighlight" : "DismissHighlight");
}

void LinearProgressMeter::ShowHighlight(float highlight) {
    m_highlight = highlight;
    GetObject().SetScale(engine::Lerp(1, k_highlightScale, highlight));
    if (backgroundImage) backgroundImage->SetAlpha(highlight);
}

void LinearProgressMeter::Stop() {
    // The bar stays at m_shown while m_progress keeps the last goal, so the two may differ. A
    // later SetProgress jumps straight to its value.
    smoothFilling = false;
    m_indicatorFade.Stop();
    HideProgressIndicator();
}

}  // namespace Velmora::UI
