#include "match3/editor/goals.h"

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

}  // namespace Velmora::LevelEditor::Goals
