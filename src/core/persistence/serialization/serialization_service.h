#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/persistence/serialization/data_model.h"
#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/persistence/serialization/save_document.h"
#include "core/persistence/serialization/saved_models.h"

namespace Velmora {

// Turns the player's models into the save's entries and back. Nothing that was saved is lost on the way: entries of
// models that this build does not know travel along as they are, and of damaged ones a copy is kept.
class SerializationService {
public:
    // A model that is not a saved one is left out.
    SavedModelMap ConvertToSerializableFormat(const GameDataModelProvider::DataModelMap& models,
                                              const SavedModelMap& unknownEntries) const;

    struct Converted {
        std::vector<std::shared_ptr<IDataModel>> models;
        SavedModelMap unknownEntries;
    };
    Converted ConvertFromSerializedFormat(const SavedModelMap& entries) const;

    // One of every type, as a new player has them.
    std::vector<std::shared_ptr<IDataModel>> MakeNewModels() const;

    // None when this is no saved model.
    std::optional<engine::JsonValue> Serialize(const IDataModel& model) const;
    // One model from its saved form; none, with an entry in the log, when it is unknown or damaged.
    template <class Model>
    std::shared_ptr<Model> DeserializeDataModel(const engine::JsonValue& saved) const {
        return std::static_pointer_cast<Model>(DeserializeDataModel(engine::TypeName<Model>(), saved));
    }
    std::shared_ptr<IDataModel> DeserializeDataModel(const std::string& savedName,
                                                     const engine::JsonValue& saved) const;

private:
    static std::shared_ptr<IDataModel> Read(const SavedModels::Serializer& serializer, const engine::JsonValue& saved,
                                            engine::JsonReader& reader);
};

}  // namespace Velmora
