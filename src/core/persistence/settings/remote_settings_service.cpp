/*
 * Builds the current settings in layers inside m_provider: values in the code, then shipped
 * blocks, then blocks from the source. The shipped file is read once, in the constructor, and its
 * models are kept so that each refresh can reset the provider and merge them anew. A block that
 * can't be read or has the wrong key is logged and dropped without stopping the others.
 */
#include "core/persistence/settings/remote_settings_service.h"

#include "engine/base/log.h"
#include "engine/base/resources.h"

namespace Velmora {

using engine::JsonValue;
using engine::Log;

RemoteSettingsService::RemoteSettingsService(IRemoteSettingsSource* source, const std::string& settingsPath)
    : m_settingsPath(settingsPath), m_source(source), m_provider(SettingsModelTypes::All()) {
    // Needs m_provider filled with all model types already, since each block's name is looked up
    // there.
    m_embeddedDataModels = LoadFromFileInResources();
    LoadFromResourcesAndMerge();
    RefreshSettingsFromContentEngine();
}

RemoteSettingsService::Models RemoteSettingsService::LoadFromFileInResources() const {
    Models models;
    const auto file = engine::Resources::Json(m_settingsPath);
    if (!file) return models;
    const auto blocks = file->find("DataModels");
    if (blocks == file->end() || !blocks->is_object()) {
        Log::Error("[RemoteSettingsService] {}: expected an object \"DataModels\" with the settings of each model",
                   m_settingsPath);
        return models;
    }
    for (const auto& [name, block] : blocks->items()) {
        const GameSettingsDataModel* type = m_provider.TryGetDataModel(name);
        if (!type) continue;
        // The registered model only serves as a pattern for the right class; reading into a clone
        // leaves it untouched when the block turns out to be damaged.
        auto model = type->Clone();
        engine::JsonReader reader(fmt::format("{}: {}", m_settingsPath, name));
        model->ReadJson(block, reader.ReplaceLists());
        if (reader.HasProblems()) {
            Log::Warning(
                "[RemoteSettingsService] Impossible to deserialise the local data '{}'. The data is probably outdated. "
                "Skipping it. Exception: {}",
                engine::FormatJson(block), fmt::join(reader.Problems(), "; "));
            continue;
        }
        model->OnPostDeserialisation();
        model->DataSource = GameSettingsDataModel::Source::Embedded;
        models.push_back(std::move(model));
    }
    return models;
}

void RemoteSettingsService::LoadFromResourcesAndMerge() {
    // Has to come before the merge: a withdrawn outside block at priority 5 would otherwise stay
    // and keep out the shipped one at 1.
    m_provider.Reset();
    Merge(m_embeddedDataModels);
    for (const auto& [name, model] : m_provider.DataModels()) {
        // The reset left every key invalid and every priority at -1, so a model is valid here only
        // if a shipped block with the right key and a priority of at least 0 was merged.
        if (model->IsValid()) continue;
        Log::Warning(
            "[RemoteSettingsService] The data '{}' in the embedded settings 'Resources/{}.json'"
            "doesn't match the target version or is missing! Please update it ASAP!",
            name, m_settingsPath);
    }
}

void RemoteSettingsService::Merge(const Models& models) {
    for (const auto& model : models) {
        // This sorts out shipped blocks written for another version. Models from GetSettingsModel
        // pass, as they carry the key by which they were found.
        if (model->TypeAndVersion == model->GetTargetTypeAndVersion()) {
            m_provider.SetDataModel(*model);
            continue;
        }
        Log::Warning(
            "[RemoteSettingsService] The data block '{}' has not been merged because it doesn't match the target type "
            "and version '{}'",
            model->TypeAndVersion, model->GetTargetTypeAndVersion());
    }
}

std::unique_ptr<GameSettingsDataModel> RemoteSettingsService::GetSettingsModel(const RemoteSettingsBlock& block) const {
    const GameSettingsDataModel* type = m_provider.TryGetDataModelFromType(block.Type);
    if (!type) {
        Log::Warning("[RemoteSettingsService] OTA type not recognised! Type: {}'", block.Type);
        return nullptr;
    }
    auto model = type->Clone();
    // The clone holds the settings now in force, perhaps from an earlier outside block. Without
    // the reset, its values could linger in fields that this payload leaves out.
    model->Reset();
    engine::JsonReader reader(block.Type);
    model->ReadJson(block.Payload, reader.ReplaceLists());
    if (reader.HasProblems()) {
        Log::Error(
            "[RemoteSettingsService] Impossible to deserialise the remote data '{0}'. The Json doesn't match some "
            "deserialisation rules: {1}",
            engine::FormatJson(block.Payload), fmt::join(reader.Problems(), "; "));
        return nullptr;
    }
    model->OnPostDeserialisation();
    // Set after reading, so source and key hold whatever the payload says about them. The priority
    // is left as the payload gave it.
    model->DataSource = GameSettingsDataModel::Source::Remote;
    model->TypeAndVersion = block.Type;
    return model;
}

bool RemoteSettingsService::RefreshSettingsFromContentEngine() {
    const auto blocks = m_source ? m_source->UpdateAndGetBlocks() : std::nullopt;
    // No source or no answer leaves everything as it is and raises no event. An empty list is an
    // answer: it takes the settings back to the shipped ones and raises the event.
    if (!blocks) return false;
    Models models;
    for (const RemoteSettingsBlock& block : *blocks) {
        if (auto model = GetSettingsModel(block)) models.push_back(std::move(model));
    }
    LoadFromResourcesAndMerge();
    // An outside block must exceed the shipped priority: against a shipped 1, another 1 has no
    // effect and a 2 wins. Among outside blocks of equal priority the earlier one stays.
    Merge(models);
    OnRemoteSettingsUpdated();
    return true;
}

}  // namespace Velmora
