#pragma once

#include <memory>
#include <span>
#include <typeinfo>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "board/model/grid_connections.h"
#include "board/objectives/game_objectives.h"
#include "board/view/playback/grid_view_action.h"
#include "engine/base/ordered_map.h"

namespace Velmora::Grid {

// The book of who needs which cell, and when. An action starts no earlier than everything booked before on its cells,
// and so a cascade plays in the right order although no action knows of the others. Times are seconds of the playback.
class MappedTimeModel {
public:
    struct TimeWindow {
        float StartTime;
        float EndTime;
        std::uint32_t Owner;                     // the number of an action, or 0
        const std::type_info* Reason = nullptr;  // the action's class
    };
    // What is booked in one place. MaxTime is where the next one may begin.
    struct TimeTracker {
        float MaxTime = 0;
        std::vector<TimeWindow> TimeWindows;

        void AddTimeWindow(const TimeWindow& window);
        const TimeWindow* LastWindow(std::size_t before = 0) const {
            return TimeWindows.size() > before ? &TimeWindows[TimeWindows.size() - 1 - before] : nullptr;
        }
    };

    MappedTimeModel(const IGridLayout& layout, const GameObjectiveModel& objectives);

    // For those who look for faults: while it is on, the log tells of each booking what it waited for.
    static inline bool s_tellsWhy = false;

    // When all cells will be free. The board never waits for pieces that fly to their counters.
    float MaxTime() const { return m_maxTime; }

    // When the cell, or all of several cells, will be free. 0 for cells off the board.
    float AtGridIndex(GridIndex index) const;
    float GetSynchronizedTime(std::span<const GridIndex> indices) const;
    // When the last thing booked there begins, or the one that was booked so many before it.
    const TimeWindow* LastWindow(GridIndex index, std::size_t before = 0) const;
    float LastStartTime(GridIndex index, std::size_t before = 0) const;
    float GetLastStartTime(std::span<const GridIndex> indices) const;
    // When the next piece may arrive at an objective's counter.
    float AtObjective(NumericID objectiveID) const;
    // The same for the pieces that fly there from one special token.
    float AtObjective(NumericID objectiveID, GridIndex specialIndex) const;
    // Whether anything is going on in the cell, or will be.
    bool HasActionAtTimeAndIndex(float time, GridIndex index) const;

    void SetTimeAtGridIndex(GridIndex index, float startTime, float duration, const IGridViewAction* caller);
    void SetTimeAtGridIndices(std::span<const GridIndex> indices, float startTime, float duration,
                              const IGridViewAction* caller);
    void SetTimeForObjective(NumericID objectiveID, float time, const IGridViewAction* caller);
    void SetTimeForObjective(NumericID objectiveID, GridIndex specialIndex, float time, const IGridViewAction* caller);
    // Everything booked from now on comes after everything booked before.
    void SynchronizeAllGridTimes(const IGridViewAction* caller);

    // Moves the whole book towards the present, and forgets what is over.
    void AdvanceTime(float duration);
    // Lets the last windows of all these actions end together.
    void SynchronizeTimeWindowEndingsForOwners(const std::vector<const IGridViewAction*>& owners);

private:
    struct ObjectiveCollection {
        NumericID objectiveID;
        GridIndex specialIndex;
        TimeTracker tracker;
        bool IsFor(NumericID id, GridIndex index) const { return objectiveID == id && specialIndex == index; }
    };
    const TimeTracker* Find(GridIndex index) const;
    static void TellWhy(GridIndex index, const TimeTracker& tracker, const TimeWindow& window);
    TimeTracker* Find(GridIndex index) { return const_cast<TimeTracker*>(std::as_const(*this).Find(index)); }
    void UpdateMaxTime(float time) { m_maxTime = std::max(m_maxTime, time); }
    void FindMaxTime();
    template <class Visit>
    void ForEachTracker(Visit visit);

    std::int32_t m_width;
    std::int32_t m_height;
    float m_maxTime = 0;
    std::vector<TimeTracker> m_gridTimeData;  // column by column
    engine::OrderedMap<NumericID, TimeTracker> m_objectives;
    std::vector<ObjectiveCollection> m_collections;  // few at a time
};

// Entities that were matched together, so that what shows their end can be made to end together.
class EntitySynchronizationSet {
public:
    // An entity belongs to the first group that it was added to.
    void AddEntityWithoutAction(NumericID entity, NumericID source) { m_sourceByEntity.emplace(entity, source); }
    // Only the first action of an entity that has a group counts.
    void TryAddActionForEntity(NumericID entity, const IGridViewAction& action);
    void SynchronizeGroups(MappedTimeModel& times) const;

private:
    engine::OrderedMap<NumericID, std::vector<const IGridViewAction*>> m_actionsBySource;
    std::unordered_map<NumericID, NumericID> m_sourceByEntity;
    std::unordered_set<NumericID> m_entitiesWithActions;
};

}  // namespace Velmora::Grid
