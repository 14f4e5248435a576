#pragma once

#include "board/creation/raw_grid_data.h"
#include "match3/editor/entity_library_data.h"

// What levels ask for, in the form of their files.
namespace Velmora::LevelEditor::Goals {

// Of a colour when the palette's entry has one; other properties don't matter.
Grid::RawObjective Create(const EntityLibraryData::Entity& entry, int count);
int CountOf(const Grid::RawObjective& goal);
void SetCount(Grid::RawObjective& goal, int count);
// What it is about; without an id when the file does not say.
Pattern ThingOf(const Grid::RawObjective& goal);

}  // namespace Velmora::LevelEditor::Goals
