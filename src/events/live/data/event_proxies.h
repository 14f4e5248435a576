#pragma once

#include <array>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "events/live/data/event_components.h"

namespace Velmora {

class KZREvent;

// Questions that an event's data answers. Each of these classes reads one kind of data, its Component; a type of event
// adds classes of its own, and events make them when they are asked:
//
//     if (const auto* criteria = event.GetComponentProxyByType<ComponentProxyCriteria>()) ...

// Whom the event is for, and how long.
class ComponentProxyCriteria {
public:
    using Component = ComponentCriterionModel;
    enum class CriterionType { VisibilityLevel, RequiredLevel, RandomSeed, EventDuration };

    explicit ComponentProxyCriteria(const KZREvent& event);
    // None when the event doesn't say.
    std::optional<int> TryGetIntegerValue(CriterionType type) const {
        return m_criteria[static_cast<std::size_t>(type)];
    }
    std::optional<int> TryGetVisibilityLevel() const { return TryGetIntegerValue(CriterionType::VisibilityLevel); }
    std::optional<int> TryGetRequiredLevel() const { return TryGetIntegerValue(CriterionType::RequiredLevel); }
    std::optional<int> TryGetRandomSeed() const { return TryGetIntegerValue(CriterionType::RandomSeed); }
    // In seconds.
    std::optional<int> TryGetEventDuration() const { return TryGetIntegerValue(CriterionType::EventDuration); }

private:
    std::array<std::optional<int>, 4> m_criteria;
};

// What can be collected in the event, and how much of it the player has. Items of other events are refused.
class ComponentProxyCollectableItems {
public:
    using Component = ComponentCollectableItemsModel;

    explicit ComponentProxyCollectableItems(KZREvent& event);
    const std::set<std::string>& CollectableItemsIds() const { return m_collectableItemsIds; }
    // None for an item that isn't collected here.
    std::optional<int> TryGetCollectedItemValue(const std::string& itemId) const;
    bool HasCollectedSomething() const;
    bool CollectItemById(const std::string& itemId, unsigned amount) const;
    // Never below 0. False when there never was any.
    bool ConsumeItemById(const std::string& itemId, unsigned amount) const;

private:
    KZREvent& m_event;
    std::set<std::string> m_collectableItemsIds;
};

// Lists of levels that the event speaks of.
class ComponentProxyLevelGroups {
public:
    using Component = ComponentLevelGroupsModel;

    explicit ComponentProxyLevelGroups(const KZREvent& event);
    std::vector<std::string> LevelGroupIds() const;
    // None when there is no such group.
    const std::vector<int>* TryGetLevelGroupById(const std::string& id) const { return m_levelGroups.Find(id); }
    const std::vector<int>* GetFirstLevelGroup() const {
        return m_levelGroups.empty() ? nullptr : &m_levelGroups.begin()->second;
    }

private:
    engine::OrderedMap<std::string, std::vector<int>> m_levelGroups;
};

}  // namespace Velmora
