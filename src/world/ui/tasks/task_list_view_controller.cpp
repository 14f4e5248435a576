/*
 * Runs the task tab from its opening to the launch of a task. ShowView shows either the end of the
 * content or the current chapter; for a chapter, PlayOpening first updates the model and the save
 * data and then animates the difference. If CreditRewards reports ceremonies, BeginCeremonies
 * shows only the finished tasks and hands over to m_ceremonies. The order of m_cards decides where
 * each card stands. A press on a card comes back through its events: OnTaskPaid locks the tab
 * while the stars fly, and OnTaskReady launches the task.
 */
#include "world/ui/tasks/task_list_view_controller.h"

#include <algorithm>

#include "core/animation/coroutine_utils.h"
#include "world/story/story_progression_manager.h"
#include "world/story/task_list_view_model.h"
#include "world/story/task_manager.h"
#include "world/ui/home_tasks.h"
#include "world/ui/hub/world_builder_hub_popup.h"
#include "world/ui/tasks/chapter_ceremonies.h"
#include "world/ui/tasks/task_list_entry_view_controller.h"

namespace Velmora {

REGISTER_COMPONENT(TaskListViewController);

// --- coming and going

void TaskListViewController::ShowView(std::function<void()> onViewShown, const TabLaunchParameters&) {
    const bool isOver = m_story->OutOfContent();
    if (m_taskList) m_taskList->SetActive(!isOver);
    m_audioDispatcher->Play("ui_tasks_panel_open");
    // Called on both paths and before the opening plays, so the caller doesn't wait for the
    // animations.
    onViewShown();
    if (isOver) return ShowEndOfContent();
    ShowChapter();
    StartRoutine(PlayOpening());
}

void TaskListViewController::DismissView(bool, std::function<void()> onViewDismissed) {
    // The view goes at once whether or not an instant dismissal was asked for, and the callback
    // runs straight after.
    GetObject().Destroy();
    if (onViewDismissed) onViewDismissed();
}

void TaskListViewController::SetInputEnabled(bool isEnabled) {
    if (m_canvasGroup) m_canvasGroup->SetInteractable(isEnabled);
}

// An episode may be released chapter by chapter.
void TaskListViewController::ShowEndOfContent() {
    // With no incomplete episode left, the story itself is over; otherwise only the content
    // available so far is.
    const bool isStoryTold = !m_story->EpisodeManager().TryGetNextIncompleteEpisode();
    if (m_endOfStory) m_endOfStory->SetActive(isStoryTold);
    if (m_endOfContent) m_endOfContent->SetActive(!isStoryTold);
    // After a start no episode is the current one when all that are released were played.
    const bool isEpisodeOver = m_story->CurrentEpisode().empty() || m_story->IsCurrentEpisodeComplete();
    if (m_endOfContentText) m_endOfContentText->Populate(isEpisodeOver ? m_endOfEpisodeKey : m_endOfChapterKey);
}

void TaskListViewController::ShowChapter() {
    const EpisodeInformation place = m_story->GetCurrentEpisodeInformation();
    if (m_episodeText) m_episodeText->Populate(place.episodeTitleKey);
    if (m_chapterInfo)
        m_chapterInfo->Populate("T[CHAPTER_NUMBER]", {{{"CHAPTER", std::to_string(place.currentChapter)}}});
}

// --- what has changed since the player looked last

engine::Routine TaskListViewController::PlayOpening() {
    // Input stays off until the cards have settled. The ceremony path leaves it off when it hands
    // over.
    SetIsInteractive(false);
    // The value seen last goes up first, so that CountTo has something to count from.
    if (m_progress) m_progress->Show(m_story->ChapterProgressionSeenByUser);
    TaskListViewModel model(*m_taskManager);
    // Copied before the calls below change the model: this is the row as the player left it, from
    // which the completed cards leave and which the added ones join.
    const std::vector<std::string> known = model.CurrentTaskIDViewOrder();
    const std::vector<std::string> completed = model.MarkAllTaskCompleteAndIDGetList();
    const std::vector<std::string> added = model.IntroduceAllPendingNewTasksAndGetIDList();
    model.CopyCurrentViewDataToCache();
    // What was earned is the player's from here on, whatever becomes of the ceremony.
    const bool hasCeremonies = m_ceremonies->CreditRewards();
    m_story->RequestWriteProgressSaveDataToExternal(false);
    if (hasCeremonies) {
        co_await BeginCeremonies(completed);
        co_return;
    }
    // The old row has to stand before cards can leave it, and the gaps are closed before new cards
    // come in.
    co_await IntroduceCards(known);
    if (m_progress)
        co_await engine::AllOf(CompleteCards(completed), m_progress->CountTo(m_story->GetCurrentChapterProgress()));
    co_await ArrangeCards();
    co_await IntroduceCards(added);
    m_eventNotifier->NotifyListeners({"OnTaskMenuSettled", {{"HasCeremony", false}}});
    SetIsInteractive(true);
}

// Only what was done is shown; the next opening has the rest.
engine::Routine TaskListViewController::BeginCeremonies(std::vector<std::string> completed) {
    SetIsDismissable(false);
    if (auto* hub = dynamic_cast<WorldBuilderHubPopup*>(rootPopup.Get())) hub->HideControls();
    // The panel has room for so many at a time; the progress grows with the last of them.
    while (std::ssize(completed) > TaskListViewModel::k_maxTaskToDisplay) {
        const auto first = completed.begin();
        const std::vector<std::string> some(first, first + TaskListViewModel::k_maxTaskToDisplay);
        co_await IntroduceCards(some);
        co_await CompleteCards(some);
        // The iterator is still valid after the waits, because the list is this routine's own copy
        // and nothing else changes it.
        completed.erase(first, first + TaskListViewModel::k_maxTaskToDisplay);
    }
    co_await IntroduceCards(completed);
    const float progress = m_story->GetCurrentChapterProgress();
    if (m_progress) co_await engine::AllOf(CompleteCards(completed), m_progress->CountTo(progress));
    m_eventNotifier->NotifyListeners({"OnTaskMenuSettled", {{"HasCeremony", true}}});
    // Passes on the place of the reward mark that the count consumed last, or nothing if there is
    // no progress view or no such place.
    m_ceremonies->Begin(m_progress ? m_progress->PlaceOfReachedReward() : std::nullopt);
}

// --- the cards

TaskListViewController::Card TaskListViewController::MakeCard(const std::string& taskID) {
    Card card = m_taskEntryTemplate.Instantiate(m_cardsRoot).Get<TaskListEntryViewController>();
    // An empty reference never enters m_cards. PlaceCards and ArrangeCards rely on that, as they
    // use each card untested.
    if (!card) return card;
    card->ShowTask(taskID);
    card->OnActionStarted.Add(this, &TaskListViewController::OnTaskPaid);
    // The ID is captured by value, since the event is raised long after the caller's string may be
    // gone.
    card->OnActionComplete.Add(this, [this, taskID] { OnTaskReady(taskID); });
    m_cards.push_back(card);
    return card;
}

engine::Routine TaskListViewController::IntroduceCards(std::vector<std::string> taskIDs) {
    if (taskIDs.empty()) co_return;
    std::vector<Card> cards;
    for (const std::string& taskID : taskIDs) cards.push_back(MakeCard(taskID));
    // The row is centred, so each added card shifts the others too, and all of them are placed
    // anew.
    PlaceCards();
    std::vector<engine::Routine> entries;
    for (std::size_t i = 0; i < cards.size(); ++i) {
        if (!cards[i]) continue;
        // The cards enter one after another: with a delay of 0.12 the third starts after 0.24
        // seconds.
        const float delay = m_delayBetweenAnimations * static_cast<float>(i);
        const std::function<void()> enter = [card = cards[i]] { card->TriggerAnimation("Enter"); };
        entries.push_back(CoroutineUtils::WaitFor(delay, enter));
    }
    co_await engine::AllOf(std::move(entries));
    // The entrances were only triggered, not awaited, so this pause gives the last of them time to
    // play.
    co_await engine::Seconds(m_moveDuration);
}

engine::Routine TaskListViewController::CompleteCards(std::vector<std::string> taskIDs) {
    std::vector<engine::Routine> endings;
    // Starts the animations of all matching cards together. m_cards must keep its contents during
    // this loop, so removal waits until the endings are through.
    for (const Card& card : m_cards) {
        if (card && std::ranges::find(taskIDs, card->TaskID()) != taskIDs.end())
            endings.push_back(card->PlayCompleteAnimation());
    }
    co_await engine::AllOf(std::move(endings));
    // The remaining cards keep their order, which ArrangeCards needs to close the gaps without
    // cards crossing.
    std::erase_if(m_cards, [&](const Card& card) {
        const bool isDone = card && std::ranges::find(taskIDs, card->TaskID()) != taskIDs.end();
        if (isDone) card->GetObject().Destroy();
        return isDone;
    });
}

// The cards that stay close up, and make room for those that come.
engine::Routine TaskListViewController::ArrangeCards() {
    std::vector<engine::Routine> moves;
    for (std::size_t i = 0; i < m_cards.size(); ++i) {
        engine::Object& card = m_cards[i]->GetObject();
        const engine::Vec2 place = PlaceOf(i, m_cards.size());
        // Comparing x is enough, because PlaceOf gives the same height for every slot. Cards that
        // already stand right get no move.
        if (card.AnchoredPosition().x == place.x) continue;
        moves.push_back(CoroutineUtils::MoveTo(&card, {place.x, place.y, 0}, m_moveDuration));
    }
    if (!moves.empty()) co_await engine::AllOf(std::move(moves));
}

void TaskListViewController::PlaceCards() {
    // Sets the places at once, where ArrangeCards glides to them.
    for (std::size_t i = 0; i < m_cards.size(); ++i)
        m_cards[i]->GetObject().SetAnchoredPosition(PlaceOf(i, m_cards.size()));
}

engine::Vec2 TaskListViewController::PlaceOf(std::size_t slot, std::size_t count) const {
    // Centres the row on 0: at a distance of 420, three cards stand at -420, 0 and 420, and two at
    // -210 and 210. The count becomes a float before 1 is taken off, so 0 can't wrap around as an
    // unsigned number.
    return {m_distanceBetweenCards * (static_cast<float>(slot) - (static_cast<float>(count) - 1) / 2), 0};
}

// --- what the player does

void TaskListViewController::OnTaskPaid() {
    // The price is paid but the task is not launched yet, so the tab must stay open until
    // OnTaskReady. A card started through Play skips this step.
    SetIsDismissable(false);
    SetIsInteractive(false);
}

void TaskListViewController::OnTaskReady(const std::string& taskID) {
    m_eventNotifier->NotifyListeners("OnTaskMenuItemPurchased");
    m_story->TryPrepareRewardAdPlacement();
    // Lifts the lock that OnTaskPaid set, before the launch takes over.
    SetIsDismissable(true);
    m_homeTasks->Launch(taskID);
}

}  // namespace Velmora
