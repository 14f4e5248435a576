#pragma once

#include "engine/base/ref.h"

namespace Velmora::MatchThree {

class BoostHighlightManager;
class Match3UIController;

// Leads tutorials, which live longer, to those parts of the match that is played now. They enter themselves.
struct MatchTutorialBridge {
    engine::Ref<MatchThree::BoostHighlightManager> BoostHighlight;
    engine::Ref<MatchThree::Match3UIController> Hud;
};

}  // namespace Velmora::MatchThree
