#pragma once

#include "match3/editor/conveyor_editor.h"
#include "match3/editor/covering_blocker_editor.h"

namespace Velmora::LevelEditor {

// Changes things where they stand: their health, colour, group, belt or direction.
class PropertyEditor {
public:
    struct Property {
        Grid::GridEntityPropertyType type;
        const char* name;  // for designers
        std::string value;
    };

    PropertyEditor(GridEditor& grid, ConveyorEditor& conveyors, CoveringBlockerEditor& coveringBlockers)
        : m_grid(grid), m_conveyors(conveyors), m_coveringBlockers(coveringBlockers) {}

    // What can be changed about this thing; nothing when it is gone.
    std::vector<Property> PropertiesOf(NumericID id);
    // By so many steps. Things that don't have the property stay as they are.
    void Change(const std::vector<NumericID>& things, Grid::GridEntityPropertyType type, int steps);

private:
    void Change(const Grid::GridEntity& entity, Grid::GridEntityPropertyType type, int steps);

    GridEditor& m_grid;
    ConveyorEditor& m_conveyors;
    CoveringBlockerEditor& m_coveringBlockers;
};

}  // namespace Velmora::LevelEditor
