#pragma once

#include <memory>
#include <string>
#include <vector>

#include "board/creation/level_data.h"
#include "core/scenes/loadout_criteria.h"
#include "core/utils/random_number_provider.h"
#include "core/utils/raw_data_with_type.h"

// What a hidden-object level's file says, and what becomes of it for one play.
namespace Velmora::HiddenObject {

enum class ItemGroupType { Distribution, Fixed, ShuffledGroups };
DESCRIBE_ENUM(ItemGroupType, Distribution, Fixed, ShuffledGroups)

struct RawHiddenObjectItemCollectionData {
    std::vector<std::string> fixedItems;
    std::vector<RawDataWithType<ItemGroupType>> groups;
    DESCRIBE(RawHiddenObjectItemCollectionData, (), fixedItems, groups)
};

// The first play, as a task of the story.
struct RawHiddenObjectTaskLevel {
    std::string variant;
    RawHiddenObjectItemCollectionData backgroundItems;  // are only seen
    RawHiddenObjectItemCollectionData findItems;
    std::string clueItem;
    DESCRIBE(RawHiddenObjectTaskLevel, (), variant, backgroundItems, findItems, clueItem)
};

struct RawHiddenObjectTaskSelection {
    std::vector<RawDataWithType<LoadoutCriteriaType>> criteria;
    std::string taskID;
    DESCRIBE(RawHiddenObjectTaskSelection, (), criteria, taskID)
};

struct RawHiddenObjectMasteryLevel {
    std::string variant;
    RawHiddenObjectItemCollectionData backgroundItems;
    RawHiddenObjectItemCollectionData newItems;  // that join those of the levels before
    // Older files say these; the counts stand in the settings now, and the scores in the level library.
    int findItemCount = 0, findItemCountRandom = 0;
    int newItemCount = 0, newItemCountRandom = 0;
    int unusedItemCount = 0, unusedItemCountRandom = 0;
    int pointsToMastery = 0;
    DESCRIBE(RawHiddenObjectMasteryLevel, (), variant, backgroundItems, newItems, findItemCount, findItemCountRandom,
             newItemCount, newItemCountRandom, unusedItemCount, unusedItemCountRandom, pointsToMastery)
};

struct RawHiddenObjectGameplayData {
    bool hiddenInBrowser = false;
    engine::OrderedMap<std::string, std::string> variantPaths;
    engine::OrderedMap<std::string, RawHiddenObjectTaskLevel> taskLevels;
    std::vector<RawHiddenObjectMasteryLevel> masteryLevels;
    std::vector<RawHiddenObjectTaskSelection> taskSelection;
    DESCRIBE(RawHiddenObjectGameplayData, (), hiddenInBrowser, variantPaths, taskLevels, masteryLevels, taskSelection)

    // The variant of that name, else the one named "Default", else the first.
    std::string FindVariantPath(const std::string& variant) const;
};

// Some of a level's things, chosen by one rule.
class IHiddenObjectItemGroup {
public:
    virtual ~IHiddenObjectItemGroup() = default;
    virtual ItemGroupType Type() const = 0;
};
using ItemGroups = std::vector<std::shared_ptr<const IHiddenObjectItemGroup>>;

struct ItemGroupFixed final : IHiddenObjectItemGroup {
    explicit ItemGroupFixed(std::vector<std::string> items) : Items(std::move(items)) {}
    ItemGroupType Type() const override { return ItemGroupType::Fixed; }
    std::vector<std::string> Items;
};
// So many of a category. Files may say it, but no level can be played with it.
struct ItemGroupDistribution final : IHiddenObjectItemGroup {
    ItemGroupType Type() const override { return ItemGroupType::Distribution; }
    std::string Category;
    int Quantity = 0;
    DESCRIBE(ItemGroupDistribution, (), Category, Quantity)
};
struct ItemGroupShuffledGroups final : IHiddenObjectItemGroup {
    explicit ItemGroupShuffledGroups(ItemGroups entries) : Entries(std::move(entries)) {}
    ItemGroupType Type() const override { return ItemGroupType::ShuffledGroups; }
    ItemGroups Entries;
};

// One play of a level: its picture, and what may be asked for.
struct HiddenObjectGameplayData {
    virtual ~HiddenObjectGameplayData() = default;
    virtual bool IsMasteryLevel() const = 0;
    std::string LevelDataPath;
};
struct HiddenObjectTaskGameplayData final : HiddenObjectGameplayData {
    bool IsMasteryLevel() const override { return false; }
    ItemGroups ItemPlacement;  // only seen
    ItemGroups ItemSelection;
    std::vector<std::string> ClueItemIDs;
};
struct HiddenObjectMasteryGameplayData final : HiddenObjectGameplayData {
    bool IsMasteryLevel() const override { return true; }
    // For each mastery level up to this one.
    std::vector<ItemGroups> BackgroundItems;
    std::vector<ItemGroups> MasteryItems;
    int MasteryLevel = 0;
};

// Reads a level's file for the kind of play that the scene was entered for.
class HiddenObjectGameplayDataLoader {
public:
    // The names of the scene's parameters.
    static constexpr const char* k_sceneID = "hiddenObjectSceneID";
    static constexpr const char* k_gameplayType = "hiddenObjectGameplayType";
    static constexpr const char* k_masteryLevel = "hiddenObjectMasteryLevel";
    static constexpr const char* k_task = "Task";
    static constexpr const char* k_mastery = "Mastery";

    HiddenObjectGameplayDataLoader(LevelLoadingDataRetrievalService& dataRetrieval, TransitionService& transitions)
        : m_dataRetrieval(dataRetrieval), m_transitions(transitions) {}

    // None, with an error in the log, for a kind of play that nobody knows. Throws when the file lacks what it needs.
    std::unique_ptr<HiddenObjectGameplayData> LoadGameplayData(LevelDataDefs::GameplayType type,
                                                               const engine::JsonValue& data) const;
    static std::vector<std::string> GetDifficultiesForLevel(const std::string& levelJson);
    std::unique_ptr<ILoadoutCriteria> CreateLoadoutCriteriaFromData(LoadoutCriteriaType type,
                                                                    const engine::JsonValue& data) const;

    static ItemGroups CreateItemGroups(const RawHiddenObjectItemCollectionData& collection);
    static std::vector<std::string> GetIDsFromItemCollection(const ItemGroups& groups, RandomNumberProvider& random);

private:
    std::unique_ptr<HiddenObjectGameplayData> LoadTask(const RawHiddenObjectGameplayData& raw) const;
    std::unique_ptr<HiddenObjectGameplayData> LoadMastery(const RawHiddenObjectGameplayData& raw) const;
    std::string SelectTaskLevel(const RawHiddenObjectGameplayData& raw) const;

    LevelLoadingDataRetrievalService& m_dataRetrieval;
    TransitionService& m_transitions;
};

}  // namespace Velmora::HiddenObject
