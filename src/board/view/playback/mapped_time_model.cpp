/*
 * Keeps the time windows booked for the cells of a board and for the counters of its objectives,
 * and works out from them when a place is free. Whoever needs a place asks first and books after,
 * which raises the MaxTime that the next one reads. All trackers count from the same zero, which
 * AdvanceTime moves, while m_maxTime sums up bookings of cells and leaves the counters out.
 * EntitySynchronizationSet collects actions by group and then has the book bring their windows to
 * a common end.
 */
#include "board/view/playback/mapped_time_model.h"

#include <algorithm>

#include <fmt/format.h>

#include "core/utils/log_utils.h"
#include "engine/base/log.h"

namespace Velmora::Grid {

namespace {

// Actions count from 1, so 0 stands for no action and matches none when windows are searched by
// owner.
std::uint32_t NumberOf(const IGridViewAction* action) { return action ? action->Number() : 0; }

}  // namespace

// Windows may come in any order of their ends: one that ends at 0.5 booked after one that ends at
// 0.8 leaves MaxTime at 0.8.
void MappedTimeModel::TimeTracker::AddTimeWindow(const TimeWindow& window) {
    TimeWindows.push_back(window);
    MaxTime = std::max(MaxTime, window.EndTime);
}

MappedTimeModel::MappedTimeModel(const IGridLayout& layout, const GameObjectiveModel& objectives)
    : m_width(layout.Width()),
      m_height(layout.Height()),
      m_gridTimeData(static_cast<std::size_t>(layout.Width()) * static_cast<std::size_t>(layout.Height())) {
    // Each objective has its tracker from the start, so that AtObjective answers 0 before the
    // first arrival and logs an error only for an ID that is not of this level.
    for (const auto& objective : objectives.Objectives()) m_objectives.emplace(objective->ID(), TimeTracker{});
}

const MappedTimeModel::TimeTracker* MappedTimeModel::Find(GridIndex index) const {
    if (index.x < 0 || index.y < 0 || index.x >= m_width || index.y >= m_height) return nullptr;
    // With 9 cells to a column, cell 2,3 is at 2 * 9 + 3 = 21. The check above keeps a cell off
    // the board from landing on another one's tracker.
    return &m_gridTimeData[static_cast<std::size_t>(index.x) * static_cast<std::size_t>(m_height) +
                           static_cast<std::size_t>(index.y)];
}

template <class Visit>
void MappedTimeModel::ForEachTracker(Visit visit) {
    for (TimeTracker& tracker : m_gridTimeData) visit(tracker);
    for (auto& [id, tracker] : m_objectives) visit(tracker);
    for (ObjectiveCollection& collection : m_collections) visit(collection.tracker);
}

// Counts anew from the cells, since UpdateMaxTime can only raise the value and cannot follow when
// times get smaller.
void MappedTimeModel::FindMaxTime() {
    m_maxTime = 0;
    for (const TimeTracker& tracker : m_gridTimeData) UpdateMaxTime(tracker.MaxTime);
}

float MappedTimeModel::AtGridIndex(GridIndex index) const {
    const TimeTracker* tracker = Find(index);
    return tracker ? tracker->MaxTime : 0;
}

// The latest of the cells decides: 0.3, 0.9 and 0.5 give 0.9. No cells at all give 0.
float MappedTimeModel::GetSynchronizedTime(std::span<const GridIndex> indices) const {
    float latest = 0;
    for (const GridIndex index : indices) latest = std::max(latest, AtGridIndex(index));
    return latest;
}

const MappedTimeModel::TimeWindow* MappedTimeModel::LastWindow(GridIndex index, std::size_t before) const {
    const TimeTracker* tracker = Find(index);
    return tracker ? tracker->LastWindow(before) : nullptr;
}

float MappedTimeModel::LastStartTime(GridIndex index, std::size_t before) const {
    const TimeWindow* window = LastWindow(index, before);
    return window ? window->StartTime : 0;
}

float MappedTimeModel::GetLastStartTime(std::span<const GridIndex> indices) const {
    float latest = 0;
    for (const GridIndex index : indices) latest = std::max(latest, LastStartTime(index));
    return latest;
}

float MappedTimeModel::AtObjective(NumericID objectiveID) const {
    if (const TimeTracker* tracker = m_objectives.Find(objectiveID)) return tracker->MaxTime;
    LogUtils::ErrorLog(fmt::format("Failed to retrieve time for objective ID {}", objectiveID.ToString()));
    return 0;
}

// Finding nothing is normal here, unlike above: a collection exists only from its first booking
// until its time has run out, and 0 then means that nothing holds the piece up.
float MappedTimeModel::AtObjective(NumericID objectiveID, GridIndex specialIndex) const {
    for (const ObjectiveCollection& collection : m_collections) {
        if (collection.IsFor(objectiveID, specialIndex)) return collection.tracker.MaxTime;
    }
    return 0;
}

bool MappedTimeModel::HasActionAtTimeAndIndex(float time, GridIndex index) const {
    const TimeTracker* tracker = Find(index);
    // Only the end is compared, so a window that has yet to begin counts too: at 1.0, one from 1.5
    // to 2.0 gives true.
    return tracker && std::any_of(tracker->TimeWindows.begin(), tracker->TimeWindows.end(),
                                  [time](const TimeWindow& window) { return window.EndTime >= time; });
}

void MappedTimeModel::SetTimeAtGridIndex(GridIndex index, float startTime, float duration,
                                         const IGridViewAction* caller) {
    SetTimeAtGridIndices({&index, 1}, startTime, duration, caller);
}

void MappedTimeModel::SetTimeAtGridIndices(std::span<const GridIndex> indices, float startTime, float duration,
                                           const IGridViewAction* caller) {
    // All the cells get the same window. The class is that of the actual action, not of the
    // interface, and is asked for only if there is a caller, because typeid throws on a null
    // pointer that is dereferenced.
    const TimeWindow window{startTime, startTime + duration, NumberOf(caller), caller ? &typeid(*caller) : nullptr};
    for (const GridIndex index : indices) {
        TimeTracker* tracker = Find(index);
        if (!tracker) continue;
        // Has to come before the booking, or the last window in the tracker would be the new one
        // itself.
        if (s_tellsWhy) TellWhy(index, *tracker, window);
        tracker->AddTimeWindow(window);
    }
    UpdateMaxTime(startTime + duration);
}

void MappedTimeModel::TellWhy(GridIndex index, const TimeTracker& tracker, const TimeWindow& window) {
    const auto name = [](const TimeWindow& booked) {
        return booked.Reason ? engine::TypeNameOf(*booked.Reason) : std::string("a pause");
    };
    std::string text = fmt::format("Cell {},{}: {} from {:.2f} to {:.2f} s", index.x, index.y, name(window),
                                   window.StartTime, window.EndTime);
    const TimeWindow* before = tracker.LastWindow();
    // An action that books a cell twice does not wait for itself, so its own earlier window is not
    // named.
    if (before && before->Owner != window.Owner)
        text += fmt::format(", behind {} until {:.2f}", name(*before), before->EndTime);
    engine::Log::Info("{}", text);
}

void MappedTimeModel::SetTimeForObjective(NumericID objectiveID, float time, const IGridViewAction* caller) {
    // An arrival is a moment, so the window has no length. AtObjective then gives the time of the
    // latest arrival itself, and the gap to the next one is up to the caller.
    m_objectives[objectiveID].AddTimeWindow({time, time, NumberOf(caller)});
}

void MappedTimeModel::SetTimeForObjective(NumericID objectiveID, GridIndex specialIndex, float time,
                                          const IGridViewAction* caller) {
    auto collection = std::find_if(m_collections.begin(), m_collections.end(), [&](const ObjectiveCollection& other) {
        return other.IsFor(objectiveID, specialIndex);
    });
    if (collection == m_collections.end())
        collection = m_collections.insert(m_collections.end(), {objectiveID, specialIndex, {}});
    collection->tracker.AddTimeWindow({time, time, NumberOf(caller)});
}

void MappedTimeModel::SynchronizeAllGridTimes(const IGridViewAction* caller) {
    if (m_maxTime <= 0) return;
    // A window without length brings every cell up to the same time: cells free at 0.4 and 1.2 are
    // both free at 1.2 afterwards. It also becomes the last window of each cell, so LastStartTime
    // gives that time as well.
    for (TimeTracker& tracker : m_gridTimeData) tracker.AddTimeWindow({m_maxTime, m_maxTime, NumberOf(caller)});
}

// Makes the given moment the new zero. With 2.0, a window from 1.0 to 1.8 is dropped, and one from
// 1.5 to 3.0 becomes -0.5 to 1.0: what is under way keeps a start below 0.
void MappedTimeModel::AdvanceTime(float duration) {
    ForEachTracker([duration](TimeTracker& tracker) {
        std::erase_if(tracker.TimeWindows, [duration](const TimeWindow& window) { return window.EndTime < duration; });
        for (TimeWindow& window : tracker.TimeWindows) {
            window.StartTime -= duration;
            window.EndTime -= duration;
        }
        tracker.MaxTime = std::max(0.0f, tracker.MaxTime - duration);
    });
    // Only after the shift does MaxTime tell which collections are over. The trackers in
    // m_objectives stay even at 0, as AtObjective expects to find them.
    std::erase_if(m_collections, [](const ObjectiveCollection& collection) { return collection.tracker.MaxTime <= 0; });
    FindMaxTime();
}

// Takes the newest window that one of the owners has in each cell, and needs a second pass because
// the latest end is known only after all cells were seen. Ends at 0.6 and 0.9 both become 0.9,
// while the starts stay. The owners are read here, so they must still exist.
void MappedTimeModel::SynchronizeTimeWindowEndingsForOwners(const std::vector<const IGridViewAction*>& owners) {
    std::vector<std::pair<TimeTracker*, TimeWindow*>> endings;
    float latest = 0;
    for (TimeTracker& tracker : m_gridTimeData) {
        const auto window =
            std::find_if(tracker.TimeWindows.rbegin(), tracker.TimeWindows.rend(), [&owners](const TimeWindow& booked) {
                return std::any_of(owners.begin(), owners.end(),
                                   [&booked](const auto* owner) { return owner->Number() == booked.Owner; });
            });
        if (window == tracker.TimeWindows.rend()) continue;
        endings.emplace_back(&tracker, &*window);
        latest = std::max(latest, window->EndTime);
    }
    // MaxTime is set and not just raised, so this belongs before others book later windows on the
    // same cells.
    for (const auto& [tracker, window] : endings) window->EndTime = tracker->MaxTime = latest;
    FindMaxTime();
}

void EntitySynchronizationSet::TryAddActionForEntity(NumericID entity, const IGridViewAction& action) {
    const auto source = m_sourceByEntity.find(entity);
    // The group is checked first, so an entity without one is not marked as served and can still
    // count once it has been added to a group.
    if (source == m_sourceByEntity.end() || !m_entitiesWithActions.insert(entity).second) return;
    // Keeps a bare pointer: the action has to live until SynchronizeGroups is through.
    m_actionsBySource[source->second].push_back(&action);
}

void EntitySynchronizationSet::SynchronizeGroups(MappedTimeModel& times) const {
    // Each group finds its own latest end, so different groups may still end at different times.
    for (const auto& [source, actions] : m_actionsBySource) times.SynchronizeTimeWindowEndingsForOwners(actions);
}

}  // namespace Velmora::Grid
