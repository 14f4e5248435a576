#pragma once

#include "ui/animated/render_to_texture_ui_animated_game_component.h"

namespace Velmora::MatchThree {

// Lets the board come and go as one picture, so that no tile shines through its token.
class BoardFader : public UI::RenderToTextureUIAnimatedGameComponent {
public:
    // Until it fades in.
    void HideBoard();
    void FadeIn(AnimationCallback onVisible);
    // What has faded out must be gone for good when the callback returns, or it is seen again.
    void FadeOut(AnimationCallback onHidden);

    DESCRIBE(BoardFader, (RenderToTextureUIAnimatedGameComponent))
};

}  // namespace Velmora::MatchThree
