#pragma once

#include "engine/base/task.h"

namespace Velmora {

class GameManagerService;
class PlayerStateController;

// Sends what the backend lacks when the player turns away from the game or closes it. He may go on with another of his
// devices, which should find everything and have nothing to ask.
class PartingUploads : public engine::Tracked {
public:
    PartingUploads(PlayerStateController& saves, GameManagerService& gameManagerService);

private:
    bool IsUploading() const;
    // Lets the save follow in the next frames.
    engine::Task<> SendSave();
    // Both are over when the backend has everything, or can't be told now.
    engine::Task<> FinishSave();
    engine::Task<> FinishGoods();

    PlayerStateController& m_saves;
    GameManagerService& m_gameManagerService;
};

}  // namespace Velmora
