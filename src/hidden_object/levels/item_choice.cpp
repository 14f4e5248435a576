/*
 * Turns the item groups of a level into two lists of ids: what lies in the background and what the
 * player is asked to find. For a story task the selection comes straight from the data, with the
 * clues behind it. For mastery, the items of earlier levels and of the present one are split by
 * whether they were used before, shuffled, and picked by the numbers in the settings.
 * ItemsToDisplay joins both lists afterwards, so what is asked for is also shown.
 */
#include "hidden_object/levels/item_choice.h"

#include "core/utils/list_utils.h"
#include "core/utils/log_utils.h"

namespace Velmora::HiddenObject {

namespace {

using Items = std::vector<std::string>;

bool Contains(const Items& items, const std::string& item) {
    return std::find(items.begin(), items.end(), item) != items.end();
}

// The first of each counts.
Items Distinct(const Items& items) {
    return ListUtils::DistinctBy(items, [](const std::string& item) { return item; });
}

struct Split {
    Items used, unused;
};
// Without an isUsed function everything counts as unused. Only the unused list is freed of repeats
// here; PickMasteryObjects deals with those in the used list.
Split SplitByUse(const Items& items, const ItemChoice::IsItemUsed& isUsed) {
    Split split;
    for (const std::string& item : items) (isUsed && isUsed(item) ? split.used : split.unused).push_back(item);
    split.unused = Distinct(split.unused);
    return split;
}

// Takes from the front, leaving the rest; returns how many are missing.
int Take(int count, Items& from, Items& picked) {
    // A negative count takes nothing, and a count beyond the list's size takes all of it.
    const int taken = std::clamp(count, 0, static_cast<int>(from.size()));
    picked.insert(picked.end(), from.begin(), from.begin() + taken);
    from.erase(from.begin(), from.begin() + taken);
    return std::max(count, 0) - taken;
}

// The inner call returns what the unused items could not cover, and the outer one asks the used
// items for just that. For 5 items with 3 unused and 1 used, the inner call leaves 2 missing and
// the result is 1.
int TakeUnusedFirst(int count, Split& from, Items& picked) {
    return Take(Take(count, from.unused, picked), from.used, picked);
}

}  // namespace

ItemChoice ItemChoice::ForTask(const HiddenObjectTaskGameplayData& data, RandomNumberProvider& random) {
    ItemChoice choice;
    choice.Background = HiddenObjectGameplayDataLoader::GetIDsFromItemCollection(data.ItemPlacement, random);
    choice.Selection = HiddenObjectGameplayDataLoader::GetIDsFromItemCollection(data.ItemSelection, random);
    // A clue that was already selected keeps its earlier place, as Distinct lets the first one
    // stand.
    choice.Selection = Distinct(ListUtils::AddRange(choice.Selection, data.ClueItemIDs));
    return choice;
}

ItemChoice ItemChoice::ForMastery(const HiddenObjectMasteryGameplayData& data, const HOGSettingsModel& settings,
                                  const IsItemUsed& isUsed, RandomNumberProvider& random) {
    const auto idsOf = [&random](const ItemGroups& groups) {
        return HiddenObjectGameplayDataLoader::GetIDsFromItemCollection(groups, random);
    };
    // Groups below the mastery level are the previous ones, and the group at that index is the new
    // one. With 4 groups and level 2, groups 0 and 1 are previous and group 2 is added. From level
    // 4 on all four are previous and nothing is added.
    const auto level = static_cast<std::size_t>(data.MasteryLevel);
    ItemGroups previous;
    for (std::size_t i = 0; i < std::min(level, data.MasteryItems.size()); ++i)
        previous = ListUtils::AddRange(previous, data.MasteryItems[i]);
    const ItemGroups added = level < data.MasteryItems.size() ? data.MasteryItems[level] : ItemGroups{};
    const ItemGroups background = level < data.BackgroundItems.size() ? data.BackgroundItems[level] : ItemGroups{};

    ItemChoice choice;
    choice.Background = idsOf(ListUtils::AddRange(ListUtils::AddRange(previous, added), background));
    const Items previousItems = idsOf(previous);
    const Items newItems = idsOf(added);
    choice.Selection =
        PickMasteryObjects(previousItems, newItems, settings.PickingFor(data.MasteryLevel), isUsed, random);
    // The picked list begins with the new items, so without this shuffle they would be asked for
    // first.
    ListUtils::Shuffle(choice.Selection, random);
    return choice;
}

Items ItemChoice::ItemsToDisplay() const { return Distinct(ListUtils::AddRange(Background, Selection)); }

Items ItemChoice::PickMasteryObjects(Items previousItems, const Items& newItems, const ItemsPickingConfig& config,
                                     const IsItemUsed& isUsed, RandomNumberProvider& random) {
    Split previous = SplitByUse(previousItems, isUsed);
    Split added = SplitByUse(newItems, isUsed);
    ListUtils::Shuffle(previousItems, random);
    for (Items* items : {&previous.used, &previous.unused, &added.used, &added.unused})
        ListUtils::Shuffle(*items, random);

    Items picked;
    if (const int missing = TakeUnusedFirst(config.NumPickNewUnused, added, picked))
        LogUtils::WarningLog(fmt::format("{} items were not picked from new unused or new used", missing));
    if (const int missing = TakeUnusedFirst(config.NumPickUnused, previous, picked))
        LogUtils::WarningLog(fmt::format("{} items were not picked from previous unused or previous used", missing));
    // An item can be both new and previous, or repeated among the used ones. Repeats go before the
    // filling below, so that the total counts different items.
    picked = Distinct(picked);

    // Fills up to NumPickTotal, used items before unused ones. The total is no upper limit: if the
    // two picks above already brought more, nothing is cut.
    for (const Items* fillers : {&previous.used, &added.used, &previous.unused, &added.unused}) {
        for (const std::string& item : *fillers) {
            if (static_cast<int>(picked.size()) >= config.NumPickTotal) break;
            if (!Contains(picked, item)) picked.push_back(item);
        }
    }
    const int count = static_cast<int>(picked.size());
    if (count < config.NumPickTotal) {
        LogUtils::ErrorLog(fmt::format("Requested {} items, but found only {} items, with {} missing",
                                       config.NumPickTotal, count, config.NumPickTotal - count));
    }
    return picked;
}

}  // namespace Velmora::HiddenObject
