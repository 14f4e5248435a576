#pragma once

#include "core/persistence/serialization/game_data_model_provider.h"
#include "story/tutorials/tutorial_progress_model.h"

namespace Velmora {

// The one way to what is saved about tutorials. Ask for the model each time: loading a save replaces it.
class TutorialProgressDataStore {
public:
    explicit TutorialProgressDataStore(GameDataModelProvider& gameDataModelProvider)
        : m_gameDataModelProvider(gameDataModelProvider) {}

    TutorialProgressModel& GetTutorialProgressModel() const {
        return m_gameDataModelProvider.GetOrRegisterForCurrentPlayer<TutorialProgressModel>();
    }
    void Save() const { m_gameDataModelProvider.RequestWriteProgressSaveDataToExternal("Tutorial"); }

private:
    GameDataModelProvider& m_gameDataModelProvider;
};

}  // namespace Velmora
