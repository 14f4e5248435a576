#pragma once

#include <string>
#include <vector>

#include "core/input/input_service.h"
#include "core/popups/popup_manager.h"
#include "economy/inventory/item_information.h"
#include "world/camera/camera_position.h"

namespace Velmora {

class WorldBuilderController;
class WorldBuilderLibraryProvider;
class WorldChanges;

// Puts up what the player was given for the world: the camera flies to its place, and there it lands. For the time
// behind the gift in which he got it; he owns it already.
class WorldObjectRewardCeremony {
public:
    WorldObjectRewardCeremony(WorldBuilderController& controller, WorldChanges& changes,
                              const WorldBuilderLibraryProvider& libraries)
        : m_worldBuilderController(controller), m_changes(changes), m_worldBuilderLibraryProvider(libraries) {}

    // Whatever ends the game before the ceremonies: all things for the world stand in their places afterwards.
    void Save(const std::vector<ItemInformation>& rewards);
    // Ends at once for a look that no place of the world has, and soon for who taps.
    engine::Routine PerformCeremony(std::string choiceID);
    // One after another, for all things for the world among the rewards.
    engine::Routine PerformCeremonies(std::vector<ItemInformation> rewards);

    // The first group of places that offers the look; empty when there is none.
    std::string TryGetWorldObjectIdentifiers(const std::string& choiceID) const;

private:
    CameraPosition ViewOf(const std::string& nodeGroupID) const;

    WorldBuilderController& m_worldBuilderController;
    WorldChanges& m_changes;
    const WorldBuilderLibraryProvider& m_worldBuilderLibraryProvider;
    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<InputService> m_inputService;
};

}  // namespace Velmora
