/*
 * Turns the raw JSON of a level into the data for one play. LoadGameplayData reads the kind of
 * play from the scene parameters and hands over to LoadTask or LoadMastery, which pick a variant
 * path and build item groups through CreateItemGroups. The groups stay unresolved until
 * GetIDsFromItemCollection flattens them into item ids, and shuffling happens only there. Missing
 * levels and unknown group types are reported by exceptions, an unknown kind of play by a null
 * result.
 */
#include "hidden_object/levels/hidden_object_gameplay_data.h"

#include "core/utils/list_utils.h"
#include "core/utils/log_utils.h"

namespace Velmora::HiddenObject {

namespace {

const char* const k_source = "a hidden-object level";

struct RawItemPlacementFixed {
    std::vector<std::string> items;
    DESCRIBE(RawItemPlacementFixed, (), items)
};

}  // namespace

std::string RawHiddenObjectGameplayData::FindVariantPath(const std::string& variant) const {
    if (const std::string* path = variant.empty() ? nullptr : variantPaths.Find(variant)) return *path;
    if (const std::string* path = variantPaths.Find("Default")) return *path;
    // With no variants at all the path is empty, which keeps begin() from being read on an empty
    // map.
    return variantPaths.empty() ? std::string() : variantPaths.begin()->second;
}

std::unique_ptr<HiddenObjectGameplayData> HiddenObjectGameplayDataLoader::LoadGameplayData(
    LevelDataDefs::GameplayType type, const engine::JsonValue& data) const {
    const auto raw = engine::FromJson<RawHiddenObjectGameplayData>(data, k_source);
    const auto& parameters = m_transitions.SceneParameters;
    const auto play = parameters ? parameters->GetParameterOfType<std::string>(k_gameplayType) : std::string();
    if (play == k_task) return LoadTask(raw);
    if (play == k_mastery) return LoadMastery(raw);
    // The type serves only for this message; the scene parameter alone decides the kind of play.
    // Absent parameters end up here as well.
    LogUtils::ErrorLog(fmt::format("Unrecognised Gameplay Type {}", engine::EnumName(type)));
    return nullptr;
}

std::vector<std::string> HiddenObjectGameplayDataLoader::GetDifficultiesForLevel(const std::string& levelJson) {
    const auto level = LevelDataDefs::ParseLevelData(levelJson, k_source);
    std::vector<std::string> difficulties;
    for (const auto& [key, task] :
         engine::FromJson<RawHiddenObjectGameplayData>(level.gameplay.data, k_source).taskLevels)
        difficulties.push_back(key);
    return difficulties;
}

std::unique_ptr<ILoadoutCriteria> HiddenObjectGameplayDataLoader::CreateLoadoutCriteriaFromData(
    LoadoutCriteriaType, const engine::JsonValue& data) const {
    const auto raw = engine::FromJson<RawCompareValueLoadoutCriteria>(data, k_source);
    return std::make_unique<CompareValueLoadoutCriteria>(raw.comparisonType, raw.value,
                                                         m_dataRetrieval.GetDataRetrievalDelegate(raw));
}

// The first selection whose criteria are all met wins, so the order in the file counts. An empty
// list of criteria is always met: such an entry works as a fallback and hides those after it. If
// none fits, LoadTask looks up an empty key.
std::string HiddenObjectGameplayDataLoader::SelectTaskLevel(const RawHiddenObjectGameplayData& raw) const {
    for (const auto& selection : raw.taskSelection) {
        const auto isMet = [this](const auto& criterion) {
            return CreateLoadoutCriteriaFromData(criterion.type, criterion.data)->IsMet();
        };
        if (std::all_of(selection.criteria.begin(), selection.criteria.end(), isMet)) return selection.taskID;
    }
    return {};
}

std::unique_ptr<HiddenObjectGameplayData> HiddenObjectGameplayDataLoader::LoadTask(
    const RawHiddenObjectGameplayData& raw) const {
    const std::string key = SelectTaskLevel(raw);
    const RawHiddenObjectTaskLevel* level = raw.taskLevels.Find(key);
    if (!level) throw engine::DataError(fmt::format("{}: taskLevels has no \"{}\"", k_source, key));
    auto data = std::make_unique<HiddenObjectTaskGameplayData>();
    data->LevelDataPath = raw.FindVariantPath(level->variant);
    data->ItemPlacement = CreateItemGroups(level->backgroundItems);
    data->ItemSelection = CreateItemGroups(level->findItems);
    // The clue is optional; without one the list stays empty instead of holding an empty id.
    if (!level->clueItem.empty()) data->ClueItemIDs = {level->clueItem};
    return data;
}

std::unique_ptr<HiddenObjectGameplayData> HiddenObjectGameplayDataLoader::LoadMastery(
    const RawHiddenObjectGameplayData& raw) const {
    // SceneParameters can't be null here, since LoadGameplayData has already read the kind of play
    // from it.
    const int masteryLevel = m_transitions.SceneParameters->GetParameterOfType<int>(k_masteryLevel);
    // Levels count from 0: with three entries, 0 to 2 are accepted and 3 throws.
    if (masteryLevel < 0 || masteryLevel >= static_cast<int>(raw.masteryLevels.size()))
        throw engine::DataError(fmt::format("{}: masteryLevels has no entry {}", k_source, masteryLevel));
    auto data = std::make_unique<HiddenObjectMasteryGameplayData>();
    // Items pile up over the levels while the path is overwritten on each pass. For mastery level
    // 2 both lists get three entries, and the picture is that of entry 2.
    for (int i = 0; i <= masteryLevel; ++i) {
        const auto& level = raw.masteryLevels[static_cast<std::size_t>(i)];
        data->BackgroundItems.push_back(CreateItemGroups(level.backgroundItems));
        data->MasteryItems.push_back(CreateItemGroups(level.newItems));
        data->LevelDataPath = raw.FindVariantPath(level.variant);
    }
    data->MasteryLevel = masteryLevel;
    return data;
}

// The fixedItems come first, then the groups in file order. A ShuffledGroups entry holds a whole
// collection of its own, so the function calls itself for it.
ItemGroups HiddenObjectGameplayDataLoader::CreateItemGroups(const RawHiddenObjectItemCollectionData& collection) {
    ItemGroups groups;
    if (!collection.fixedItems.empty()) groups.push_back(std::make_shared<ItemGroupFixed>(collection.fixedItems));
    for (const auto& group : collection.groups) {
        switch (group.type) {
            case ItemGroupType::Distribution: {
                auto distribution = std::make_shared<ItemGroupDistribution>();
                // Read into an existing object, so problems have to be thrown explicitly.
                engine::JsonReader(k_source).Read(*distribution, group.data).ThrowProblems();
                groups.push_back(std::move(distribution));
                break;
            }
            case ItemGroupType::Fixed:
                groups.push_back(std::make_shared<ItemGroupFixed>(
                    engine::FromJson<RawItemPlacementFixed>(group.data, k_source).items));
                break;
            case ItemGroupType::ShuffledGroups:
                groups.push_back(std::make_shared<ItemGroupShuffledGroups>(
                    CreateItemGroups(engine::FromJson<RawHiddenObjectItemCollectionData>(group.data, k_source))));
                break;
            default:
                throw std::out_of_range(fmt::format("there is no item group type {}", static_cast<int>(group.type)));
        }
    }
    return groups;
}

// Fixed items keep their order. A shuffled group is first flattened and then shuffled as one list,
// so its inner groups mix: fixed a, b followed by a shuffled group of (c) and (d, e) may give a,
// b, d, c, e. Ids that occur twice are kept twice.
std::vector<std::string> HiddenObjectGameplayDataLoader::GetIDsFromItemCollection(const ItemGroups& groups,
                                                                                  RandomNumberProvider& random) {
    std::vector<std::string> ids;
    const auto append = [&ids](const std::vector<std::string>& more) {
        ids.insert(ids.end(), more.begin(), more.end());
    };
    for (const auto& group : groups) {
        if (const auto* fixed = dynamic_cast<const ItemGroupFixed*>(group.get())) {
            append(fixed->Items);
        } else if (const auto* shuffled = dynamic_cast<const ItemGroupShuffledGroups*>(group.get())) {
            auto inner = GetIDsFromItemCollection(shuffled->Entries, random);
            ListUtils::Shuffle(inner, random);
            append(inner);
        } else {
            // A Distribution group loads without complaint and is refused only here, when ids are
            // needed.
            throw std::out_of_range(fmt::format("things can't be chosen by {}", engine::EnumName(group->Type())));
        }
    }
    return ids;
}

}  // namespace Velmora::HiddenObject
