#pragma once

#include <vector>

#include "economy/inventory/item_information.h"

namespace Velmora {

class GameDataModelProvider;
class KZRPrerequisitesService;
class PlayerProvider;
class StoryProgressionManager;

// What the player gets on the way through a chapter. It is his before it is shown.
class ProgressRewards {
public:
    ProgressRewards(StoryProgressionManager& story, PlayerProvider& playerProvider, GameDataModelProvider& gameData,
                    const KZRPrerequisitesService& prerequisites)
        : m_story(story), m_playerProvider(playerProvider), m_gameData(gameData), m_prerequisites(prerequisites) {}

    // Gives everything that was earned since the player looked last, and says what that was. No counter moves yet.
    std::vector<ItemInformation> Credit();
    // What the last of the pending gifts holds for who watches an advert. Credit forgets it.
    std::vector<ItemInformation> FindAdLockedRewards() const;

private:
    StoryProgressionManager& m_story;
    PlayerProvider& m_playerProvider;
    GameDataModelProvider& m_gameData;
    const KZRPrerequisitesService& m_prerequisites;
};

}  // namespace Velmora
