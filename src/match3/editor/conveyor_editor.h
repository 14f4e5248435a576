#pragma once

#include "match3/editor/grid_editor.h"

namespace Velmora::LevelEditor {

// Keeps belts whole while they are painted and erased cell by cell. A belt is one or more sections with the same
// ConveyorID. Each of its cells has a blocker or an opening, whose ConveyorOrder counts the cells along the belt.
// Entrances and exits turn the ends of sections, or split them.
class ConveyorEditor {
public:
    explicit ConveyorEditor(GridEditor& grid);
    ConveyorEditor(const ConveyorEditor&) = delete;
    ConveyorEditor& operator=(const ConveyorEditor&) = delete;

    // The belt that a section with these properties belongs to, or none.
    static std::optional<int> BeltOf(const Pattern& pattern);
    // The belt that lies here, or none.
    std::optional<int> BeltAt(Grid::GridIndex cell);

    // Goes on from the belt's latest cell when that lies beside this one; otherwise a new section begins here.
    void AddTile(const Pattern& pattern, Grid::GridIndex cell, int belt);
    // Both only where a belt lies.
    void AddOpening(const Pattern& pattern, Grid::GridIndex cell);
    void AddMark(const Pattern& pattern, Grid::GridIndex cell);

    // Gives the belt another number: the next one that no other belt has.
    void Renumber(int belt, int steps);
    // After a mark was turned.
    void RefreshAt(Grid::GridIndex cell);

private:
    using Sections = std::vector<const Grid::GridEntity*>;

    bool Cut(const Grid::GridEntity& entity, Grid::GridIndex cell);
    void RemoveTile(Grid::GridIndex cell);
    // Turns back into a blocker.
    void RemoveOpening(Grid::GridIndex cell);
    void RemoveMark(Grid::GridIndex cell);

    const Grid::GridEntity* SectionAt(Grid::GridIndex cell);
    Sections SectionsOf(int belt);
    const Grid::GridEntity* OrderEntityAt(Grid::GridIndex cell);
    const Grid::GridEntity* MarkAt(Grid::GridIndex cell);
    int OrderAt(Grid::GridIndex cell);
    int NextOrder(int belt);
    const Grid::GridEntity* FindSectionToExtend(Grid::GridIndex cell, int belt, int order);
    void PutOrderEntity(const Pattern& pattern, Grid::GridIndex cell, int belt, int order);
    void Split(const Grid::GridEntity& section, std::size_t position);
    void Refresh(int belt);
    void RefreshDirections(const Grid::GridEntity& section);

    GridEditor& m_grid;
};

}  // namespace Velmora::LevelEditor
