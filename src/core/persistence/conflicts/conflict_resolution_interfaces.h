#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "core/persistence/serialization/save_document.h"
#include "core/utils/version.h"
#include "engine/base/task.h"

namespace Velmora {

// What the backend found when the device's save and its own differ, and what is to be done about it.
struct MergeOperation {
    bool localOutdated = false;
    bool remoteOutdated = false;
    bool askPlayer = false;
    std::uint64_t localTime = 0;
    std::uint64_t remoteTime = 0;
    std::shared_ptr<PlayerDataObj> local;
    std::shared_ptr<PlayerDataObj> remote;
    bool localChanged = true;  // since the backend knew this device's save
    bool isOneSided = false;   // the player has got on with one of them only: what the flags say costs him nothing
};

// What the player has in his purse.
struct Purse {
    int stars = 0, coins = 0;
};
struct Purses {
    Purse mine, theirs;
};

// What the resolution needs of the backend.
class IConflictBackend {
public:
    // Takes a difference that the player must decide.
    using OnConflict = std::function<void(MergeOperation)>;

    virtual ~IConflictBackend() = default;
    virtual bool IsAuthenticatedAndOnline() const = 0;
    // No complete login is stored on this device.
    virtual bool IsFirstTimePlayer() const = 0;

    virtual engine::Task<> InitialisePlayerState(bool manualMerge, OnConflict onConflict) = 0;
    // Initialises the player state first when that has not happened.
    virtual engine::Task<std::shared_ptr<const PlayerDataObj>> LoadPlayerState(OnConflict onConflict) = 0;
    virtual engine::Task<> PerformMerge(MergeOperation operation) = 0;
    // The player's decision: one side with everything that belongs to it, goods and all, here and at the backend.
    virtual engine::Task<> Choose(MergeOperation operation, bool theirs) = 0;
    virtual std::string GetLocalETag() const = 0;
    virtual std::string GetRemoteETag() const = 0;

    // Whether the two inventories may be merged without being asked for.
    virtual void SetPerformInventoryMerge(bool performs) = 0;
    virtual engine::Task<> BuildInventory() = 0;
    // None when the backend doesn't tell what the player has there.
    virtual engine::Task<std::optional<Purses>> ComparePurses() = 0;
    // Changes that the backend hasn't confirmed are made on its inventory, whatever another device did to that.
    virtual engine::Task<> JoinInventories() = 0;
};

// What the player is asked to choose between. Theirs is the backend's save.
struct SaveConflict {
    struct Side {
        std::shared_ptr<const PlayerDataObj> save;
        Purse purse;
        std::uint64_t time = 0;  // of the save, in Unix seconds; 0 when nobody knows
    };
    Side mine, theirs;
    bool canLoadTheirs = true;  // a newer game may have written it
};

// What the scene of the start-up does for the resolution.
class IConflictResolutionScene {
public:
    virtual ~IConflictResolutionScene() = default;
    virtual std::string ApplicationVersion() const = 0;
    virtual void ShowAppUpdate(bool isForced, std::function<void()> onUpdate, std::function<void()> onContinue) = 0;
    struct ConflictAnswers {
        std::function<void()> onTheirs, onMine;
        std::function<void()> onLater;  // while theirs can't be loaded
    };
    virtual void ShowSaveConflict(const SaveConflict& conflict, ConflictAnswers answers) = 0;
    virtual void OpenAppStore() = 0;
    // The player thinks; that is no load time.
    virtual void PauseLoadTime() = 0;
    // The decision is made and applied: the start-up goes on, and the load time with it.
    virtual void CompleteConflictResolution() = 0;
};

}  // namespace Velmora
