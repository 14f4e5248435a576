/*
 * Shows a mastery score as a row of bars, one for each threshold of the model, and lets it count
 * up. SetScore only notes a request, and the next Update applies it to the bars and moves the
 * highlight. IncreaseScore chains a fade in, a count over several frames and a fade out, with each
 * step starting the next through its callback. The count relies on Update running between its
 * frames, because it reads the applied score to move its mark.
 */
#include "hidden_object/ui/mastery_panel.h"

#include "engine/base/frame_time.h"

namespace Velmora::HiddenObject {

REGISTER_COMPONENT(MasteryPanel);

float MasteryScoreModel::ProgressOf(std::size_t level, int score) const {
    // Each bar covers the stretch from the previous threshold to its own. With thresholds 100 and
    // 300, a score of 150 fills bar 1 to (150 - 100) / (300 - 100) = 0.25, while bar 0 is clamped
    // to 1.
    const int from = level == 0 ? 0 : ScorePerLevel[level - 1], to = ScorePerLevel[level];
    // A stretch without length would divide by zero, so such a bar is either full or empty.
    if (to <= from) return score >= to ? 1 : 0;
    return engine::Clamp01(static_cast<float>(score - from) / static_cast<float>(to - from));
}

void MasteryPanel::Setup(const MasteryScoreModel& model) {
    m_model = model;
    for (const auto& indicator : std::exchange(m_masteryIndicators, {})) indicator->GetObject().Destroy();
    for (std::size_t i = 0; i < model.ScorePerLevel.size(); ++i) {
        auto* indicator = m_masteryIndicatorTemplate.Instantiate(&GetObject()).Get<UI::LinearProgressMeter>();
        if (!indicator) continue;
        indicator->HideProgressIndicator();
        m_masteryIndicators.emplace_back(indicator);
    }
    // The new bars take on the score already reached. As both values are equal, no highlight moves
    // and no effect plays.
    UpdateScore(m_score, m_score);
}

int MasteryPanel::GetIndicatorIndexFromScore(int score) const {
    const auto& scores = m_model.ScorePerLevel;
    // Finds the first threshold not yet exceeded, so the thresholds must ascend. With 100 and 300,
    // a score of 100 still belongs to bar 0, 101 to bar 1, and 301 is fully mastered.
    const auto current = std::find_if(scores.begin(), scores.end(), [score](int needed) { return needed >= score; });
    return current == scores.end() ? k_fullyMasteredIndicator : static_cast<int>(current - scores.begin());
}

// An index outside the bars gives null, which callers test for.
UI::LinearProgressMeter* MasteryPanel::IndicatorAt(int index) const {
    return index >= 0 && index < static_cast<int>(m_masteryIndicators.size())
               ? m_masteryIndicators[static_cast<std::size_t>(index)].Get()
               : nullptr;
}

void MasteryPanel::SetScore(int score) {
    if (score == RequestedScore()) return;
    // Several requests within a frame leave only the last one for Update.
    m_requestedScore = score;
    m_isScoreRequested = true;
}

void MasteryPanel::Update() {
    if (!std::exchange(m_isScoreRequested, false)) return;
    // Needs the old score to notice a change of bar, so m_score is overwritten only afterwards.
    UpdateScore(m_score, m_requestedScore);
    m_score = m_requestedScore;
}

void MasteryPanel::UpdateScore(int previous, int score) {
    const int before = GetIndicatorIndexFromScore(previous), now = GetIndicatorIndexFromScore(score);
    if (before != now && m_highlightActiveIndicator) {
        if (UI::LinearProgressMeter* full = IndicatorAt(before)) {
            if (m_indicatorFilledVFX) m_indicatorFilledVFX.Instantiate(&full->GetObject());
            full->Unhighlight();
        }
        if (UI::LinearProgressMeter* next = IndicatorAt(now)) next->Highlight();
    }
    for (std::size_t i = 0; i < m_masteryIndicators.size(); ++i)
        m_masteryIndicators[i]->SetProgress(m_model.ProgressOf(i, score));
}

void MasteryPanel::UpdateHighlight() {
    UI::LinearProgressMeter* current = m_highlightActiveIndicator ? CurrentIndicator() : nullptr;
    if (current) current->Highlight(true);
}

void MasteryPanel::FadeInCurrentProgressIndicator(float duration, Callback onComplete) {
    // With highlighting off or no current bar there is nothing to fade, but the callback still
    // runs, as IncreaseScore would otherwise stop halfway.
    UI::LinearProgressMeter* current = m_highlightActiveIndicator ? CurrentIndicator() : nullptr;
    if (current) current->FadeInProgressIndicator(duration, std::move(onComplete));
    else if (onComplete) onComplete();
}

void MasteryPanel::FadeOutCurrentProgressIndicator(float duration, Callback onComplete) {
    UI::LinearProgressMeter* current = m_highlightActiveIndicator ? CurrentIndicator() : nullptr;
    if (current) current->FadeOutProgressIndicator(duration, std::move(onComplete));
    else if (onComplete) onComplete();
}

void MasteryPanel::IncreaseScore(AudioDispatcher* audio, int increment, float duration, Callback onComplete) {
    FadeInCurrentProgressIndicator(k_fadeTime, [this, audio, increment, duration, onComplete = std::move(onComplete)] {
        CountUpScore(audio, increment, duration,
                     [this, onComplete] { FadeOutCurrentProgressIndicator(k_fadeTime, onComplete); });
    });
}

void MasteryPanel::CountUpScore(AudioDispatcher* audio, int increment, float duration, Callback onComplete) {
    StartRoutine(CountUp(audio, increment, duration, std::move(onComplete)));
}

engine::Routine MasteryPanel::CountUp(AudioDispatcher* audio, int increment, float duration, Callback onComplete) {
    // Each step is worked out from this fixed start, so rounding down does not add up. An
    // increment of 25 gives from + 12 at half time.
    const int from = m_score;
    int marked = GetIndicatorIndexFromScore(from);
    // A duration of zero skips the loop and goes straight to the final score.
    for (float elapsed = 0; elapsed < duration;) {
        elapsed += engine::Time::Delta();
        // The last frame may overshoot the duration; the limit keeps the score from passing its
        // target.
        const double part = std::min(elapsed / duration, 1.0f);
        SetScore(from + static_cast<int>(part * increment));
        if (audio) audio->Play("hog_replay/replay_score_magnifyingGlassPercentIncrease");
        // Gives Update the chance to apply the request before m_score is read below.
        co_await engine::NextFrame();
        // The mark goes on to the next bar.
        const int current = GetIndicatorIndexFromScore(m_score);
        if (current == marked) continue;
        if (UI::LinearProgressMeter* old = IndicatorAt(marked)) old->HideProgressIndicator();
        if (UI::LinearProgressMeter* next = IndicatorAt(current)) next->ShowProgressIndicator();
        marked = current;
    }
    SetScore(from + increment);
    if (onComplete) onComplete();
}

void MasteryPanel::Stop() {
    // Ends a running count where it stands: the rest of the increment is not added and its
    // callback does not run.
    StopRoutines();
    for (const auto& indicator : m_masteryIndicators) {
        indicator->StopRoutines();
        indicator->HideProgressIndicator();
        indicator->Unhighlight(true);
    }
    // All bars have just lost their highlight, so the current one gets it back.
    UpdateHighlight();
}

}  // namespace Velmora::HiddenObject
