#pragma once

#include <string>

#include "core/persistence/serialization/game_data_model_provider.h"

namespace Velmora {

// What the player is called.
class PlayerProfile {
public:
    explicit PlayerProfile(GameDataModelProvider& models) : m_models(models) {}

    // As it is stored: wrapped, or empty when he was never asked.
    std::string Name() const;
    // He has none of his own yet, but that of the story.
    bool IsDefaultName() const;

private:
    GameDataModelProvider& m_models;
};

}  // namespace Velmora
