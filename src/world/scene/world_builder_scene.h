#pragma once

#include <functional>
#include <memory>
#include <string>

#include "core/scenes/generic_scene_parameters.h"
#include "engine/base/event.h"
#include "engine/base/routine.h"

namespace Velmora {

// The ways out of the home scene, for the world and its tasks. The scene binds it (WorldBuilderSceneController).
class IWorldBuilderScene {
public:
    using Callback = std::function<void()>;

    virtual ~IWorldBuilderScene() = default;

    // The parameters may bring a "taskContext": the task goes on when the player comes back.
    // False when nothing was started, because there is no such level or another scene change is on its way.
    virtual bool GoToHiddenObjectLevel(const std::string& levelID,
                                       std::shared_ptr<GenericSceneParameters> parameters) = 0;
    // Curtains close and open again inside the scene; what is to change unseen waits for the routine's end.
    virtual engine::Routine ShowThenHideAnimatedTransition() = 0;
    // Shows a film in the world's place and ends with it. One that doesn't exist is passed over, with an error.
    virtual engine::Routine PlayCinematic(std::string name) = 0;

    // --- the store; these events also come when it can't be opened after all
    engine::Event<> ShopOpeningEvent;
    engine::Event<> ShopClosingEvent;
    virtual void ActivateShop(bool cannotAffordCoinPurchase) = 0;
    virtual void SubscribeActionToShopClose(const void* owner, Callback callback) = 0;
    virtual void UnSubscribeActionToShopClose(const void* owner) = 0;

    // --- offers and events that unlock a choice; false when there is nothing to show
    virtual bool PresentSpecialOffer(const std::string& offerID, const std::string& launchContext,
                                     std::function<void(bool wasBought)> onResponse) = 0;
    virtual bool PresentTokenAndShopEvent(const std::string& instanceID, const std::string& choiceID) = 0;
    virtual bool PresentSeasonPassEvent(const std::string& instanceID, int tier) = 0;
};

}  // namespace Velmora
