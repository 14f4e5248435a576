#pragma once

#include <string>
#include <vector>

#include "core/audio/audio_dispatcher.h"
#include "core/utils/event_notifier.h"
#include "ui/text/localised_text.h"
#include "world/ui/hub/tabulated_popup.h"
#include "world/ui/tasks/chapter_progress_view.h"

namespace Velmora {

class ChapterCeremonies;
class HomeTasks;
class StoryProgressionManager;
class TaskListEntryViewController;
class TaskManager;

// The tasks that the player can do now, and how far his chapter is. Each opening first shows what has changed since he
// looked last: what is done leaves, the progress grows, the rest moves up, and new tasks come in.
class TaskListViewController : public TabDisplayView {
public:
    void ShowView(std::function<void()> onViewShown, const TabLaunchParameters& parameters) override;
    void DismissView(bool instant, std::function<void()> onViewDismissed) override;

protected:
    void SetInputEnabled(bool isEnabled) override;

private:
    using Card = engine::Ref<TaskListEntryViewController>;

    void ShowEndOfContent();
    void ShowChapter();
    engine::Routine PlayOpening();
    engine::Routine BeginCeremonies(std::vector<std::string> completed);

    // --- the cards
    Card MakeCard(const std::string& taskID);
    engine::Routine IntroduceCards(std::vector<std::string> taskIDs);
    engine::Routine CompleteCards(std::vector<std::string> taskIDs);
    engine::Routine ArrangeCards();
    void PlaceCards();
    engine::Vec2 PlaceOf(std::size_t slot, std::size_t count) const;

    void OnTaskPaid();
    void OnTaskReady(const std::string& taskID);

    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    engine::Ref<engine::Object> m_taskList;      // all of it, unless the story is at its end
    engine::Ref<engine::Object> m_endOfContent;  // in its place then
    engine::Ref<UI::LocalisedText> m_endOfContentText;
    std::string m_endOfChapterKey, m_endOfEpisodeKey;  // what it says
    engine::Ref<engine::Object> m_endOfStory;          // instead, behind the last episode there is
    engine::Ref<engine::Object> m_cardsRoot;
    engine::Ref<UI::LocalisedText> m_episodeText;
    engine::Ref<UI::LocalisedText> m_chapterInfo;
    engine::Ref<ChapterProgressView> m_progress;
    engine::TemplateLink m_taskEntryTemplate;
    float m_distanceBetweenCards = 420;
    float m_delayBetweenAnimations = 0.12f;
    float m_moveDuration = 0.35f;

    std::vector<Card> m_cards;  // from left to right
    engine::Inject<TaskManager> m_taskManager;
    engine::Inject<StoryProgressionManager> m_story;
    engine::Inject<HomeTasks> m_homeTasks;
    engine::Inject<ChapterCeremonies> m_ceremonies;
    engine::Inject<EventNotifier> m_eventNotifier;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    DESCRIBE(TaskListViewController, (TabDisplayView), m_canvasGroup, m_taskList, m_endOfContent, m_endOfContentText,
             m_endOfChapterKey, m_endOfEpisodeKey, m_endOfStory, m_cardsRoot, m_episodeText, m_chapterInfo, m_progress,
             m_taskEntryTemplate, m_distanceBetweenCards, m_delayBetweenAnimations, m_moveDuration)
};

}  // namespace Velmora
