#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "core/persistence/serialization/data_model.h"
#include "core/utils/resource_key.h"
#include "engine/base/event.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

// The local player as persistence sees it: whose models are current, and who writes the save.
class IPlayer {
public:
    virtual ~IPlayer() = default;
    virtual const std::string& Identifier() const = 0;
    virtual void RequestWriteProgressSaveDataToExternal(std::string_view requester, bool immediate, bool synchronous,
                                                        bool forceOffline) = 0;
};
class IPlayerProvider {
public:
    virtual ~IPlayerProvider() = default;
    virtual IPlayer& Player() = 0;
};

// The one place where the player's saved models live while the game runs, and the one way to ask for a save.
// Loading a save replaces the models: look a model up when you need it, or hold it with engine::Ref.
// Main thread only.
class GameDataModelProvider {
public:
    using DataModelMap = engine::OrderedMap<ResourceKey, std::shared_ptr<IDataModel>>;
    using UnknownModelMap = engine::OrderedMap<std::string, engine::JsonValue>;

    explicit GameDataModelProvider(IPlayerProvider& playerProvider) : m_playerProvider(playerProvider) {}

    // A model of the current player was stored: the player's id and the model.
    engine::Event<const std::string&, IDataModel&> OnDataModelSetEvent;

    // None when the player has no such model.
    template <class Model>
    Model* TryGet(const std::string& playerId) const {
        return static_cast<Model*>(Find(playerId, engine::TypeName<Model>()));
    }
    template <class Model>
    Model* TryGetForCurrentPlayer() const {
        return TryGet<Model>(CurrentPlayer());
    }
    // The same, and the log tells when there is none.
    template <class Model>
    Model* Get(const std::string& playerId) const {
        Model* model = TryGet<Model>(playerId);
        if (!model) LogMissing(playerId, engine::TypeName<Model>());
        return model;
    }
    template <class Model>
    Model* GetForCurrentPlayer() const {
        return Get<Model>(CurrentPlayer());
    }
    // The same, made now for a player who has none yet.
    template <class Model>
    Model& GetOrRegisterForCurrentPlayer() {
        if (Model* model = TryGetForCurrentPlayer<Model>()) return *model;
        RegisterDataModel(std::make_shared<Model>());
        return *TryGetForCurrentPlayer<Model>();
    }
    IDataModel* Find(const std::string& playerId, const std::string& modelName) const;

    // Stores the model, replacing one of the same type.
    void SetDataModel(const std::string& playerId, std::shared_ptr<IDataModel> model);
    // For the current player, unless there is a model of this type already; false then.
    bool RegisterDataModel(std::shared_ptr<IDataModel> model);
    // All models return to the values of a new player.
    void Reset();

    // Entries of the loaded save that this build does not know; they go back into the next save as they are.
    void ClearUnknownDataModels() { m_unknownDataModels.clear(); }
    void SetUnknownDataModel(const std::string& key, engine::JsonValue value);

    const DataModelMap& DataModels() const { return m_dataModels; }
    const UnknownModelMap& UnknownDataModels() const { return m_unknownDataModels; }
    static ResourceKey CreateKey(const std::string& playerId, const std::string& modelName);

    // Asks for a save. immediate: without the short delay that gathers requests. synchronous: done when the call
    // returns. forceOffline: on this device only. Within an engine::JointWrite it is stored with the rest of that.
    void RequestWriteProgressSaveDataToExternal(std::string_view requester, bool immediate = false,
                                                bool synchronous = false, bool forceOffline = false);

private:
    static constexpr char k_keySeparator = ':';

    const std::string& CurrentPlayer() const { return m_playerProvider.Player().Identifier(); }
    static void LogMissing(const std::string& playerId, const std::string& modelName);

    IPlayerProvider& m_playerProvider;
    DataModelMap m_dataModels;
    UnknownModelMap m_unknownDataModels;
};

}  // namespace Velmora
