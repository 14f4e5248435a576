#pragma once

#include <vector>

#include "economy/inventory/item_information.h"

namespace Velmora {

class GameDataModelProvider;
class PlayerProvider;
class StoryProgressionManager;

// What the player gets on the way through a chapter. It is his before it is shown.
class ProgressRewards {
public:
    ProgressRewards(StoryProgressionManager& story, PlayerProvider& playerProvider, GameDataModelProvider& gameData)
        : m_story(story), m_playerProvider(playerProvider), m_gameData(gameData) {}

    // Gives everything that was earned since the player looked last, and says what that was. No counter moves yet.
    std::vector<ItemInformation> Credit();

private:
    StoryProgressionManager& m_story;
    PlayerProvider& m_playerProvider;
    GameDataModelProvider& m_gameData;
};

}  // namespace Velmora
