#pragma once

#include <functional>
#include <string>

#include "engine/base/storage/player_files.h"
#include "engine/base/task.h"

namespace Velmora {

// Speaks with the player at the start, when one of their files can't be used or lacks something.
class IStorageMessages {
public:
    enum class Answer { TryAgain, BeginAnew };
    enum class File { Progress, Goods };

    virtual ~IStorageMessages() = default;
    // What is to be done?
    virtual engine::Task<Answer> Ask(File file, engine::FileState state) = 0;
    // Done when he has read it.
    virtual engine::Task<> Tell(std::string title, std::string text) = 0;
};

// Loads one of the player's files until it works, or until the player would rather begin anew. Without anybody to ask
// it leaves the file as it is.
engine::Task<> LoadOrAsk(IStorageMessages* messages, IStorageMessages::File file,
                         std::function<engine::Task<engine::FileState>()> load, std::function<void()> giveUp);

}  // namespace Velmora
