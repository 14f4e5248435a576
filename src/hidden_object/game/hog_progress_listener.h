#pragma once

#include "core/scenes/transition_service.h"
#include "hidden_object/game/hidden_object_game_controller.h"

namespace Velmora::HiddenObject {

// Writes into the player's progress what happens in the scene: a level of the story that was won can be played again,
// and its task goes on behind it; a replay remembers what it has asked for.
class HOGProgressListener : public engine::Tracked {
public:
    HOGProgressListener(HiddenObjectGameController& game, HOGManager& replays, GameDataModelProvider& dataModels,
                        const TransitionService& transitions);
    ~HOGProgressListener() override;

private:
    void OnWon();
    void OnItemsPicked(const std::vector<std::string>& itemIds);
    bool OnItemUsedCheck(const std::string& itemId);
    // None, with a warning, for levels of the story.
    HiddenObjectLevelProgressModel* MasteryProgress();

    HiddenObjectGameController& m_game;
    HOGManager& m_replays;
    GameDataModelProvider& m_dataModels;
    const TransitionService& m_transitions;
};

}  // namespace Velmora::HiddenObject
