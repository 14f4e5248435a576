#pragma once

#include <functional>
#include <optional>
#include <string>

#include "core/utils/event_notifier.h"
#include "world/view/world_entity_audio_config.h"

namespace Velmora {

class AudioDispatcher;
class GameDataModelProvider;
class WorldBuilderChoiceDataProvider;
class WorldBuilderController;
class WorldBuilderLibraryProvider;
class WorldBuilderProgressionDataStore;
class WorldEntityView;
class WorldModel;
class WorldView;
struct WorldBuilderProgressModel;
struct WorldBuilderSettings;

// The only one who changes what the places of the world show, be it for tasks, for gifts or for choices of the player,
// so that what is seen and what is saved stay the same. Nothing is written before SaveWorldDeltasDataStore.
class WorldChanges : public engine::Tracked {
public:
    using Callback = std::function<void()>;
    // Stands in the save for the choice of a place that something else than a choice has changed.
    static constexpr const char* k_overrideID = "overridden";

    WorldChanges(WorldBuilderController& world, const WorldBuilderLibraryProvider& libraries,
                 WorldBuilderProgressionDataStore& dataStore, const WorldBuilderChoiceDataProvider& choices,
                 const WorldBuilderSettings& settings, GameDataModelProvider& dataModels, EventNotifier& eventNotifier,
                 AudioDispatcher& audioDispatcher);

    // --- for tasks
    WorldEntityView* ReplaceModelResource(const std::string& entityID, const std::string& resourceID);
    // False when the world has no such place.
    bool RemoveModelResource(const std::string& entityID);
    // The callback always comes, also for a place that can't be seen.
    void RemoveEntityWithAnimation(const std::string& entityID, Callback onRemoved);
    void PlayEntityAnimation(const std::string& entityID, const std::string& animationID);
    // Without a sound of its own, or without a view, the usual one.
    void PlayWorldBuilderAudioEntity(const WorldEntityView* view, AudioEventTiming requiredTiming,
                                     bool useFallback) const;

    // --- for choices
    void UpdateWorldViewWithChoicePreview(const std::string& nodeID, const std::string& choiceID, bool overrideLocks);
    void ResetWorldViewAfterChoicePreview(const std::string& nodeID, const std::string& resourceID) {
        UpdateModelAndReturnNewView(nodeID, resourceID);
    }
    // Its place has it from the next visit on. What can be seen stays as it is.
    void SaveChoice(const std::string& nodeID, const std::string& choiceID);
    void UpdateAndSaveWorldViewWithChoice(const std::string& nodeID, const std::string& choiceID, Callback onComplete,
                                          bool animate, bool isPartOfCollection);

    // --- what a place shows
    WorldEntityView* UpdateEntityViewFromModel(const std::string& entityID);
    // Shows something that the world doesn't have.
    WorldEntityView* UpdateEntityViewWithPreview(const std::string& entityID, const std::string& resourceID);
    WorldEntityView* UpdateModelAndReturnNewView(const std::string& nodeID, const std::string& resourceID);
    // The old look leaves, the new one lands.
    void UpdateViewModelAndViewWithAnimation(const std::string& nodeID, const std::string& resourceID,
                                             Callback onComplete, bool isPartOfNodeGroup, bool isPartOfCollection);

    // --- the save
    void RequestSaveEntityUpdate(const std::string& entityID, const std::string& resourceID,
                                 const std::string& choiceID);
    void AddChoiceToPurchasedItems(const std::string& nodeGroupID, const std::string& choiceID);
    void SaveWorldDeltasDataStore();
    WorldBuilderProgressModel& Progress() const;
    // The group through which a place is changed; empty when there is none.
    std::string GetEntityNodeGroup(const std::string& entityID) const;
    std::optional<std::string> TryGetPlotIDForNodeGroupID(const std::string& nodeGroupID) const;

    // --- for people who test the game
    void DebugEnableRedeployOfAllChoices();

private:
    void LandLook(const std::string& nodeID, const std::string& resourceID, const Callback& onComplete,
                  bool isPartOfNodeGroup, bool isPartOfCollection);

    WorldModel& m_worldModel;
    WorldView& m_worldView;
    const WorldBuilderLibraryProvider& m_libraries;
    WorldBuilderProgressionDataStore& m_dataStore;
    const WorldBuilderChoiceDataProvider& m_choices;
    const WorldBuilderSettings& m_settings;
    GameDataModelProvider& m_dataModels;
    EventNotifier& m_eventNotifier;
    AudioDispatcher& m_audioDispatcher;
    bool m_stateChangedSinceLastSave = false;
};

}  // namespace Velmora
