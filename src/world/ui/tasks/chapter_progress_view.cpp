#include "world/ui/tasks/chapter_progress_view.h"

#include <algorithm>
#include <cmath>

#include "core/animation/coroutine_utils.h"
#include "engine/animation/easing.h"
#include "engine/scene/template.h"
#include "ui/text/localisation_utils.h"
#include "world/story/story_progression_manager.h"

namespace Velmora {

REGISTER_COMPONENT(ChapterProgressView);

void ChapterProgressView::Show(float progress) {
    for (const auto& mark : m_marks)
        if (mark) mark->Destroy();
    m_marks.clear();
    SetProgress(progress);
    if (!m_slider) return;
    for (const auto& [fraction, thumbnail] : m_story->GetCurrentChapterRewards()) {
        engine::Object& object = engine::TemplateLink(thumbnail).Instantiate(&m_slider->GetObject());
        m_slider->AttachObject(fraction, object);
        object.SetActive(progress < fraction);
        m_marks.emplace_back(&object);
    }
}

void ChapterProgressView::SetProgress(float progress) {
    m_progress = std::clamp(progress, 0.0f, 1.0f);
    if (m_slider) m_slider->SetValue(m_progress);
    if (m_percent) {
        const std::string number = LocalisationUtils::GetLocalisedDouble(std::round(m_progress * 100));
        m_percent->SetText(LocalisationUtils::GetLocalisedTextFromKey(
            LocalisationUtils::CommonLocalisationKey(CommonKey::Percent), {number}));
    }
}

engine::Routine ChapterProgressView::CountTo(float progress) {
    m_eventNotifier->NotifyListeners("OnTaskMenuProgressCountStarted");
    const float start = m_progress;
    if (std::abs(progress - start) < 0.001f) co_return;
    const std::function<void(float)> show = [this, start, progress](float time) {
        SetProgress(engine::Eased(engine::Ease::EaseInOutSine, start, progress, time));
    };
    co_await CoroutineUtils::NormalisedTimeFunction(m_duration, show);
    m_eventNotifier->NotifyListeners("OnTaskMenuProgressCountEnded");
}

}  // namespace Velmora
