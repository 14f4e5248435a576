#pragma once

#include <memory>
#include <string>

#include "engine/base/json_mapping.h"

namespace Velmora {

// A part of the player's progress that goes into the save. The game holds one object per model type and player.
class IDataModel : public engine::Tracked {
public:
    virtual std::unique_ptr<IDataModel> Clone() const = 0;
    // Back to the values of a new player.
    virtual void Reset() = 0;
    // The key of this model in the save.
    virtual const std::string& SavedName() const = 0;
};

// Makes a described record a saved model; its fields are what the save holds:
//
//     class OnboardingModel : public DataModel<OnboardingModel> { ... };
//
// It registers itself: see saved_models.h.
template <class Model>
class DataModel : public IDataModel {
public:
    std::unique_ptr<IDataModel> Clone() const override {
        return std::make_unique<Model>(static_cast<const Model&>(*this));
    }
    void Reset() override { static_cast<Model&>(*this) = Model(); }
    const std::string& SavedName() const override { return engine::TypeName<Model>(); }
};

// The version that a saved record carries. It is written for those who read saves elsewhere, and never read back.
template <int Number>
struct SavedVersion {
    static constexpr int k_number = Number;
};

}  // namespace Velmora

template <int Number>
struct engine::JsonConverter<Velmora::SavedVersion<Number>> {
    static void Read(Velmora::SavedVersion<Number>&, const JsonValue&, JsonReader&) {}
    static void Write(const Velmora::SavedVersion<Number>&, JsonValue& json, JsonWriter&) { json = Number; }
};
