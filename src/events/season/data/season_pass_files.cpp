#include "events/season/data/season_pass_files.h"

#include <algorithm>

namespace Velmora {

namespace {

void AddMissing(std::vector<std::string>& list, const std::vector<std::string>& more) {
    for (const std::string& entry : more) {
        if (std::ranges::find(list, entry) == list.end()) list.push_back(entry);
    }
}

}  // namespace

void SeasonPassDependencyData::Merge(const SeasonPassDependencyData& other) {
    for (const auto& [collection, plots] : other.WorldBuilderCollections)
        AddMissing(WorldBuilderCollections[collection], plots);
    AddMissing(HOGLevels, other.HOGLevels);
    AddMissing(Cinematics, other.Cinematics);
    AddMissing(DialogueAssets.Characters, other.DialogueAssets.Characters);
    AddMissing(DialogueAssets.Props, other.DialogueAssets.Props);
    AddMissing(DialogueAssets.Backgrounds, other.DialogueAssets.Backgrounds);
}

}  // namespace Velmora
