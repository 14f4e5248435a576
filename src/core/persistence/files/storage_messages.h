#pragma once

#include <functional>

#include "engine/base/storage/player_files.h"
#include "engine/base/task.h"

namespace Velmora {

// Asks the player what is to be done when one of their files can't be used.
class IStorageMessages {
public:
    enum class Answer { TryAgain, BeginAnew };

    virtual ~IStorageMessages() = default;
    virtual engine::Task<Answer> Ask(engine::FileState state) = 0;
};

// Loads one of the player's files until it works, or until the player would rather begin anew. Without anybody to ask
// it leaves the file as it is.
engine::Task<> LoadOrAsk(IStorageMessages* messages, std::function<engine::Task<engine::FileState>()> load,
                         std::function<void()> giveUp);

}  // namespace Velmora
