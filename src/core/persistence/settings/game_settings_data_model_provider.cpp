/*
 * Keeps one model per full class name and an index from versioned keys to those names.
 * Registration fills both, and a lookup by key takes two steps: key to name, then name to model.
 * Replacing a model goes by priority alone; whether its key fits is for the caller to check first.
 */
#include "core/persistence/settings/game_settings_data_model_provider.h"

#include "engine/base/log.h"

namespace Velmora {

GameSettingsDataModelProvider::GameSettingsDataModelProvider(const std::vector<SettingsModelTypes::Make>& types) {
    for (const auto make : types) RegisterProgressModel(make());
}

GameSettingsDataModelProvider::GameSettingsDataModelProvider(const GameSettingsDataModelProvider& other) {
    // The models are held by unique_ptr, so each is cloned with its current values. Registering
    // the clones also rebuilds the key index.
    for (const auto& [name, model] : other.m_dataModels) RegisterProgressModel(model->Clone());
}

void GameSettingsDataModelProvider::RegisterProgressModel(std::unique_ptr<GameSettingsDataModel> model) {
    const std::string name = model->FullName();
    if (m_dataModels.contains(name)) return;
    m_namesByTypeAndVersion[model->GetTargetTypeAndVersion()] = name;
    m_dataModels[name] = std::move(model);
}

void GameSettingsDataModelProvider::SetDataModel(const GameSettingsDataModel& model) {
    auto& current = m_dataModels[model.FullName()];
    // A tie keeps the current model. After a reset the priority is -1, so a block at 0 gets in, a
    // second one at 0 doesn't, and one at 1 replaces the first.
    if (!current || model.Priority > current->Priority) current = model.Clone();
}

void GameSettingsDataModelProvider::Reset() {
    for (const auto& [name, model] : m_dataModels) model->Reset();
}

const GameSettingsDataModel* GameSettingsDataModelProvider::TryGetDataModel(const std::string& fullName) const {
    const auto* model = m_dataModels.Find(fullName);
    return model ? model->get() : nullptr;
}

const GameSettingsDataModel* GameSettingsDataModelProvider::TryGetDataModelFromType(
    const std::string& typeAndVersion) const {
    const std::string* name = m_namesByTypeAndVersion.Find(typeAndVersion);
    return name ? TryGetDataModel(*name) : nullptr;
}

void GameSettingsDataModelProvider::LogMissing(const std::string& fullName) {
    engine::Log::Error("[RemoteSettingsService] Unable to retrieve {}", fullName);
}

}  // namespace Velmora
