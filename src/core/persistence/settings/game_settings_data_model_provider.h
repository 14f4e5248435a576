#pragma once

#include <memory>
#include <string>

#include "core/persistence/settings/game_settings_data_model.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

// Holds the current settings, one model of each type. Everybody gets copies, so neither a reader nor a merge can change
// what another one holds.
class GameSettingsDataModelProvider {
public:
    using Models = engine::OrderedMap<std::string, std::unique_ptr<GameSettingsDataModel>>;  // by full class name

    GameSettingsDataModelProvider() = default;
    // With a model of each given type, at its values in the code.
    explicit GameSettingsDataModelProvider(const std::vector<SettingsModelTypes::Make>& types);
    GameSettingsDataModelProvider(const GameSettingsDataModelProvider& other);
    GameSettingsDataModelProvider& operator=(const GameSettingsDataModelProvider&) = delete;

    // The first model of a type stays.
    void RegisterProgressModel(std::unique_ptr<GameSettingsDataModel> model);
    // Keeps a copy when its priority is higher than that of the current model.
    void SetDataModel(const GameSettingsDataModel& model);
    // All models return to the values in the code.
    void Reset();

    // None when no settings model of this type or key is known.
    const GameSettingsDataModel* TryGetDataModel(const std::string& fullName) const;
    const GameSettingsDataModel* TryGetDataModelFromType(const std::string& typeAndVersion) const;

    template <class Model>
    std::unique_ptr<Model> TryGetDataModelCopy() const {
        static_cast<void>(&Model::k_isEntered);
        const GameSettingsDataModel* model = TryGetDataModel(engine::TypeName<Model>());
        return model ? std::unique_ptr<Model>(static_cast<Model*>(model->Clone().release())) : nullptr;
    }
    // The same, and the log tells when there is none.
    template <class Model>
    std::unique_ptr<Model> GetDataModelCopy() const {
        auto copy = TryGetDataModelCopy<Model>();
        if (!copy) LogMissing(engine::TypeName<Model>());
        return copy;
    }

    const Models& DataModels() const { return m_dataModels; }

private:
    static void LogMissing(const std::string& fullName);

    Models m_dataModels;
    engine::OrderedMap<std::string, std::string> m_namesByTypeAndVersion;
};

// The settings as a scene sees them.
class ISceneRemoteSettingsDataProvider {
public:
    virtual ~ISceneRemoteSettingsDataProvider() = default;
    virtual const GameSettingsDataModelProvider& Settings() const = 0;

    template <class Model>
    std::unique_ptr<Model> GetSettingsData() const {
        return Settings().GetDataModelCopy<Model>();
    }
};

}  // namespace Velmora
