#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/json_mapping.h"

namespace Velmora {

// Base of every record of values that the operators tune without a new build. Each is known by a versioned key such
// as "kz.lives-settings-model.v2"; blocks with another key are not for it. Derive from SettingsModel, below.
class GameSettingsDataModel {
public:
    enum class Source { None, Embedded, Remote };

    static constexpr const char* k_invalidType = "INVALID_VALUE";

    virtual ~GameSettingsDataModel() = default;

    std::string TypeAndVersion = k_invalidType;
    // The block with the highest priority counts; one below 0 never does.
    float Priority = -1;
    Source DataSource = Source::None;

    bool IsValid() const { return TypeAndVersion == GetTargetTypeAndVersion() && Priority >= 0; }
    // Back to the values in the code.
    void Reset() {
        ResetValues();
        OnReset();
    }
    void ResetValues();

    virtual void OnReset() = 0;
    virtual std::string GetTargetTypeAndVersion() const = 0;
    virtual std::unique_ptr<GameSettingsDataModel> Clone() const = 0;
    // Called when the model was read from JSON; a model may build its look-ups here.
    virtual void OnPostDeserialisation() {}

    // The model's full class name, under which the built-in defaults list it.
    virtual const std::string& FullName() const = 0;
    virtual void ReadJson(const engine::JsonValue& json, engine::JsonReader& reader) = 0;
    virtual engine::JsonValue WriteJson() const = 0;

    DESCRIBE_NESTED_ENUM(Source, None, Embedded, Remote)
    DESCRIBE(GameSettingsDataModel, (), TypeAndVersion, Priority, DataSource)
};

// All settings models of the program; they enter themselves.
class SettingsModelTypes {
public:
    using Make = std::unique_ptr<GameSettingsDataModel> (*)();
    static bool Add(Make make);
    static const std::vector<Make>& All();

private:
    static std::vector<Make>& List();
};

// What a settings model derives from. A described record with its values in the code is a whole model:
//
//     struct LivesSettingsModel : SettingsModel<LivesSettingsModel> {
//         static constexpr const char* k_typeAndVersion = "kz.lives-settings-model.v2";
//         int maxLives = 5;
//         DESCRIBE(LivesSettingsModel, (GameSettingsDataModel), maxLives)
//     };
//
// The shipped values stand in resources/Settings/GameSettings.json. Models that share fields or questions name their
// common base second: SettingsModel<LivesSettingsModel, ResourceSettingsModel>.
template <class Model, class Base = GameSettingsDataModel>
class SettingsModel : public Base {
public:
    // Whoever makes or reads a model enters it by naming this.
    static inline const bool k_isEntered =
        SettingsModelTypes::Add([]() -> std::unique_ptr<GameSettingsDataModel> { return std::make_unique<Model>(); });

    SettingsModel() { static_cast<void>(&k_isEntered); }

    void OnReset() override {
        Model fresh;
        // Where the block came from is not the model's own to change.
        fresh.TypeAndVersion = this->TypeAndVersion;
        fresh.Priority = this->Priority;
        fresh.DataSource = this->DataSource;
        static_cast<Model&>(*this) = fresh;
    }
    std::string GetTargetTypeAndVersion() const override { return Model::k_typeAndVersion; }
    std::unique_ptr<GameSettingsDataModel> Clone() const override {
        return std::make_unique<Model>(static_cast<const Model&>(*this));
    }
    const std::string& FullName() const override { return engine::TypeName<Model>(); }
    void ReadJson(const engine::JsonValue& json, engine::JsonReader& reader) override {
        reader.Read(static_cast<Model&>(*this), json);
    }
    engine::JsonValue WriteJson() const override { return engine::ToJson(static_cast<const Model&>(*this)); }
};

}  // namespace Velmora
