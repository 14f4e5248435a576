/*
 * Reads the operators' terms from JSON text, and merges lists of needed content so that the needs
 * of several tiers become one set.
 */
#include "events/season/data/season_pass_files.h"

#include <algorithm>

#include "core/utils/log_utils.h"

namespace Velmora {

namespace {

void AddMissing(std::vector<std::string>& list, const std::vector<std::string>& more) {
    for (const std::string& entry : more) {
        // Entries just added are searched too, so repeats within the new list are dropped as well:
        // a, b with b, c, c gives a, b, c.
        if (std::ranges::find(list, entry) == list.end()) list.push_back(entry);
    }
}

}  // namespace

std::optional<SeasonPassRawGMCData> SeasonPassRawGMCData::FromText(const std::string& text, const std::string& source) {
    try {
        SeasonPassRawGMCData data;
        engine::JsonReader(source).Read(data, engine::ParseJson(text, source)).LogProblems();
        return data;
    } catch (const engine::DataError& error) {
        LogUtils::ErrorLog(error.what());
        return {};
    }
}

void SeasonPassDependencyData::Merge(const SeasonPassDependencyData& other) {
    // The index makes an empty list for a collection not yet known, so one without plots is
    // carried over too.
    for (const auto& [collection, plots] : other.WorldBuilderCollections)
        AddMissing(WorldBuilderCollections[collection], plots);
    AddMissing(HOGLevels, other.HOGLevels);
    AddMissing(Cinematics, other.Cinematics);
    AddMissing(DialogueAssets.Characters, other.DialogueAssets.Characters);
    AddMissing(DialogueAssets.Props, other.DialogueAssets.Props);
    AddMissing(DialogueAssets.Backgrounds, other.DialogueAssets.Backgrounds);
}

}  // namespace Velmora
