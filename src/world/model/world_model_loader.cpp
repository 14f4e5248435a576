/*
 * Loads the world's tree and its first-day data as two separate files and joins them into a new
 * world for each caller. The loaded models stay as they were read, since the starting resources
 * are put on a copy. The player's saved choices come on top of that in a separate step, which
 * needs a world that already has its starting resources.
 */
#include "world/model/world_model_loader.h"

#include "world/choices/world_builder_choice_data_provider.h"
#include "world/model/world_builder_data_override_controller.h"
#include "world/model/world_content.h"
#include "world/model/world_progress_models.h"

namespace Velmora {

namespace {

template <class Model>
ModelLoader<Model> LoaderFor(const std::string& path, IWorldContent& content) {
    // The loader keeps a reference to the content, which must therefore live as long as the loader
    // does.
    return {path, [&content](const std::string& wanted) { return content.LoadAllText(wanted); }};
}

}  // namespace

WorldModelLoader::WorldModelLoader(IWorldContent& content)
    : m_worldLoader(LoaderFor<WorldModel>(k_worldModelVirtualFilename, content)),
      m_worldDataLoader(
          LoaderFor<WorldEntityData>(ConvertWorldLocationToWorldDataLocation(k_worldModelVirtualFilename), content)) {}

void WorldModelLoader::StartNonBlockingLoad() {
    m_worldLoader.LoadNonBlocking();
    m_worldDataLoader.LoadNonBlocking();
}

bool WorldModelLoader::WaitOnLoadingInProcess() const {
    return m_worldLoader.IsLoadInProgress() || m_worldDataLoader.IsLoadInProgress();
}

std::unique_ptr<WorldModel> WorldModelLoader::TryGetWorldModel() {
    // Both models are asked for before either is tested, so a failure of the first doesn't keep
    // the second from being tried.
    const auto pristine = m_worldLoader.TryLoadOrGetModel();
    const auto data = m_worldDataLoader.TryLoadOrGetModel();
    if (!pristine || !data) return nullptr;
    auto world = std::make_unique<WorldModel>(*pristine);
    WorldUtils::ApplyStartingAssets(*world, *data);
    return world;
}

std::string WorldModelLoader::ConvertWorldLocationToWorldDataLocation(const std::string& path) {
    const auto name = path.find_last_of('/') + 1;  // 0 without a folder
    const auto extension = path.find_last_of('.');
    // A dot before the name belongs to a folder: "a.b/World" becomes "a.b/World_DATA".
    const bool hasExtension = extension != std::string::npos && extension >= name;
    return std::string(path).insert(hasExtension ? extension : path.size(), "_DATA");
}

void WorldUtils::ApplyStartingAssets(WorldModel& world, const WorldEntityData& data) {
    // Entries for entities that the world lacks change nothing. EmptyLocationData isn't applied
    // here.
    for (const auto& [entityID, resourceID] : data.StartLocationData) world.UpdateEntityResource(entityID, resourceID);
}

void WorldUtils::ApplyStartingAndChoiceDeltas(WorldModel& world, WorldBuilderProgressModel& progress,
                                              WorldBuilderDataOverrideController& overrides,
                                              const WorldBuilderChoiceDataProvider& choices) {
    // Must come before the loop, which reads the selections from the same progress.
    overrides.ApplyOverrideWorldBuilderData(progress);
    for (const auto& [entityID, selected] : progress.CurrentSelected) {
        if (const auto resource = choices.GetResourceOfSelection(entityID, selected)) {
            world.UpdateEntityResource(entityID, *resource);
        }
    }
}

}  // namespace Velmora
