#pragma once

#include <functional>
#include <vector>

#include "core/audio/audio_dispatcher.h"
#include "engine/scene/template.h"
#include "ui/meters/linear_progress_meter.h"

namespace Velmora::HiddenObject {

// The scores at which a level's mastery rises.
struct MasteryScoreModel {
    explicit MasteryScoreModel(std::vector<int> scorePerLevel) : ScorePerLevel(std::move(scorePerLevel)) {}
    std::vector<int> ScorePerLevel;

    // How much of the way to each is done, from 0 to 1.
    float ProgressOf(std::size_t level, int score) const;
};

// A row of bars, one for each mastery level, that fill up one after the other.
class MasteryPanel : public engine::Component {
public:
    using Callback = std::function<void()>;
    static constexpr int k_fullyMasteredIndicator = -1;

    void Setup(const MasteryScoreModel& model);

    int Score() const { return m_score; }
    // Shown with the next frame.
    void SetScore(int score);
    int RequestedScore() const { return m_isScoreRequested ? m_requestedScore : m_score; }

    // The bar that is being filled; none when all are full.
    UI::LinearProgressMeter* CurrentIndicator() const { return IndicatorAt(GetIndicatorIndexFromScore(m_score)); }
    int GetIndicatorIndexFromScore(int score) const;
    void UpdateHighlight();

    // Counts up, with a mark at the end of the bar. The dispatcher may be none.
    void IncreaseScore(AudioDispatcher* audio, int increment, float duration, Callback onComplete = {});
    void CountUpScore(AudioDispatcher* audio, int increment, float duration, Callback onComplete = {});
    void FadeInCurrentProgressIndicator(float duration, Callback onComplete);
    void FadeOutCurrentProgressIndicator(float duration, Callback onComplete);
    void Stop();

protected:
    void Update() override;

private:
    static constexpr float k_fadeTime = 0.25f;

    UI::LinearProgressMeter* IndicatorAt(int index) const;
    void UpdateScore(int previous, int score);
    engine::Routine CountUp(AudioDispatcher* audio, int increment, float duration, Callback onComplete);

    engine::TemplateLink m_masteryIndicatorTemplate;
    bool m_highlightActiveIndicator = true;
    engine::TemplateLink m_indicatorFilledVFX;

    MasteryScoreModel m_model{{}};
    std::vector<engine::Ref<UI::LinearProgressMeter>> m_masteryIndicators;
    int m_score = 0;
    int m_requestedScore = 0;
    bool m_isScoreRequested = false;
    DESCRIBE(MasteryPanel, (engine::Component), m_masteryIndicatorTemplate, m_highlightActiveIndicator,
             m_indicatorFilledVFX, UpdateHighlight)
};

}  // namespace Velmora::HiddenObject
