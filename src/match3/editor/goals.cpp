#include "match3/editor/goals.h"

#include <algorithm>

#include "engine/base/resources.h"
#include "match3/view/objectives_display.h"

namespace Velmora::LevelEditor::Goals {

using GameObjectiveDefs::ObjectiveType;

Grid::RawObjective Create(const EntityLibraryData::Entity& entry, int count) {
    Pattern thing{{}, entry.id, {}};
    for (const auto& property : entry.properties) {
        const bool isColour = property.name == Grid::PropertyName(Grid::GridEntityPropertyType::MatchCategory);
        if (isColour && property.value.ToString() != "Random") thing.properties.push_back(property);
    }
    engine::JsonValue description = engine::ToJson(thing);
    description.erase("gridIndices");
    if (thing.properties.empty()) description.erase("properties");

    Grid::RawObjective goal;
    goal.type = entry.goal;
    goal.data["goal"] = count;
    const bool isAboutOneKind =
        goal.type == ObjectiveType::SpreadEntity || goal.type == ObjectiveType::UncoverObjectives;
    if (isAboutOneKind) goal.data["entity"] = std::move(description);
    else goal.data["entries"] = engine::JsonValue::array({std::move(description)});
    return goal;
}

int CountOf(const Grid::RawObjective& goal) { return goal.data.is_object() ? goal.data.value("goal", 0) : 0; }

void SetCount(Grid::RawObjective& goal, int count) { goal.data["goal"] = count; }

Pattern ThingOf(const Grid::RawObjective& goal) {
    if (!goal.data.is_object()) return {};
    const auto entries = goal.data.find("entries");
    if (entries != goal.data.end() && entries->is_array() && !entries->empty())
        return engine::FromJson<Pattern>(entries->front());
    const auto entity = goal.data.find("entity");
    return entity == goal.data.end() ? Pattern{} : engine::FromJson<Pattern>(*entity);
}

bool HasPicture(const Grid::RawObjective& goal) {
    const auto settings = engine::Resources::Record<ObjectiveViewSettings>(ObjectiveViewSettings::k_path);
    const auto thing = Grid::GridLoader::CreateEntityDataFromRawData(ThingOf(goal));
    return settings->objectiveViews.contains(ObjectiveViewSettings::NameOf(thing));
}

namespace {

bool KeepsComingIn(const Grid::GridLoader::RawGridData& board, SharedText templateID) {
    return std::ranges::any_of(board.distributionSets, [templateID](const auto& set) {
        return std::ranges::any_of(set.items, [templateID](const auto& item) {
            return std::ranges::any_of(item.entities,
                                       [templateID](const Pattern& thing) { return thing.id == templateID; });
        });
    });
}

}  // namespace

std::optional<int> FindBoardWithoutWayOn(const LevelData& level) {
    for (int i = 0; i + 1 < level.GridCount(); ++i) {
        const Grid::GridLoader::RawGridData& board = level.Grids()[static_cast<std::size_t>(i)].Settings;
        if (!board.transitionObjectives.empty()) continue;
        if (std::ranges::any_of(level.Objectives,
                                [&board](const auto& goal) { return KeepsComingIn(board, ThingOf(goal).id); }))
            return i + 1;
    }
    return std::nullopt;
}

}  // namespace Velmora::LevelEditor::Goals
