#pragma once

#include <functional>
#include <optional>
#include <string>

#include "core/utils/event_notifier.h"
#include "engine/base/signal_bus.h"
#include "progression/prerequisite_advice.h"
#include "world/choices/choice_set_preview.h"
#include "world/model/world_choices.h"
#include "world/scene/world_builder_scene.h"
#include "world/scene/world_builder_ui.h"

namespace Velmora {

class PlayerProvider;
class WorldBuilderChoiceDataProvider;
class WorldBuilderController;
class WorldBuilderLibraryProvider;
class WorldChanges;

// Lets the player choose what a place looks like: the strip with its looks, trying them on, paying, and putting one up.
// Tasks ask for a choice; edit mode offers another one.
class ChoicePicker : public engine::Tracked {
public:
    using Callback = std::function<void()>;
    struct Purchase {
        bool isOwned = false;  // bought now or before
        int cost = 0;          // what was charged now
    };

    ChoicePicker(WorldBuilderController& world, WorldChanges& changes, const WorldBuilderLibraryProvider& libraries,
                 const WorldBuilderChoiceDataProvider& choices)
        : m_world(world), m_changes(changes), m_libraries(libraries), m_choices(choices) {}

    engine::Event<> OnDeploySelectedEvent;  // the player accepted a choice that a task asked for
    engine::Event<> OnDeployAcceptedEvent;  // and it stands
    engine::Event<> OnStoreLeftEvent;       // the strip made way for the store, which is closed again
    engine::Event<> OnLeaveForOfferEvent;   // what unlocks a look is about to open

    // --- a choice that a task asks for: list, OnDeploySelectedEvent, TryDeploy..., OnDeployAcceptedEvent, Save...
    // False when there is nothing to choose.
    bool TryInitiateChoiceForNodeGroupID(const std::string& nodeGroupID);
    bool TryDeployCurrentSelectedChoice();
    void SaveCurrentDeployChoice();
    // As if the player had taken the first look that is offered, and had seen it land.
    void PutUpFirstChoice(const std::string& nodeGroupID);
    void OnDeployEnded() { m_isDeploying = false; }
    bool IsDeploying() const { return m_isDeploying; }

    // --- the strip
    void ConstructNodeGroupChoiceList(const std::string& nodeGroupID, bool hideCosts, bool isCancellable,
                                      bool includeLocked);
    void DismissChoiceList();
    // What the player tried on is gone; everything looks again as it did before.
    void CancelChoice();
    ChoiceSetPreview CreateChoiceSetPreview(const std::string& nodeGroupID, bool overrideLock) const;
    // False, and nothing is opened, when none of the advices leads anywhere. A test only answers.
    bool OnChoiceUIPrerequisiteProgressionRequested(const PrerequisiteAdviceList& advices, bool isTest);

    // --- paying
    bool DoesChoiceCostsToRedeploy(const std::string& choiceID, const std::string& nodeGroupID) const;
    // Without the means the store opens.
    Purchase TryPurchaseSelectedWorldBuilderChoice();
    // What was tried on and bought drops into its place for good. The callback comes for each place that it changes.
    void KeepPurchasedChoice(const Purchase& purchase, const Callback& onStands);

private:
    void OnChoiceSelected(const ChoiceSetChoice& choice);
    void ShowEntityPreviewViews(const std::string& choiceID);
    void RemoveChoicePreviewsFromView();
    void PreparePreviewsForChoiceDeployment();
    void UpdateWorldViewWithChoiceSetPreview(const std::string& choiceID, bool animate, const Callback& onComplete);
    void CelebrateAcceptedLook();
    void SaveCurrentChoiceForNode(const std::string& choiceID);
    bool CanPlayerAffordCost(const ChoiceCost& cost) const;
    void PurchaseWorldBuilderChoiceForFree();
    void FireChoiceSelectedAnalytic(const Purchase& purchase);
    std::string PlotOfCurrentPreview() const;
    void OnDeployEntitySelected();
    void OnStoreOpenedViaSceneControllerDuringChoiceUI();
    void OnStoreClosedAfterOpeningViaSceneControllerDuringChoiceUI();

    WorldBuilderController& m_world;
    WorldChanges& m_changes;
    const WorldBuilderLibraryProvider& m_libraries;
    const WorldBuilderChoiceDataProvider& m_choices;
    engine::Inject<IWorldBuilderUI> m_ui;
    engine::Inject<IWorldBuilderScene> m_scene;
    engine::Inject<EventNotifier> m_eventNotifier;
    engine::Inject<engine::SignalBus> m_signalBus;
    engine::Inject<PlayerProvider> m_playerProvider;

    std::optional<ChoiceSetPreview> m_choiceSetPreview;  // of the places whose choices are shown
    std::optional<ChoiceSetChoice> m_selectedChoice;
    bool m_isDeploying = false;
};

}  // namespace Velmora
