#pragma once

#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/persistence/serialization/serialization_service.h"

namespace Velmora {

// Gives the player a new model of every type, so that features find theirs also when nothing was saved yet. What the
// save holds replaces them.
class ProgressModelRegistrar {
public:
    ProgressModelRegistrar(const SerializationService& serialization, GameDataModelProvider& provider) {
        for (auto& model : serialization.MakeNewModels()) provider.RegisterDataModel(std::move(model));
    }
};

}  // namespace Velmora
