/*
 * Installs the token shop. The controller, the level reward, two prerequisites and the content
 * needs are bound for the whole project, the UI action just for the world builder. The
 * prerequisites and the content callback look up the controller and the event when they are asked,
 * so they follow the events as they come and go.
 */
#include "content/content_needs.h"
#include "engine/scene/scene.h"
#include "events/token_shop/token_and_shop_event_ui_action.h"
#include "events/token_shop/token_and_shop_level_reward.h"
#include "progression/prerequisite_provider.h"

namespace Velmora {

namespace {

// Holds while an event is on.
struct TokenAndShopEventActivePrerequisite
    : PrerequisiteOf<TokenAndShopEventActivePrerequisite, PrerequisiteType::TokenAndShopEventActive> {
    std::string InstanceID;

    // Looks the event up by its instance ID, unlike the prerequisite below, which goes by event
    // ID. Hype and Ended don't count as on, and without a controller or an event the answer is
    // false.
    bool IsMet(const PrerequisiteEvaluationService& context) override {
        const auto* events = context.Resolve<TokenAndShopEventController>();
        const auto* event = events ? events->FindByInstanceID(InstanceID) : nullptr;
        return event && event->State() == TokenAndShopEventState::Active;
    }
    DESCRIBE(TokenAndShopEventActivePrerequisite, (), InstanceID)
};

// Holds when everything that an event sells is on the device.
struct TokenAndShopEventContentDependencyFulfilledPrerequisite
    : PrerequisiteOf<TokenAndShopEventContentDependencyFulfilledPrerequisite,
                     PrerequisiteType::TokenAndShopEventContentDependencyFulfilled> {
    std::string EventID;

    bool IsMet(const PrerequisiteEvaluationService& context) override {
        const auto* events = context.Resolve<TokenAndShopEventController>();
        const auto* event = events ? events->FindByID(EventID) : nullptr;
        // An unknown event counts as not fulfilled, so whatever depends on this stays closed
        // instead of opening without its content.
        return event && events->AreContentDependenciesFulfilled(*event);
    }
    DESCRIBE(TokenAndShopEventContentDependencyFulfilledPrerequisite, (), EventID)
};

// All that it sells and gives for the world.
void NeedShop(engine::Container& container, const std::string& eventId, Content::VirtualContentDependency& needs) {
    const auto& others = container.Get<Content::ContentNeeds>();
    // If the event isn't found, just the shared request at the end is made.
    if (const auto* event = container.Get<TokenAndShopEventController>().FindByID(eventId)) {
        for (const auto& item : event->PurchasableItems) others.AddRequests("WorldLook_" + item.UnlockableID, needs);
        // Progress rewards are needed as well as the goods, since a purchase can bring one at
        // once. Names are made by prefix: an item ID of X asks for WorldLook_X.
        for (const ShopProgressReward& reward : event->Prizes().ProgressRewards) {
            for (const ItemInformation& item : reward.Rewards) others.AddRequests("WorldLook_" + item.ItemID, needs);
        }
    }
    needs.AddRequest("EVENTS_TOKENANDSHOP");
}

void BindTokenShop(engine::Container& container) {
    container.Single<TokenAndShopEventController>().As<ITokenAndShopEvents>().AtStart();
    container.Single<TokenAndShopLevelReward>().AtStart();
    container.Get<PrerequisiteProvider>()
        .Add<TokenAndShopEventActivePrerequisite, TokenAndShopEventContentDependencyFulfilledPrerequisite>();
    // The callback keeps a reference to the container and runs later, so the container must
    // outlive the registration.
    container.Get<Content::ContentNeeds>().Add(
        TokenAndShopEventController::k_contentKind,
        [&container](const std::string& eventId, auto& needs) { NeedShop(container, eventId, needs); });
}
REGISTER_INSTALLER(Project, BindTokenShop);

// Bound with the world builder, because its constructor takes that scene's UI and scene
// controller.
void BindTokenShopAtHome(engine::Container& container) { container.Single<TokenAndShopEventUIAction>().AtStart(); }
REGISTER_INSTALLER(WorldBuilder, BindTokenShopAtHome);

}  // namespace

}  // namespace Velmora
