/*
 * Reads an event's components into small lookup tables and answers questions from them. The
 * constructors do the reading once, so a proxy doesn't notice components that change afterwards.
 * Amounts of collected items aren't kept here: they sit in the event's saved data, which is
 * fetched anew when needed, and a successful change to them ends with NoteProgress.
 */
#include "events/live/data/event_proxies.h"

#include <algorithm>
#include <limits>

#include "content/packs/content_utils.h"
#include "events/live/kzr_event.h"

namespace Velmora {

namespace {

// In the order of CriterionType: a name's position here is the slot in m_criteria that
// TryGetIntegerValue reads by the enum's number. "seed-id" is at 2, and so is RandomSeed.
constexpr std::array<std::string_view, 4> k_criterionNames{"visibility-level", "required-level", "seed-id",
                                                           "event-duration"};

}  // namespace

ComponentProxyCriteria::ComponentProxyCriteria(const KZREvent& event) {
    for (const auto* criterion : event.GetComponentsByType<ComponentCriterionModel>()) {
        const auto name = std::ranges::find(k_criterionNames, criterion->data.type);
        const auto value = Content::ContentUtils::ParseInt(criterion->data.value);
        // Unknown types and values that don't parse are skipped; of two criteria of one type the
        // later wins.
        if (name != k_criterionNames.end() && value) m_criteria[name - k_criterionNames.begin()] = value;
    }
}

ComponentProxyCollectableItems::ComponentProxyCollectableItems(KZREvent& event) : m_event(event) {
    for (const auto* item : event.GetComponentsByType<ComponentCollectableItemsModel>())
        m_collectableItemsIds.insert(item->data.type);
}

std::optional<int> ComponentProxyCollectableItems::TryGetCollectedItemValue(const std::string& itemId) const {
    if (!m_collectableItemsIds.contains(itemId)) return {};
    // Find rather than [], so that asking adds no entry to the saved data.
    const int* collected = m_event.GetSavedDataOfType<SavedDataCollectedItems>().CollectedItems.Find(itemId);
    return collected ? *collected : 0;
}

bool ComponentProxyCollectableItems::HasCollectedSomething() const {
    return std::ranges::any_of(m_collectableItemsIds,
                               [this](const std::string& id) { return TryGetCollectedItemValue(id) > 0; });
}

bool ComponentProxyCollectableItems::CollectItemById(const std::string& itemId, unsigned amount) const {
    if (itemId.empty() || !m_collectableItemsIds.contains(itemId)) return false;
    int& collected = m_event.GetSavedDataOfType<SavedDataCollectedItems>().CollectedItems[itemId];
    // Added in 64 bits and then capped, as an int could overflow: 2147483647 + 5 stays 2147483647.
    collected =
        static_cast<int>(std::min<std::int64_t>(std::int64_t{collected} + amount, std::numeric_limits<int>::max()));
    m_event.NoteProgress();
    return true;
}

bool ComponentProxyCollectableItems::ConsumeItemById(const std::string& itemId, unsigned amount) const {
    if (!m_collectableItemsIds.contains(itemId)) return false;
    int* collected = m_event.GetSavedDataOfType<SavedDataCollectedItems>().CollectedItems.Find(itemId);
    // With an entry the answer is true even if too little is left: 3 - 5 stores 0.
    if (!collected) return false;
    *collected = static_cast<int>(std::max<std::int64_t>(std::int64_t{*collected} - amount, 0));
    m_event.NoteProgress();
    return true;
}

ComponentProxyLevelGroups::ComponentProxyLevelGroups(const KZREvent& event) {
    for (const auto* group : event.GetComponentsByType<ComponentLevelGroupsModel>())
        m_levelGroups.emplace(group->rel, group->data.levels);
}

std::vector<std::string> ComponentProxyLevelGroups::LevelGroupIds() const {
    std::vector<std::string> ids;
    for (const auto& [id, levels] : m_levelGroups) ids.push_back(id);
    return ids;
}

}  // namespace Velmora
