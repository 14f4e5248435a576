#pragma once

#include <functional>

namespace engine {

// Stores everything that this thread saves during its life as one: after a kill all of it is on the disk, or nothing.
// For changes that stand in several of the player's files, such as a task and the stars that it cost:
//
//     const engine::JointWrite together;
//     if (!inventory.TryExchange({{ItemBankTypes::k_star, 2}}, {})) return false;
//     progress.Complete(task);
//     models.RequestWriteProgressSaveDataToExternal("World Builder");
class JointWrite {
public:
    JointWrite();
    ~JointWrite();
    JointWrite(const JointWrite&) = delete;
    JointWrite& operator=(const JointWrite&) = delete;

    // For those who gather changes before they save: whether this thread is within a joint write, and what is to be
    // saved when it ends. Of one owner the last counts.
    static bool IsOpen();
    static void SaveAtEnd(const void* owner, std::function<void()> save);
};

}  // namespace engine
