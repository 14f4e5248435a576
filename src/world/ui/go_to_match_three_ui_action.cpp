#include "world/ui/go_to_match_three_ui_action.h"

#include "match3/levels/match_three_transition_defs.h"

namespace Velmora {

namespace {

constexpr const char* k_league = "ZuvodoReZozovuRazevirure";

// Who accompanies the player, what the curtains say, what kind of level it is, and what lies behind the board.
std::shared_ptr<GenericSceneParameters> ParametersFor(MatchThreeTransitionOrigin origin) {
    namespace Defs = MatchThree::MatchThreeTransitionDefs;
    using enum MatchThreeTransitionOrigin;
    const char* kind = origin == ZuvodoreZozovuRazevirure ? k_league : Defs::Standard;
    auto parameters = std::make_shared<GenericSceneParameters>();
    parameters->SetParameterOfType<std::string>("MatchGameCharacter", origin == SeasonPass ? Defs::SeasonPass : kind);
    parameters->SetParameterOfType<std::string>("LoadingHintID", kind);
    parameters->SetParameterOfType<std::string>("MatchGameType", kind);
    parameters->SetParameterOfType<std::string>(Defs::MatchBackgroundSource,
                                                origin == SeasonPass ? Defs::SeasonPass : Defs::Standard);
    return parameters;
}

}  // namespace

bool GoToMatchThreeUIAction::Execute(int levelIndex, MatchThreeTransitionOrigin origin) {
    if (!m_levels.Play(levelIndex, ParametersFor(origin))) return false;
    RequestReturnTo(origin);
    m_session.TransitionOrigin = WorldBuilderTransitionOrigin::MatchThree;
    m_sceneEntrySequencer.ResetSequencedTasks();
    m_sceneEntrySequencer.Reset();
    return true;
}

void GoToMatchThreeUIAction::RequestReturnTo(MatchThreeTransitionOrigin origin) {
    switch (origin) {
        case MatchThreeTransitionOrigin::None: break;
        case MatchThreeTransitionOrigin::TaskMenu: m_session.RequestPresentTaskList = true; break;
        case MatchThreeTransitionOrigin::ZuvodoreZozovuRazevirure: m_session.RequestPresentZeVEPopup = true; break;
        case MatchThreeTransitionOrigin::TokenAndShopEvent: m_session.RequestPresentTASEPopup = true; break;
        case MatchThreeTransitionOrigin::SeasonPass: m_session.RequestPresentSeasonPassPopup = true; break;
    }
}

}  // namespace Velmora
