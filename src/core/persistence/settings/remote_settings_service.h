#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/persistence/settings/game_settings_data_model_provider.h"
#include "engine/base/event.h"

namespace Velmora {

// A block of settings from outside: the key it is for, and the model's JSON.
struct RemoteSettingsBlock {
    std::string Type;
    engine::JsonValue Payload;
};

// Where blocks from outside come from.
class IRemoteSettingsSource {
public:
    virtual ~IRemoteSettingsSource() = default;
    // The newest blocks in their order; none while nothing was ever fetched, which leaves the settings as they are.
    virtual std::optional<std::vector<RemoteSettingsBlock>> UpdateAndGetBlocks() = 0;
};

// Owns the settings of the running game: the values in the code, over them those that ship with the game, over them
// blocks from outside with a higher priority. Every refresh starts from the shipped values again, so a block that was
// withdrawn loses its effect. Main thread only.
class RemoteSettingsService {
public:
    static constexpr const char* k_settingsPath = "Settings/GameSettings";

    explicit RemoteSettingsService(IRemoteSettingsSource* source = nullptr,
                                   const std::string& settingsPath = k_settingsPath);

    // Takes what lies there at once.
    void SetSource(IRemoteSettingsSource& source) {
        m_source = &source;
        RefreshSettingsFromContentEngine();
    }

    // After every merge of blocks from outside.
    engine::Event<> OnRemoteSettingsUpdated;

    // Takes the newest blocks from outside; false when there are none.
    bool RefreshSettingsFromContentEngine();

    template <class Model>
    std::unique_ptr<Model> GetDataModelCopy() const {
        return m_provider.GetDataModelCopy<Model>();
    }
    template <class Model>
    std::unique_ptr<Model> TryGetDataModelCopy() const {
        return m_provider.TryGetDataModelCopy<Model>();
    }
    GameSettingsDataModelProvider GetSettingsDataModelProviderCopy() const { return m_provider; }
    static bool IsDataModelFromRemote(const GameSettingsDataModel* model) {
        return model && model->DataSource == GameSettingsDataModel::Source::Remote;
    }

private:
    using Models = std::vector<std::unique_ptr<GameSettingsDataModel>>;

    Models LoadFromFileInResources() const;
    std::unique_ptr<GameSettingsDataModel> GetSettingsModel(const RemoteSettingsBlock& block) const;
    void LoadFromResourcesAndMerge();
    void Merge(const Models& models);

    std::string m_settingsPath;
    IRemoteSettingsSource* m_source;
    GameSettingsDataModelProvider m_provider;
    Models m_embeddedDataModels;
};

// The settings as they were when a scene began; they don't change under it.
class SceneRemoteSettingsDataProvider : public ISceneRemoteSettingsDataProvider {
public:
    explicit SceneRemoteSettingsDataProvider(RemoteSettingsService& service)
        : m_settings(service.GetSettingsDataModelProviderCopy()) {}
    const GameSettingsDataModelProvider& Settings() const override { return m_settings; }

private:
    GameSettingsDataModelProvider m_settings;
};

}  // namespace Velmora
