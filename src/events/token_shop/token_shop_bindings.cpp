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
        return event && events->AreContentDependenciesFulfilled(*event);
    }
    DESCRIBE(TokenAndShopEventContentDependencyFulfilledPrerequisite, (), EventID)
};

void BindTokenShop(engine::Container& container) {
    container.Single<TokenAndShopEventController>().As<ITokenAndShopEvents>().AtStart();
    container.Single<TokenAndShopLevelReward>().AtStart();
    container.Get<PrerequisiteProvider>()
        .Add<TokenAndShopEventActivePrerequisite, TokenAndShopEventContentDependencyFulfilledPrerequisite>();
    container.Get<Content::ContentNeeds>().Add(TokenAndShopEventController::k_contentKind,
                                               [](const std::string&, Content::VirtualContentDependency& needs) {
                                                   needs.AddRequest("EVENTS_TOKENANDSHOP");
                                                   needs.AddRequest("WORLD_ASSETS_PLOTS_CORE");
                                               });
}
REGISTER_INSTALLER(Project, BindTokenShop);

void BindTokenShopAtHome(engine::Container& container) { container.Single<TokenAndShopEventUIAction>().AtStart(); }
REGISTER_INSTALLER(WorldBuilder, BindTokenShopAtHome);

}  // namespace

}  // namespace Velmora
