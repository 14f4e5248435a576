/*
 * Switches the board to the split renderer for each fade and back to the normal one when it ends.
 */
#include "match3/view/board_fader.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(BoardFader);

void BoardFader::HideBoard() {
    SwitchToSplitRenderer();
    Hide();
}

void BoardFader::FadeIn(AnimationCallback onVisible) {
    SwitchToSplitRenderer();
    Present([this, onVisible = std::move(onVisible)] {
        SwitchToNormalRenderer();
        onVisible();
    });
}

void BoardFader::FadeOut(AnimationCallback onHidden) {
    SwitchToSplitRenderer();
    Show();
    Dismiss([this, onHidden = std::move(onHidden)] {
        // Called before the switch, because the normal renderer would show a board that is still
        // there.
        onHidden();
        SwitchToNormalRenderer();
    });
}

}  // namespace Velmora::MatchThree
