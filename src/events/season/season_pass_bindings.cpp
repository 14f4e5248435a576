#include "engine/scene/scene.h"
#include "events/season/home/season_pass_event_ui_action.h"
#include "events/season/season_pass_event_advert.h"
#include "events/season/season_pass_rewards.h"
#include "events/season/season_pass_tokens.h"
#include "progression/prerequisite_provider.h"

namespace Velmora {

namespace {

// Holds while this season is on.
struct SeasonPassEventActivePrerequisite
    : PrerequisiteOf<SeasonPassEventActivePrerequisite, PrerequisiteType::SeasonPassEventActive> {
    std::string InstanceID;

    bool IsMet(const PrerequisiteEvaluationService& context) override {
        const auto* seasons = context.Resolve<SeasonPassEventController>();
        const SeasonPassEventData* active = seasons ? seasons->GetActiveEvent() : nullptr;
        return active && active->Theme == InstanceID;
    }
    DESCRIBE(SeasonPassEventActivePrerequisite, (), InstanceID)
};

void BindSeasonPass(engine::Container& container) {
    container.Single<SeasonPassServices>();
    container.Single<SeasonPassRewardAssetProvider>();
    container.Single<SeasonPassIntroducer>();
    container.Single<SeasonPassEventController>().As<ISeasonPassEvents>().AtStart();
    container.Single<SeasonPassRewards>().AtStart();
    container.Single<SeasonPassTokens>().AtStart();
    container.Single<SeasonPassEventAdvert>().AtStart();
    container.Get<GeneralRewardHandler>().Add<HOGReplayableRewardHandlingStrategy>();
    auto prerequisites = std::make_unique<PrerequisiteGroup>();
    prerequisites->Add<SeasonPassEventActivePrerequisite>();
    container.Get<PrerequisiteProvider>().AddProvider(std::move(prerequisites));
}
REGISTER_INSTALLER(Project, BindSeasonPass);

void BindSeasonPassAtHome(engine::Container& container) {
    container.Single<SeasonPassTasks>().AtStart();
    container.Single<WorldBuilderSeasonPassUIController>().As<IPassForSale>().AtStart();
    container.Single<SeasonPassEventUIAction>().AtStart();
}
REGISTER_INSTALLER(WorldBuilder, BindSeasonPassAtHome);

}  // namespace

}  // namespace Velmora
