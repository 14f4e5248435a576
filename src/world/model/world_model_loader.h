#pragma once

#include <memory>
#include <string>

#include "core/persistence/serialization/model_loader.h"
#include "world/model/world_model.h"

namespace Velmora {

class IWorldContent;
class WorldBuilderChoiceDataProvider;
class WorldBuilderDataOverrideController;
struct WorldBuilderProgressModel;

// Reads the world while the game starts, on a worker, and hands out a copy for each visit: what a visit changes must
// not show up again after the player's data were reset or another account was chosen.
class WorldModelLoader {
public:
    static constexpr const char* k_worldModelVirtualFilename = "WORLD/World.json";

    explicit WorldModelLoader(IWorldContent& content);

    void StartNonBlockingLoad();
    bool WaitOnLoadingInProcess() const;
    // The world on the first day, read now if need be. None, with an entry in the log, when a file is missing or
    // broken.
    std::unique_ptr<WorldModel> TryGetWorldModel();

    // What the files say, once they are loaded; none before.
    const WorldModel* PristineWorld() const { return m_worldLoader.LoadedModel(); }
    const WorldEntityData* FirstDay() const { return m_worldDataLoader.LoadedModel(); }

    // "WORLD/World.json" has its second file in "WORLD/World_DATA.json".
    static std::string ConvertWorldLocationToWorldDataLocation(const std::string& path);

private:
    ModelLoader<WorldModel> m_worldLoader;
    ModelLoader<WorldEntityData> m_worldDataLoader;
};

struct WorldUtils {
    // Puts on the world what the player made of it, and before that what the operators set right in his save.
    // Where a saved thing doesn't exist any more, the place shows the first that it offers; the save keeps the old one.
    static void ApplyStartingAndChoiceDeltas(WorldModel& world, WorldBuilderProgressModel& progress,
                                             WorldBuilderDataOverrideController& overrides,
                                             const WorldBuilderChoiceDataProvider& choices);
    static void ApplyStartingAssets(WorldModel& world, const WorldEntityData& data);
};

}  // namespace Velmora
