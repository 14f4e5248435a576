/*
 * Starts a match-three level from home and leaves notes in the session for the way back. Execute
 * fills in the scene parameters and hands the request to the level menu. Once the menu has
 * accepted it, the origin becomes a request flag in the session, and the scene entry sequencer is
 * reset.
 */
#include "world/ui/go_to_match_three_ui_action.h"

#include "match3/levels/match_three_transition_defs.h"

namespace Velmora {

namespace {

// Who accompanies the player, what the curtains say, and what lies behind the board.
std::shared_ptr<GenericSceneParameters> ParametersFor(MatchThreeTransitionOrigin origin, LevelKind levelKind) {
    namespace Defs = MatchThree::MatchThreeTransitionDefs;
    using enum MatchThreeTransitionOrigin;
    // The kind's name serves as character and as loading hint; from the season pass only the hint
    // still follows the kind.
    const std::string kind(engine::EnumName(levelKind));
    auto parameters = std::make_shared<GenericSceneParameters>();
    parameters->SetParameterOfType<std::string>(Defs::MatchGameCharacter,
                                                origin == SeasonPass ? Defs::SeasonPass : kind);
    parameters->SetParameterOfType<std::string>("LoadingHintID", kind);
    parameters->SetParameterOfType<std::string>(Defs::MatchBackgroundSource,
                                                origin == SeasonPass ? Defs::SeasonPass : Defs::Standard);
    return parameters;
}

}  // namespace

bool GoToMatchThreeUIAction::Execute(LevelRequest request, MatchThreeTransitionOrigin origin) {
    // Replaces whatever parameters the caller had put into the request.
    request.parameters = ParametersFor(origin, request.kind);
    // The session and the sequencer are touched only after this line, so a refusal leaves them as
    // they were.
    if (!m_levels.Play(std::move(request))) return false;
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
