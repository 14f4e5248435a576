#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "core/persistence/serialization/data_model.h"

namespace Velmora {

// What it means that a saved model has changed: the player has got on, or he was only there. A trace tells when that
// was, what he was shown, or what the clock gives and takes.
enum class SavedAs { Progress, Trace };

// The classes of the player's saved models, so that the save knows them all without naming one. Each registers itself
// beside its owner:
//
//     REGISTER_SAVED_MODEL(OnboardingModel);                    // in a .cpp
//     REGISTER_SAVED_MODEL(SessionDataModel, SavedAs::Trace);
class SavedModels {
public:
    struct Serializer {
        std::function<std::shared_ptr<IDataModel>()> make;
        std::function<engine::JsonValue(const IDataModel&)> getSerializableObject;
        // Reads what it can into a new model; the reader notes the rest.
        std::function<void(IDataModel&, const engine::JsonValue&, engine::JsonReader&)> deserialize;
        SavedAs savedAs = SavedAs::Progress;
    };

    static bool Register(const std::string& savedName, Serializer serializer);
    // For a model whose fields are what the save holds.
    template <class Model>
    static bool Register(SavedAs savedAs = SavedAs::Progress) {
        return Register(engine::TypeName<Model>(),
                        {[] { return std::make_shared<Model>(); },
                         [](const IDataModel& model) { return engine::ToJson(static_cast<const Model&>(model)); },
                         [](IDataModel& model, const engine::JsonValue& saved, engine::JsonReader& reader) {
                             reader.Read(static_cast<Model&>(model), saved);
                         },
                         savedAs});
    }

    // By their names in the save.
    static const std::map<std::string, Serializer, std::less<>>& All();
    // None when this build has no such model.
    static const Serializer* Find(std::string_view savedName);
};

#define REGISTER_SAVED_MODEL(Model, ...) \
    [[maybe_unused]] static const bool k_saved_##Model = ::Velmora::SavedModels::Register<Model>(__VA_ARGS__)

}  // namespace Velmora
