/*
 * Builds the list of tasks once, when the popup awakes, and passes the player's choice on as an
 * event with the task's id. The task model is updated first, then each id becomes an entry with
 * title, picture and price. The heading shows the chapter and its progress. Nothing here buys or
 * starts a task.
 */
#include "world/ui/plain_task_list_popup.h"

#include "ui/text/localisation_utils.h"
#include "world/story/story_progression_manager.h"
#include "world/story/task_list_view_model.h"
#include "world/story/task_manager.h"

namespace Velmora {

REGISTER_COMPONENT(PlainTaskListEntry);
REGISTER_COMPONENT(PlainTaskListPopup);

void PlainTaskListEntry::Setup(const std::string& title, const engine::SpriteRef& picture, std::optional<int> price) {
    if (m_title) m_title->Populate(title);
    if (m_picture && picture) m_picture->SetSprite(picture);
    // A price of 0 still shows the tag and offers to do the task; only a missing price hides the
    // tag and offers to go on.
    if (m_priceTag) m_priceTag->SetActive(price.has_value());
    if (m_price) m_price->SetText(LocalisationUtils::GetLocalisedDouble(price.value_or(0)));
    if (m_buttonText) m_buttonText->Populate(price ? "B[DO_IT]" : "B[GO_ON]");
}

void PlainTaskListPopup::OnAwake() {
    TaskListViewModel model(*m_tasks);
    // These updates come before the order is read, so that the entries reflect the list as they
    // leave it.
    model.MarkAllTaskCompleteAndIDGetList();
    model.IntroduceAllPendingNewTasksAndGetIDList();
    model.CopyCurrentViewDataToCache();
    const auto& tasks = model.CurrentTaskIDViewOrder();
    for (const std::string& task : tasks) AddEntry(task);
    if (m_nothingToDo) m_nothingToDo->SetActive(tasks.empty());
    ShowChapter();
}

void PlainTaskListPopup::ShowChapter() {
    const EpisodeInformation place = m_story->GetCurrentEpisodeInformation();
    if (m_titleText) {
        // Without a chapter above 0 the heading is a general one.
        m_titleText->Populate(place.currentChapter > 0 ? "T[CHAPTER_NUMBER]" : "T[TASKS]",
                              {{{"CHAPTER", std::to_string(place.currentChapter)}}});
    }
    if (m_progress) m_progress->SetValue(m_story->GetCurrentChapterProgress());
}

void PlainTaskListPopup::AddEntry(const std::string& taskID) {
    engine::Object& object = m_entry.Instantiate(m_list);
    auto* entry = object.Get<PlainTaskListEntry>();
    if (!entry) return;
    // A task without a title of its own goes by its id, which is the key of a text.
    const std::string title = m_assets->TryGetResolvedAsset<std::string>(taskID, "title").value_or(taskID);
    const auto picture = m_assets->TryGetResolvedAsset<engine::SpriteRef>(taskID, "thumbnail").value_or(nullptr);
    const TaskLibrary::Costs* costs = m_tasks->TaskLibrary.TryGetCosts(taskID);
    // Only the first cost is shown: a first quantity of 2 gives 2, and no costs give 0. A
    // purchased task loses its price altogether, which Setup tells apart from 0.
    std::optional<int> price = costs && !costs->empty() ? costs->front().Quantity : 0;
    if (m_tasks->IsTaskPurchased(taskID)) price.reset();
    entry->Setup(title, picture, price);
    entry->OnChosen.Add(this, [this, taskID] { OnTaskChosen.Raise(taskID); });
}

}  // namespace Velmora
