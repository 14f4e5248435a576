#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

#include "core/persistence/serialization/data_model.h"
#include "engine/base/event.h"
#include "engine/base/ordered_map.h"
#include "engine/base/routine.h"

namespace Velmora {

// What may want the player's attention when he comes home.
enum class SequenceTaskType {
    TaskNotifications,
    OpenHOGReplay,
    OpenTaskList,
    SpecialOfferPopups,
    RateUs,
    SignInRewards,
    MatchThreeRewardPopup,
    OpenCrossPromo,
    VaultPopups,
    DailyReward,
    LeagueOfMasteryPopup,
    RestoreDefaultUIMode,
    VaultTransientIconCeremony,
    SeasonPassTransientIconCeremony,
    PendingChoiceToApply,
    TokenAndShopEventPopup,
    SeasonPass,
    LatePurchases,
    Lesson
};
DESCRIBE_ENUM(SequenceTaskType, TaskNotifications, OpenHOGReplay, OpenTaskList, SpecialOfferPopups, RateUs,
              SignInRewards, MatchThreeRewardPopup, OpenCrossPromo, VaultPopups, DailyReward, LeagueOfMasteryPopup,
              RestoreDefaultUIMode, VaultTransientIconCeremony, SeasonPassTransientIconCeremony, PendingChoiceToApply,
              TokenAndShopEventPopup, SeasonPass, LatePurchases, Lesson)

// One step of the sequence. Whoever runs its flow completes it, and only then does the next one begin.
class SceneEntryTask {
public:
    using Pointer = std::shared_ptr<SceneEntryTask>;
    // The step's own work; it may keep the task and complete it later.
    using Body = std::function<void(const Pointer&)>;
    // What the steps of one sequence know of each other.
    struct Shared {
        bool PopupWasActive = false;
        bool ShouldRestoreDefaultMode = false;
    };

    bool IsComplete() const { return m_isComplete; }
    void Complete() { m_isComplete = true; }
    // The player has been shown something; later steps open more quietly.
    void MarkPopupShown() { m_shared->PopupWasActive = true; }
    bool HasAnyPopupBeenActive() const { return m_shared->PopupWasActive; }
    Shared& SharedTaskData() { return *m_shared; }

private:
    friend class SceneEntrySequencer;

    Body m_body;
    bool m_waitsForEndOfFrame = false;
    bool m_isComplete = false;
    std::shared_ptr<Shared> m_shared;
};

// What the player hasn't been shown yet, because something else came first. He may come home only once a day.
struct HomecomingModel : DataModel<HomecomingModel> {
    std::vector<SequenceTaskType> Waiting;  // the longest waiting first
    int InVain = 0;                         // homecomings in a row that had no room for any of them

    DESCRIBE(HomecomingModel, (), Waiting, InVain)
};

// The steps that one visit needs, gathered before the first is shown. Each service that has something to show adds its
// steps to the plan (SceneEntrySequencer::PlanningEvent); their order doesn't matter.
class SceneEntryPlan {
public:
    struct Step {
        SequenceTaskType type;
        SceneEntryTask::Body body;
        bool waitsForTransition = false;  // not behind closing curtains
        bool isPopup = false;
        bool waitsForEndOfFrame = false;
        // Another homecoming will do, if something else is to be seen at this one. Not for what was won or bought, what
        // the player has asked for, or what would be over by then.
        bool canWait = false;
    };

    void Add(Step step) { m_steps.push_back(std::move(step)); }
    bool Has(SequenceTaskType type) const;
    // One thing is enough for a homecoming, besides a gift. Of those that can wait the one comes that has waited
    // longest, and none while there is something that can't, unless that has happened several times in a row: who plays
    // each level from the season's popup finds it open whenever he comes home.
    void DropWhatGivesWay(HomecomingModel& model);
    // Whether the screen must be free of curtains before the first step.
    bool WaitsForTransition() const;
    const std::vector<Step>& Steps() const { return m_steps; }

private:
    void Drop(std::initializer_list<SequenceTaskType> types);
    void KeepOneThing(HomecomingModel& model);

    std::vector<Step> m_steps;
};

// Shows the player what is new at home, strictly one thing after another and always in the same order.
class SceneEntrySequencer : public engine::Tracked {
public:
    // Raised once for each visit, when it is decided what will be shown.
    engine::Event<SceneEntryPlan&> PlanningEvent;

    // Clears everything and says in which order steps will come.
    void SetTaskOrder(const std::vector<SequenceTaskType>& order);
    // Replaces a step of the same type.
    SceneEntryTask::Pointer SequenceTask(SequenceTaskType type, SceneEntryTask::Body body,
                                         bool waitsForEndOfFrame = false);
    bool IsTaskSequenced(SequenceTaskType type) const;
    // There is still something to show.
    bool IsBusy() const {
        return std::ranges::any_of(m_orderedSequencedTasks, [](const auto& slot) { return slot.second != nullptr; });
    }
    void ResetSequencedTasks() { m_orderedSequencedTasks.clear(); }

    void RunSequencedTasks() { StartChildRoutine(Run()); }
    // For the steps' own routines, so that they end with the sequence.
    void StartChildRoutine(engine::Routine routine) { engine::RoutineRunner::Start(std::move(routine), this); }
    // Stops the sequence where it is.
    void Reset() { engine::RoutineRunner::StopAll(this); }

private:
    engine::Routine Run();

    engine::OrderedMap<SequenceTaskType, SceneEntryTask::Pointer> m_orderedSequencedTasks;
    std::shared_ptr<SceneEntryTask::Shared> m_sharedTaskData = std::make_shared<SceneEntryTask::Shared>();
};

}  // namespace Velmora
