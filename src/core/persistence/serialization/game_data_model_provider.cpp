/*
 * Keeps the models in one map, keyed by player id and saved name through CreateKey. SetDataModel
 * replaces an entry and tells listeners, while RegisterDataModel only fills a gap and tells
 * nobody. Save entries that the build doesn't know lie in a second map, and requests to save pass
 * straight on to the player.
 */
#include "core/persistence/serialization/game_data_model_provider.h"

#include <stdexcept>

#include "core/utils/log_utils.h"

namespace Velmora {

IDataModel* GameDataModelProvider::Find(const std::string& playerId, const std::string& modelName) const {
    const auto* model = m_dataModels.Find(CreateKey(playerId, modelName));
    return model ? model->get() : nullptr;
}

void GameDataModelProvider::SetDataModel(const std::string& playerId, std::shared_ptr<IDataModel> model) {
    // Held here, since a listener may replace the model again.
    const std::shared_ptr<IDataModel> kept = model;
    // std::move is only a cast, so model can still give its name for the key; the assignment
    // itself empties it.
    m_dataModels[CreateKey(playerId, model->SavedName())] = std::move(model);
    if (playerId != CurrentPlayer()) return;
    // The models that follow must be set all the same: the next save is made of them.
    LogUtils::Tell("telling of the model " + kept->SavedName(), [&] { OnDataModelSetEvent(playerId, *kept); });
}

bool GameDataModelProvider::RegisterDataModel(std::shared_ptr<IDataModel> model) {
    const ResourceKey key = CreateKey(CurrentPlayer(), model->SavedName());
    return m_dataModels.emplace(key, std::move(model)).second;
}

// Works on the objects in place, for other players' models too, so pointers to them stay good. The
// unknown entries are left as they are.
void GameDataModelProvider::Reset() {
    for (const auto& [key, model] : m_dataModels) model->Reset();
}

void GameDataModelProvider::SetUnknownDataModel(const std::string& key, engine::JsonValue value) {
    // A key that comes twice throws, so ClearUnknownDataModels has to run before the same save is
    // loaded again.
    if (!m_unknownDataModels.emplace(key, std::move(value)).second) {
        throw std::invalid_argument(fmt::format("the save entry {} is there already", key));
    }
}

ResourceKey GameDataModelProvider::CreateKey(const std::string& playerId, const std::string& modelName) {
    return {playerId, modelName, k_keySeparator};
}

void GameDataModelProvider::RequestWriteProgressSaveDataToExternal(std::string_view requester, bool immediate,
                                                                   bool synchronous, bool forceOffline) {
    m_playerProvider.Player().RequestWriteProgressSaveDataToExternal(requester, immediate, synchronous, forceOffline);
}

void GameDataModelProvider::LogMissing(const std::string& playerId, const std::string& modelName) {
    LogUtils::ErrorLog(fmt::format("Unable to retrieve {} for player {}", modelName, playerId));
}

}  // namespace Velmora
