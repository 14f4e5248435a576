/*
 * Changes what places in the world show and records it in the player's progress. A change can pass
 * through three layers: the model, the view built from it, and the progress entry with a flag that
 * it needs saving. Methods differ in which layers they touch, so a preview can leave the progress
 * alone. Nothing is written out until SaveWorldDeltasDataStore is called. Animated changes keep
 * the old look until its swap-out ends, and only then update the model and build the new view.
 */
#include "world/choices/world_changes.h"

#include "core/audio/audio_dispatcher.h"
#include "core/persistence/serialization/game_data_model_provider.h"
#include "world/choices/world_builder_choice_data_provider.h"
#include "world/choices/world_builder_controller.h"
#include "world/model/world_builder_library_provider.h"
#include "world/model/world_builder_progression_data_store.h"
#include "world/model/world_progress_models.h"
#include "world/scene/world_builder_settings.h"
#include "world/view/world_entity_additional_view_settings.h"
#include "world/view/world_entity_view.h"
#include "world/view/world_view.h"

namespace Velmora {

namespace {

// How long a look waits that isn't alone; below 0 when it doesn't.
float DelayFor(const WorldEntityAdditionalViewSettings* settings, bool isPartOfNodeGroup, bool isPartOfCollection,
               float WorldEntityAdditionalViewSettings::*nodeGroupDelay,
               float WorldEntityAdditionalViewSettings::*collectionDelay) {
    // A node group's delay goes before a collection's. With both flags set and only
    // DelayWhenAppliedAsCollection switched on, the collection delay is used; with neither
    // switched on the result is -1.
    if (!settings) return -1;
    if (isPartOfNodeGroup && settings->DelayWhenAppliedAsNodeGroup) return settings->*nodeGroupDelay;
    if (isPartOfCollection && settings->DelayWhenAppliedAsCollection) return settings->*collectionDelay;
    return -1;
}

}  // namespace

WorldChanges::WorldChanges(WorldBuilderController& world, const WorldBuilderLibraryProvider& libraries,
                           WorldBuilderProgressionDataStore& dataStore, const WorldBuilderChoiceDataProvider& choices,
                           const WorldBuilderSettings& settings, GameDataModelProvider& dataModels,
                           EventNotifier& eventNotifier, AudioDispatcher& audioDispatcher)
    : m_worldModel(world.Model()),
      m_worldView(world.SceneWorldView()),
      m_libraries(libraries),
      m_dataStore(dataStore),
      m_choices(choices),
      m_settings(settings),
      m_dataModels(dataModels),
      m_eventNotifier(eventNotifier),
      m_audioDispatcher(audioDispatcher) {}

// --- the save

WorldBuilderProgressModel& WorldChanges::Progress() const {
    // Looked up each time, since loading a save replaces it.
    return m_dataModels.GetOrRegisterForCurrentPlayer<WorldBuilderProgressModel>();
}

void WorldChanges::RequestSaveEntityUpdate(const std::string& entityID, const std::string& resourceID,
                                           const std::string& choiceID) {
    // Replaces the whole entry of the entity, so the earlier resource and choice are gone from the
    // progress.
    Progress().CurrentSelected[entityID] = {resourceID, GetEntityNodeGroup(entityID), choiceID};
    m_stateChangedSinceLastSave = true;
}

void WorldChanges::AddChoiceToPurchasedItems(const std::string& nodeGroupID, const std::string& choiceID) {
    // A choice that is already there isn't added twice, but the progress is still marked as
    // changed.
    Progress().PurchasedChoices[nodeGroupID].insert(choiceID);
    m_stateChangedSinceLastSave = true;
}

void WorldChanges::SaveWorldDeltasDataStore() {
    // The flag is cleared as it is read, so a second call with no change in between writes
    // nothing.
    if (std::exchange(m_stateChangedSinceLastSave, false)) m_dataStore.SaveWorldData();
}

std::string WorldChanges::GetEntityNodeGroup(const std::string& entityID) const {
    // The ID may already be that of a node group and is then returned as it is. Otherwise the
    // group that holds the node is looked up, and an entity in no group gives an empty string.
    if (m_libraries.NodeGroupLibrary.entries.TryGet(entityID)) return entityID;
    const NodeGroupLibraryEntry* group = m_libraries.NodeGroupLibrary.TryGetNodeGroupEntryFromNode(entityID);
    return group ? group->NodeGroupID : std::string{};
}

std::optional<std::string> WorldChanges::TryGetPlotIDForNodeGroupID(const std::string& nodeGroupID) const {
    const NodeGroupLibraryEntry* group = m_libraries.NodeGroupLibrary.entries.TryGet(nodeGroupID);
    // The first node speaks for the whole group: its parent is taken as the plot. A group that is
    // unknown, has no nodes or whose first node isn't in the model gives no plot.
    const WorldEntityModel* entity =
        group && !group->Nodes.empty() ? m_worldModel.TryGetEntity(group->Nodes.front()) : nullptr;
    return entity ? std::optional(entity->parentNode) : std::nullopt;
}

void WorldChanges::DebugEnableRedeployOfAllChoices() {
    // Gives every group with exactly one node and a filled choice set its first choice, as if it
    // had been picked. Locks are overridden when the resource is looked up. Only the progress
    // changes; the model and the views keep what they show.
    for (const NodeGroupLibraryEntry& group : m_libraries.NodeGroupLibrary.entries) {
        const ChoiceSetLibraryEntry* set = m_libraries.ChoiceSetLibrary.entries.TryGet(group.ChoiceSetID);
        if (group.Nodes.size() != 1 || !set || set->Choices.empty()) continue;
        const std::string& choiceID = set->Choices.begin()->ChoiceID;
        const auto resourceID = m_choices.GetResourceIDForChoice(group.NodeGroupID, choiceID, true);
        if (resourceID) RequestSaveEntityUpdate(group.Nodes.front(), *resourceID, choiceID);
    }
    SaveWorldDeltasDataStore();
}

// --- what the places show

WorldEntityView* WorldChanges::ReplaceModelResource(const std::string& entityID, const std::string& resourceID) {
    // Recorded only when the model accepts the change, under the override ID because no choice
    // stands behind it. The view is refreshed in both cases.
    if (m_worldModel.UpdateEntityResource(entityID, resourceID))
        RequestSaveEntityUpdate(entityID, resourceID, k_overrideID);
    return UpdateEntityViewFromModel(entityID);
}

bool WorldChanges::RemoveModelResource(const std::string& entityID) {
    // The model has to be emptied first, since the view is rebuilt from it. When the reset fails,
    // view and progress stay untouched.
    if (!m_worldModel.ResetEntityToEmptyEntity(entityID)) return false;
    UpdateEntityViewFromModel(entityID);
    RequestSaveEntityUpdate(entityID, WorldModel::k_defaultResourceID, k_overrideID);
    return true;
}

void WorldChanges::RemoveEntityWithAnimation(const std::string& entityID, Callback onRemoved) {
    // Runs after the swap-out animation, or at once when there is no view. The callback and the
    // notification follow even if RemoveModelResource returns false, and the callback comes first.
    const auto remove = [this, entityID, onRemoved = std::move(onRemoved)] {
        RemoveModelResource(entityID);
        if (onRemoved) onRemoved();
        m_eventNotifier.NotifyListeners("OnWorldEntityRemoved");
    };
    WorldEntityView* view = m_worldView.GetEntityView(entityID);
    if (!view) return remove();
    view->PlaySwapOutAnimation(remove);
}

WorldEntityView* WorldChanges::UpdateEntityViewFromModel(const std::string& entityID) {
    const WorldEntityModel* entity = m_worldModel.TryGetEntity(entityID);
    return entity ? m_worldView.UpdateEntityView(*entity) : nullptr;
}

WorldEntityView* WorldChanges::UpdateEntityViewWithPreview(const std::string& entityID, const std::string& resourceID) {
    const WorldEntityModel* entity = m_worldModel.TryGetEntity(entityID);
    // The model keeps its own resource, so UpdateEntityViewFromModel is enough to bring the real
    // look back.
    return entity ? m_worldView.UpdateEntityViewWithSpecificResource(*entity, resourceID) : nullptr;
}

WorldEntityView* WorldChanges::UpdateModelAndReturnNewView(const std::string& nodeID, const std::string& resourceID) {
    // The progress isn't touched here; callers that want the change kept must record it
    // themselves.
    m_worldModel.UpdateEntityResource(nodeID, resourceID);
    return UpdateEntityViewFromModel(nodeID);
}

void WorldChanges::UpdateViewModelAndViewWithAnimation(const std::string& nodeID, const std::string& resourceID,
                                                       Callback onComplete, bool isPartOfNodeGroup,
                                                       bool isPartOfCollection) {
    // The strings are copied into the callback, because it can run long after this call has
    // returned.
    const auto land = [=, this, onComplete = std::move(onComplete)] {
        LandLook(nodeID, resourceID, onComplete, isPartOfNodeGroup, isPartOfCollection);
    };
    WorldEntityView* current = m_worldView.GetEntityView(nodeID);
    if (!current) return land();
    // The wait before the old look leaves is set by the look that follows it. That one has no view
    // yet, so its settings are read from the resource object.
    const auto next = m_worldView.GetViewResourceObjectFromResource(resourceID);
    const auto settings = next ? next->Peek<WorldEntityAdditionalViewSettings>() : nullptr;
    const float delay = DelayFor(settings.get(), isPartOfNodeGroup, isPartOfCollection,
                                 &WorldEntityAdditionalViewSettings::PreviousViewNodeGroupSwapOutDelayTime,
                                 &WorldEntityAdditionalViewSettings::PreviousViewCollectionSwapOutDelayTime);
    current->PlayDelayedSwapOutAnimation(delay, {}, land);
}

void WorldChanges::LandLook(const std::string& nodeID, const std::string& resourceID, const Callback& onComplete,
                            bool isPartOfNodeGroup, bool isPartOfCollection) {
    WorldEntityView* view = UpdateModelAndReturnNewView(nodeID, resourceID);
    if (!view) {
        // Completion is reported even without a view, so that a sequence waiting for this place
        // can go on.
        if (onComplete) onComplete();
        return;
    }
    const float delay = DelayFor(view->AdditionalViewSettings(), isPartOfNodeGroup, isPartOfCollection,
                                 &WorldEntityAdditionalViewSettings::NodeGroupSwapInDelayTime,
                                 &WorldEntityAdditionalViewSettings::CollectionSpawnInDelayTime);
    // Handed to the swap-in instead of being played here, so the sound can follow the delay. If
    // the view is gone by then, the fallback sound is used.
    const auto sound = [this, view = engine::Ref(view)] {
        PlayWorldBuilderAudioEntity(view, AudioEventTiming::OnChoiceSpawned, true);
    };
    view->PlayDelayedSwapInAnimation(delay, sound, onComplete);
}

void WorldChanges::UpdateWorldViewWithChoicePreview(const std::string& nodeID, const std::string& choiceID,
                                                    bool overrideLocks) {
    const auto resourceID = m_choices.GetResourceIDForChoice(nodeID, choiceID, overrideLocks);
    // This changes the model as well as the view, but not the progress. Whoever ends the preview
    // must put the earlier resource back.
    if (resourceID) UpdateModelAndReturnNewView(nodeID, *resourceID);
}

void WorldChanges::SaveChoice(const std::string& nodeID, const std::string& choiceID) {
    // Locks count here: a choice that yields no resource leaves the progress as it was.
    const auto resourceID = m_choices.GetResourceIDForChoice(nodeID, choiceID, false);
    if (resourceID) RequestSaveEntityUpdate(nodeID, *resourceID, choiceID);
}

void WorldChanges::UpdateAndSaveWorldViewWithChoice(const std::string& nodeID, const std::string& choiceID,
                                                    Callback onComplete, bool animate, bool isPartOfCollection) {
    // Recorded before any animation starts, so the progress already has the choice while the old
    // look is still leaving.
    SaveChoice(nodeID, choiceID);
    const auto resourceID = m_choices.GetResourceIDForChoice(nodeID, choiceID, false);
    if (resourceID && animate)
        return UpdateViewModelAndViewWithAnimation(nodeID, *resourceID, std::move(onComplete), false,
                                                   isPartOfCollection);
    if (resourceID) UpdateModelAndReturnNewView(nodeID, *resourceID);
    // Reached without animation or without a resource; in the second case nothing has changed, yet
    // the callback still runs.
    if (onComplete) onComplete();
}

void WorldChanges::PlayEntityAnimation(const std::string& entityID, const std::string& animationID) {
    WorldEntityView* view = m_worldView.GetEntityView(entityID);
    // Needs both a view and a model entity; if either is missing, the call does nothing.
    if (view && m_worldModel.TryGetEntity(entityID)) view->PlayNamedAnimation(animationID);
}

void WorldChanges::PlayWorldBuilderAudioEntity(const WorldEntityView* view, AudioEventTiming requiredTiming,
                                               bool useFallback) const {
    const auto* own = view ? view->Get<WorldEntityAudioConfig>() : nullptr;
    // Never silences the fallback too. A sound with another timing or an empty event ID doesn't,
    // and leads on to the fallback.
    if (own && own->when == AudioEventTiming::Never) return;
    if (own && own->when == requiredTiming && !own->audioEventID.empty()) {
        return m_audioDispatcher.Play(own->audioEventID);
    }
    // Every timing other than OnChoiceSpawned that gets this far takes the removal sound.
    const std::string& fallback = requiredTiming == AudioEventTiming::OnChoiceSpawned
                                      ? m_settings.fallbackChoiceAudioTrigger
                                      : m_settings.fallbackRemovalAudioTrigger;
    if (useFallback && !fallback.empty()) m_audioDispatcher.Play(fallback);
}

}  // namespace Velmora
