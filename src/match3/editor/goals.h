#pragma once

#include "board/creation/raw_grid_data.h"
#include "match3/editor/entity_library_data.h"
#include "match3/editor/level_data.h"

// What levels ask for, in the form of their files.
namespace Velmora::LevelEditor::Goals {

// Of a colour when the palette's entry has one; other properties don't matter.
Grid::RawObjective Create(const EntityLibraryData::Entity& entry, int count);
int CountOf(const Grid::RawObjective& goal);
void SetCount(Grid::RawObjective& goal, int count);
// What it is about; without an id when the file does not say.
Pattern ThingOf(const Grid::RawObjective& goal);
// Players see no other goals.
bool HasPicture(const Grid::RawObjective& goal);
// The number of a board that nobody ever leaves, though another one follows: it has no goals of its own, and what the
// level asks for keeps coming in. None when all boards are reached.
std::optional<int> FindBoardWithoutWayOn(const LevelData& level);

}  // namespace Velmora::LevelEditor::Goals
