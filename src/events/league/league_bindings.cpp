/*
 * Ties the league to the rest of the game, with one installer for the whole project, one for the
 * world and one for matches. The first binds the services and lets prerequisites, triggerable
 * items and content ask about the league. The other two create listeners at the start of their
 * scene, which recolour popups and, in the league's levels, set the trophy counter. Nobody asks
 * for these listeners by type here, so AtStart is what brings them into being.
 */
#include "content/content_needs.h"
#include "core/popups/popup_manager.h"
#include "engine/scene/scene.h"
#include "events/league/zeve_world_builder_ui_controller.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "ui/currency/top_menu_controller.h"
#include "ui/tweaks/popup_reskinner.h"

namespace Velmora {

namespace {

// Holds while there is something to see of the league.
struct LeagueOfMasteryActivePrerequisite
    : PrerequisiteOf<LeagueOfMasteryActivePrerequisite, PrerequisiteType::LeagueOfMasteryActive> {
    bool IsMet(const PrerequisiteEvaluationService& context) override {
        // Where no controller can be resolved, the prerequisite counts as not met.
        auto* league = context.Resolve<ZeVEEventController>();
        return league && league->ShouldShowZeVE();
    }
    DESCRIBE(LeagueOfMasteryActivePrerequisite, ())
};

// It is on for just as long.
struct LeagueOfMasteryRule {
    LeagueOfMasteryRule(TriggerableEventController& items, ZeVEEventController& league) {
        // The check answers whether the item is closed, hence the negation. It holds the league by
        // reference, so the league has to live as long as the check can be called.
        items.AddTypeSpecificClosureCheck(TriggerableType::LeagueOfMastery,
                                          [&league](const std::string&) { return !league.ShouldShowZeVE(); });
    }
};

void BindLeague(engine::Container& container) {
    container.Single<EoCLeagueCachedSettingsProvider>();
    container.Single<FakeLeaderboardCachedSettingsProvider>();
    container.Single<LeaderboardService>();
    container.Single<EoCLeagueController>();
    container.Single<ZeVEEventController>();
    // The rule has no state: its constructor does all the work, so it must be created even though
    // nothing uses it.
    container.Single<LeagueOfMasteryRule>().AtStart();
    container.Get<PrerequisiteProvider>().Add<LeagueOfMasteryActivePrerequisite>();
    auto& needs = container.Get<Content::ContentNeeds>();
    needs.Add("Zeve", [&needs](const std::string&, Content::VirtualContentDependency& asked) {
        needs.AddRequests("DialogueCharacter_Vadi_Party", asked);
    });
}
REGISTER_INSTALLER(Project, BindLeague);

// The popups about levels and hearts wear the league's colours.
void WearColours(const EventNotifierArgs& args) {
    if (args.EventID != "onPopupShown") return;
    // The cast asks for exactly AbstractPopupController*. A sender that puts in a pointer of a
    // derived type would make it throw.
    if (const std::any* popup = args.Parameters.Find("Popup"))
        UI::PopupReskinningUtils::ReskinPopupForZeVE(*std::any_cast<AbstractPopupController*>(*popup));
}

// Home is the league's when the story has no level left.
struct LeagueAtHome : engine::Tracked {
    LeagueAtHome(EventNotifier& notifier, ZeVEEventController& league) {
        // Asked anew at each event, so the colours come as soon as only the league's levels are
        // left, without leaving the scene.
        notifier.AddListener(this, [&league](const EventNotifierArgs& args) {
            if (league.IsOnlyZeVELevelAvailable()) WearColours(args);
        });
    }
};

void BindLeagueAtHome(engine::Container& container) {
    container.Single<ZeVEWorldBuilderUIController>().As<IAfterLastLevel>().AtStart();
    container.Single<LeagueAtHome>().AtStart();
}
REGISTER_INSTALLER(WorldBuilder, BindLeagueAtHome);

// In the league's own levels the bar counts its trophies.
struct LeagueInLevels : engine::Tracked {
    LeagueInLevels(EventNotifier& notifier, ZeVEEventController& league, UI::TopMenuController& topMenu,
                   const MatchThree::LevelConfigurationDataProvider& levels) {
        // Asked once, when the scene starts: in a level of another kind no listener is added, and
        // neither the popups nor the bar change.
        if (levels.Request().kind != LevelKind::ZuvodoReZozovuRazevirure) return;
        notifier.AddListener(this, [&league, &topMenu](const EventNotifierArgs& args) {
            WearColours(args);
            // The counter is set when play begins. A player without a score starts from 0, and a
            // bar without a trophy view is left alone.
            if (args.EventID != "OnMatchGameGameplayBegan") return;
            if (auto* counter = topMenu.GetTopMenu().FindView(ItemBankTypes::k_zeveTrophy))
                counter->SetCurrency(league.GetPlayersCurrentScore().value_or(0));
        });
    }
};

void BindLeagueInLevels(engine::Container& container) { container.Single<LeagueInLevels>().AtStart(); }
REGISTER_INSTALLER(MatchGame, BindLeagueInLevels);

}  // namespace

}  // namespace Velmora
