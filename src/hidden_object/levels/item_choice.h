#pragma once

#include <functional>
#include <string>
#include <vector>

#include "hidden_object/levels/hidden_object_gameplay_data.h"
#include "hidden_object/settings/hog_settings_model.h"

namespace Velmora::HiddenObject {

// Decides what the picture shows and what the player has to find in it, and in which order.
class ItemChoice {
public:
    using IsItemUsed = std::function<bool(const std::string& itemId)>;

    std::vector<std::string> Background;  // shown
    std::vector<std::string> Selection;   // asked for, in this order; shown too

    static ItemChoice ForTask(const HiddenObjectTaskGameplayData& data, RandomNumberProvider& random);
    // Things that were asked for before count as used.
    static ItemChoice ForMastery(const HiddenObjectMasteryGameplayData& data, const HOGSettingsModel& settings,
                                 const IsItemUsed& isUsed, RandomNumberProvider& random);

    // Everything that the picture shows, each thing once.
    std::vector<std::string> ItemsToDisplay() const;

    // First things that are new to the player, then others, until there are enough.
    static std::vector<std::string> PickMasteryObjects(std::vector<std::string> previousItems,
                                                       const std::vector<std::string>& newItems,
                                                       const ItemsPickingConfig& config, const IsItemUsed& isUsed,
                                                       RandomNumberProvider& random);
};

}  // namespace Velmora::HiddenObject
