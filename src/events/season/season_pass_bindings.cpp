/*
 * Wires the seasons into the game's containers and tells the content system what a season needs on
 * the device. The project installer binds the services, registers two needs with ContentNeeds and
 * adds the prerequisite; a second installer adds what belongs to the WorldBuilder container. Both
 * needs are registered as functions: one is given a theme, the other an event id, which it looks
 * up in the controller and turns into requests. The need for a whole season includes the one for
 * its theme.
 */
#include <limits>

#include "content/content_needs.h"
#include "content/packs/content_utils.h"
#include "economy/unlockables/world_builder_unlockable_utils.h"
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

    // The season is matched by its theme, not by its event id. Without a controller or without an
    // active season the answer is no.
    bool IsMet(const PrerequisiteEvaluationService& context) override {
        const auto* seasons = context.Resolve<SeasonPassEventController>();
        const SeasonPassEventData* active = seasons ? seasons->GetActiveEvent() : nullptr;
        return active && active->Theme == InstanceID;
    }
    DESCRIBE(SeasonPassEventActivePrerequisite, (), InstanceID)
};

// --- what seasons need on the device

void NeedTheme(const std::string& theme, Content::VirtualContentDependency& needs) {
    const std::string pack = "EVENTS_SEASONPASS_" + Content::ContentUtils::ToUpper(theme);
    // The theme "winter" asks for EVENTS_SEASONPASS_WINTER, for EVENTS_SEASONPASS_WINTER_** and
    // for EVENTS_SEASONPASS, which doesn't depend on the theme.
    for (const std::string& request : {pack, pack + "_**", std::string("EVENTS_SEASONPASS")}) needs.AddRequest(request);
}

// Its stories and scenes are waited for when the player comes to them; only those of the first tier are there from the
// beginning. Looks for the world can be seen at any time.
void NeedSeason(engine::Container& container, const std::string& eventId, Content::VirtualContentDependency& needs) {
    const auto* season = container.Get<SeasonPassEventController>().TryGetEventData(eventId);
    // An id that the controller doesn't hold adds no requests, not even those for a theme.
    if (!season) return;
    NeedTheme(season->Theme, needs);
    const auto& others = container.Get<Content::ContentNeeds>();
    const SeasonPassDependencyData data = season->GetContentDependencyData(0, 1);
    for (const std::string& level : data.HOGLevels) others.AddRequests("HiddenObject_" + level, needs);
    for (const std::string& film : data.Cinematics) others.AddRequests("Cinematic_" + film, needs);
    for (const std::string& who : data.DialogueAssets.Characters) others.AddRequests("DialogueCharacter_" + who, needs);
    for (const std::string& prop : data.DialogueAssets.Props) others.AddRequests("DialogueProp_" + prop, needs);
    for (const std::string& place : data.DialogueAssets.Backgrounds)
        others.AddRequests("DialogueBackground_" + place, needs);
    // Asked a second time with an open upper end, because the data above stops after the first
    // tier and would leave out the looks of later ones.
    const auto looks = season->GetContentDependencyData(0, std::numeric_limits<int>::max()).WorldBuilderCollections;
    for (const auto& [collection, plots] : looks) {
        for (const std::string& plot : plots)
            others.AddRequests("WorldLook_" + WorldBuilderUnlockableUtils::UnlockableQueryForAllChoicesInCollectionPlot(
                                                  collection, plot),
                               needs);
    }
}

void BindSeasonPass(engine::Container& container) {
    container.Single<SeasonPassServices>();
    container.Single<SeasonPassRewardAssetProvider>();
    container.Single<SeasonPassIntroducer>();
    container.Single<SeasonPassEventController>().As<ISeasonPassEvents>().AtStart();
    container.Single<SeasonPassRewards>();
    container.Single<SeasonPassTokens>().AtStart();
    container.Single<SeasonPassEventAdvert>().AtStart();
    container.Get<GeneralRewardHandler>().Add<HOGReplayableRewardHandlingStrategy>();
    auto& needs = container.Get<Content::ContentNeeds>();
    needs.Add(SeasonPassEventData::k_baseNeed, &NeedTheme);
    // This need is given the event id, the one above the theme, and IsOnDevice in the controller
    // has to be called with the matching one. The lambda keeps a reference to the container, so
    // the container must outlive the registration.
    needs.Add(SeasonPassEventData::k_contentNeed,
              [&container](const std::string& eventId, auto& asked) { NeedSeason(container, eventId, asked); });
    container.Get<PrerequisiteProvider>().Add<SeasonPassEventActivePrerequisite>();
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
