/*
 * Turns palette entries into patterns for the board and finds entries again from a template or a
 * described thing. The searches walk folders and entries in their order and hand out pointers into
 * the library itself. A selection joins both: it keeps the chosen entry and builds patterns for it
 * and its companions.
 */
#include "match3/editor/entity_library_data.h"

#include <algorithm>

namespace Velmora::LevelEditor {

using Grid::GridEntityPropertyType;

namespace {

// A size that is missing or not stored as an integer counts as 1.
int SizeIn(const EntityLibraryData::Entity& entity, GridEntityPropertyType dimension) {
    for (const auto& property : entity.properties) {
        if (property.name != Grid::PropertyName(dimension)) continue;
        if (const auto* size = std::get_if<std::int64_t>(&property.value)) return static_cast<int>(*size);
    }
    return 1;
}

}  // namespace

Pattern EntityLibraryData::Entity::ToPattern() const {
    Pattern pattern{{}, id, properties};
    // Width 2 and Height 2 give (0,0), (0,1), (1,0), (1,1): column by column, starting at the
    // origin.
    for (int x = 0; x < SizeIn(*this, GridEntityPropertyType::Width); ++x) {
        for (int y = 0; y < SizeIn(*this, GridEntityPropertyType::Height); ++y) pattern.gridIndices.push_back({x, y});
    }
    return pattern;
}

const EntityLibraryData::Entity* EntityLibraryData::Find(SharedText templateID) const {
    for (const Folder& folder : children) {
        for (const Entity& entity : folder.entries) {
            if (entity.id == templateID) return &entity;
        }
    }
    return nullptr;
}

const EntityLibraryData::Entity* EntityLibraryData::FindLike(const Pattern& thing) const {
    const Entity* best = nullptr;
    // Starting below zero lets an entry win on its template alone, when none of its properties
    // match.
    std::ptrdiff_t bestCount = -1;
    for (const Folder& folder : children) {
        for (const Entity& entity : folder.entries) {
            if (entity.id != thing.id) continue;
            const auto count = std::count_if(entity.properties.begin(), entity.properties.end(), [&](const auto& own) {
                return std::any_of(thing.properties.begin(), thing.properties.end(), [&](const auto& other) {
                    return own.name == other.name && own.value.ToString() == other.value.ToString();
                });
            });
            // On a tie the earlier entry stays. Properties that only one side has neither add nor
            // cost anything.
            if (count <= bestCount) continue;
            best = &entity;
            bestCount = count;
        }
    }
    return best;
}

std::vector<SharedText> EntityLibraryData::CompanionsOf(SharedText templateID) const {
    std::vector<SharedText> companions;
    for (const Folder& folder : children) {
        for (const Entity& entity : folder.entries) {
            // Several entries may share a template, so the search goes on after a hit, and a
            // companion can be listed twice.
            if (entity.id == templateID)
                companions.insert(companions.end(), entity.mustPlaceWith.begin(), entity.mustPlaceWith.end());
        }
    }
    return companions;
}

void PaletteSelectionModel::UpdateSelection(const EntityLibraryData::Entity& entry, const EntityLibraryData& library) {
    // Only the address is kept, so the entry must outlive the selection; the patterns are built
    // anew.
    Entry = &entry;
    Patterns = {entry.ToPattern()};
    for (const SharedText companion : entry.mustPlaceWith) {
        // Companions that the library doesn't know are skipped, and companions of companions
        // aren't followed.
        if (const auto* other = library.Find(companion)) Patterns.push_back(other->ToPattern());
    }
}

}  // namespace Velmora::LevelEditor
