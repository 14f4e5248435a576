#pragma once

#include <string>
#include <vector>

#include "board/creation/raw_grid_data.h"

namespace Velmora::LevelEditor {

using Grid::SharedText;
// A thing as level files describe it. The palette's patterns have their cells counted from the first one.
using Pattern = Grid::GridLoader::RawGridEntityData;

// The things that can be painted, in the folders of the palette.
struct EntityLibraryData {
    static constexpr const char* k_entityLibraryFilePath = "LevelEditorEntityLibrary";

    struct Entity {
        SharedText id;
        std::string name;
        std::vector<SharedText> mustPlaceWith;  // placed and removed along with it
        std::vector<Grid::GridLoader::RawEntityPropertyData> properties;
        std::string picture;  // for things that have no picture of their own
        std::string badge;    // a small one in the corner, for things that look like others
        GameObjectiveDefs::ObjectiveType goal = GameObjectiveDefs::ObjectiveType::RemoveEntities;

        // It covers as many cells as its properties Width and Height say.
        Pattern ToPattern() const;
        DESCRIBE(Entity, (), id, name, mustPlaceWith, properties, picture, badge, goal)
    };
    struct Folder {
        std::string name;
        std::vector<Entity> entries;

        DESCRIBE(Folder, (), name, entries)
    };
    std::vector<Folder> children;

    // The first entry of this template, or none.
    const Entity* Find(SharedText templateID) const;
    // The entry whose properties fit best to the thing's, or none.
    const Entity* FindLike(const Pattern& thing) const;
    // Everything that entries of this template want beside them.
    std::vector<SharedText> CompanionsOf(SharedText templateID) const;

    DESCRIBE(EntityLibraryData, (), children)
};

// What painting and erasing apply.
struct PaletteSelectionModel {
    const EntityLibraryData::Entity* Entry = nullptr;
    // The chosen one and what must be placed with it; empty when nothing is chosen.
    std::vector<Pattern> Patterns;

    void UpdateSelection(const EntityLibraryData::Entity& entry, const EntityLibraryData& library);
};

}  // namespace Velmora::LevelEditor
