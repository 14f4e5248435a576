/*
 * Builds and reads level goals as the JSON that level files hold, and judges whether the boards
 * can meet them. A palette entry is reduced to a short description, its id and at most one kind of
 * property; Create and Include store it, and ThingsOf turns it back into patterns. By these
 * patterns the picture is looked up and the supply is counted on the boards. FindGoalOutOfReach
 * compares that supply with the count, while FindBoardWithoutWayOn looks only at what keeps coming
 * in.
 */
#include "match3/editor/goals.h"

#include <algorithm>

#include "board/rules/grid_utils.h"
#include "engine/base/resources.h"
#include "match3/editor/grid_editor.h"
#include "match3/view/objectives_display.h"

namespace Velmora::LevelEditor::Goals {

using GameObjectiveDefs::ObjectiveType;
using Grid::GridEntityPropertyType;

namespace {

// The mark is looked for first and ends the search, so a marked thing is asked for without its
// colour. The value "Random" is passed over: an entry whose only colour is "Random" is described
// by its id alone, and then things of that id count whatever their colour.
engine::JsonValue Describe(const EntityLibraryData::Entity& entry) {
    Pattern thing{{}, entry.id, {}};
    for (const auto type : {GridEntityPropertyType::Marked, GridEntityPropertyType::MatchCategory}) {
        for (const auto& property : entry.properties) {
            if (property.name == Grid::PropertyName(type) && property.value.ToString() != "Random")
                thing.properties.push_back(property);
        }
        if (!thing.properties.empty()) break;
    }
    // A goal names a kind and no place, hence no cells. The exact form matters, as Include and
    // GoalsPanel::AddGoal recognise duplicates by comparing this JSON.
    engine::JsonValue description = engine::ToJson(thing);
    description.erase("gridIndices");
    if (thing.properties.empty()) description.erase("properties");
    return description;
}

// These types hold one thing under "entity" instead of a list under "entries", so Include has
// nothing to add to and turns them down.
bool IsAboutOneKind(ObjectiveType type) {
    return type == ObjectiveType::SpreadEntity || type == ObjectiveType::UncoverObjectives;
}

}  // namespace

Grid::RawObjective Create(const EntityLibraryData::Entity& entry, int count) {
    Grid::RawObjective goal;
    goal.type = entry.goal;
    goal.data["goal"] = count;
    if (IsAboutOneKind(goal.type)) goal.data["entity"] = Describe(entry);
    else goal.data["entries"] = engine::JsonValue::array({Describe(entry)});
    return goal;
}

// Data that is no object, or has no "goal", counts as 0, for which even an empty board is enough.
int CountOf(const Grid::RawObjective& goal) { return goal.data.is_object() ? goal.data.value("goal", 0) : 0; }

void SetCount(Grid::RawObjective& goal, int count) { goal.data["goal"] = count; }

std::vector<Pattern> ThingsOf(const Grid::RawObjective& goal) {
    if (!goal.data.is_object()) return {};
    // When a file has both keys, "entries" wins and "entity" is not read.
    if (const auto entries = goal.data.find("entries"); entries != goal.data.end())
        return engine::FromJson<std::vector<Pattern>>(*entries);
    if (const auto entity = goal.data.find("entity"); entity != goal.data.end())
        return {engine::FromJson<Pattern>(*entity)};
    return {};
}

// True as well when the thing is in the list already, which then stays as it is. False leaves the
// goal untouched.
bool Include(Grid::RawObjective& goal, const EntityLibraryData::Entity& entry) {
    if (goal.type != entry.goal || IsAboutOneKind(goal.type) || goal.type == ObjectiveType::CollectProgressionObjective)
        return false;
    engine::JsonValue& entries = goal.data["entries"];
    engine::JsonValue thing = Describe(entry);
    if (std::ranges::find(entries, thing) == entries.end()) entries.push_back(std::move(thing));
    return true;
}

engine::SpriteRef PictureOf(const Grid::RawObjective& goal) {
    std::vector<Grid::GridEntityData> things;
    for (const Pattern& thing : ThingsOf(goal)) things.push_back(Grid::GridLoader::CreateEntityDataFromRawData(thing));
    const auto settings = engine::Resources::Record<ObjectiveViewSettings>(ObjectiveViewSettings::k_path);
    const engine::SpriteRef* picture = settings->PictureOf(things);
    // The settings may know no picture for these things. GoalsPanel::AddGoal takes the empty
    // reference as the sign that levels can't ask for them.
    return picture ? *picture : nullptr;
}

namespace {

// Whether the thing has all that is asked for.
bool IsLike(const Pattern& thing, const Pattern& wanted) {
    // Properties that the thing has beyond the wanted ones don't matter, and a wanted pattern
    // without properties fits each thing of its id. Values are compared as text.
    return thing.id == wanted.id && std::ranges::all_of(wanted.properties, [&thing](const auto& property) {
               return std::ranges::any_of(thing.properties, [&property](const auto& own) {
                   return own.name == property.name && own.value.ToString() == property.value.ToString();
               });
           });
}

bool KeepsComingIn(const Grid::GridLoader::RawGridData& board, const Pattern& wanted) {
    return std::ranges::any_of(board.distributionSets, [&wanted](const auto& set) {
        return std::ranges::any_of(set.items, [&wanted](const auto& item) {
            return std::ranges::any_of(item.entities,
                                       [&wanted](const Pattern& thing) { return IsLike(thing, wanted); });
        });
    });
}

// Lanterns turn pieces into their own colour again and again.
bool IsMadeOn(const GridData& board, const Pattern& wanted) {
    const Grid::GridEntityModel& model = board.EntityModel();
    return std::ranges::any_of(model.GridEntities(), [&](const Grid::GridEntity* entity) {
        const auto made =
            model.TryGetProperty<SharedText>(GridEntityPropertyType::CreatedEntityTemplateID, entity->ID());
        const auto colour = model.TryGetProperty<SharedText>(GridEntityPropertyType::MatchCategory, entity->ID());
        // The made thing is described by its template and colour only, so a pattern that asks for
        // a mark is not met by it.
        return made && colour &&
               IsLike({{}, *made, {{Grid::PropertyName(GridEntityPropertyType::MatchCategory), *colour}}}, wanted);
    });
}

// What grows onto other cells as new things, such as barnacles.
bool Multiplies(const Pattern& thing, const Grid::EditorGridRuleContainer& rules) {
    // Spreadable things are left out even if they have the rule: they gain cells, not new
    // entities, so their number does not grow.
    return rules.DoesGridEntityTemplateHaveRule(thing.id, Grid::GridEntityRuleID::AutoSpread) &&
           !GridEditor::IsSpreadable(thing.id);
}

int CountOn(const GridData& board, ObjectiveType type, const Pattern& wanted) {
    const Grid::GridEntityModel& model = board.EntityModel();
    const Grid::GridEntityData description = Grid::GridLoader::CreateEntityDataFromRawData(wanted);
    int count = 0;
    for (const Grid::GridEntity* entity : model.GridEntities()) {
        if (!description.MatchesEntity(*entity, model)) continue;
        switch (type) {
            case ObjectiveType::CollectableObjective:
                // Two things with health 3 and one without that property make 3 + 3 + 1 = 7.
                count += model.TryGetProperty<std::int32_t>(GridEntityPropertyType::Health, entity->ID()).value_or(1);
                break;
            case ObjectiveType::CollectProgressionObjective:
                // One thing that covers four cells counts 4.
                count += static_cast<int>(entity->GridIndices().size());
                break;
            // It can grow over the whole floor.
            case ObjectiveType::SpreadEntity:
                // Leaves at the first thing that fits, so that several of them don't count the
                // floor more than once. A board without one gives 0, as nothing is there to grow.
                return static_cast<int>(Grid::GridUtils::FindAllEntitiesWithTemplateID("BoardTile", model).size());
            default: ++count;
        }
    }
    return count;
}

}  // namespace

std::optional<int> SupplyOf(const Grid::RawObjective& goal, std::span<const GridData> boards,
                            const Grid::EditorGridRuleContainer& rules) {
    int supply = 0;
    for (const GridData& board : boards) {
        for (const Pattern& wanted : ThingsOf(goal)) {
            const int count = CountOn(board, goal.type, wanted);
            const bool givesForEver = goal.type == ObjectiveType::PermanentCollectable || Multiplies(wanted, rules);
            // One endless source on one board settles it for the whole goal, since its things
            // count together. What gives for ever or multiplies must lie on the board at least
            // once to begin with; what comes in or is made need not lie there yet.
            if (KeepsComingIn(board.Settings, wanted) || IsMadeOn(board, wanted) || (count > 0 && givesForEver))
                return std::nullopt;
            supply += count;
        }
    }
    return supply;
}

std::string FindGoalOutOfReach(const LevelData& level, const Grid::EditorGridRuleContainer& rules) {
    // The level's goals are held against the sum of all boards, a board's own goals against that
    // board alone. The first problem found is the one that is told.
    const auto find = [&rules](const std::vector<Grid::RawObjective>& goals, std::span<const GridData> boards) {
        for (const Grid::RawObjective& goal : goals) {
            const auto supply = SupplyOf(goal, boards, rules);
            // No supply means no end to it, so such a goal can't be out of reach. Asking for 9 of
            // 9 passes, asking for 10 of 9 is told.
            if (!supply || *supply >= CountOf(goal)) continue;
            std::vector<std::string> names;
            for (const Pattern& thing : ThingsOf(goal)) {
                names.push_back(thing.id);
                // The values follow the id, so a thing reads as its id and then, say, its colour;
                // several things are joined with "or".
                for (const auto& property : thing.properties) names.back() += ' ' + property.value.ToString();
            }
            return fmt::format("a goal asks for {} of {}, and there are {}", CountOf(goal), fmt::join(names, " or "),
                               *supply);
        }
        return std::string();
    };
    std::string problem = find(level.Objectives, level.Grids());
    for (const GridData& board : level.Grids()) {
        if (problem.empty()) problem = find(board.Settings.transitionObjectives, {&board, 1});
    }
    return problem;
}

std::optional<int> FindBoardWithoutWayOn(const LevelData& level) {
    // The last board has none to lead to, so of three boards only the indices 0 and 1 are looked
    // at. The result counts from 1: index 1 is given as 2.
    for (int i = 0; i + 1 < level.GridCount(); ++i) {
        const Grid::GridLoader::RawGridData& board = level.Grids()[static_cast<std::size_t>(i)].Settings;
        // A board with goals of its own is passed over here; whether these can be met is for
        // FindGoalOutOfReach to tell.
        if (!board.transitionObjectives.empty()) continue;
        const auto keepsComingIn = [&board](const Pattern& thing) { return KeepsComingIn(board, thing); };
        if (std::ranges::any_of(level.Objectives,
                                [&](const auto& goal) { return std::ranges::any_of(ThingsOf(goal), keepsComingIn); }))
            return i + 1;
    }
    return std::nullopt;
}

}  // namespace Velmora::LevelEditor::Goals
