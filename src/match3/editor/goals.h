#pragma once

#include <span>

#include "board/creation/raw_grid_data.h"
#include "engine/graphics/sprite.h"
#include "match3/editor/entity_library_data.h"
#include "match3/editor/level_data.h"

// What levels ask for, in the form of their files.
namespace Velmora::LevelEditor::Goals {

// With the mark of the palette's entry, or else its colour; other properties don't matter.
Grid::RawObjective Create(const EntityLibraryData::Entity& entry, int count);
int CountOf(const Grid::RawObjective& goal);
void SetCount(Grid::RawObjective& goal, int count);
// What counts for it; nothing when the file does not say.
std::vector<Pattern> ThingsOf(const Grid::RawObjective& goal);
// Lets one more thing count. False when this goal is about one kind, or the thing is asked for in another way.
bool Include(Grid::RawObjective& goal, const EntityLibraryData::Entity& entry);
// What players see of it; they see no goals without a picture.
engine::SpriteRef PictureOf(const Grid::RawObjective& goal);

// How much of it these boards hold: health, cells or things. None when there is no end to it.
std::optional<int> SupplyOf(const Grid::RawObjective& goal, std::span<const GridData> boards,
                            const Grid::EditorGridRuleContainer& rules);
// Tells of a goal that asks for more than there is; empty when all can be met.
std::string FindGoalOutOfReach(const LevelData& level, const Grid::EditorGridRuleContainer& rules);
// The number of a board that nobody ever leaves, though another one follows: it has no goals of its own, and what the
// level asks for keeps coming in. None when all boards are reached.
std::optional<int> FindBoardWithoutWayOn(const LevelData& level);

}  // namespace Velmora::LevelEditor::Goals
