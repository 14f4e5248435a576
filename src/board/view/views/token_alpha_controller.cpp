#include "board/view/views/token_alpha_controller.h"

#include "engine/ui/sprite_renderer.h"

namespace Velmora::Grid {

REGISTER_COMPONENT(TokenAlphaController);

void TokenAlphaController::OnCreated() { m_originalAlpha = Get<engine::SpriteRenderer>()->GetColor().a; }

void TokenAlphaController::LateUpdate() {
    const engine::Object* below = GetObject().Parent();
    const auto* picture = below ? below->Get<engine::SpriteRenderer>() : nullptr;
    // It may have left the piece, on its own way to a counter.
    Get<engine::SpriteRenderer>()->SetAlpha(m_originalAlpha * (picture ? engine::Clamp01(picture->GetColor().a) : 1));
}

}  // namespace Velmora::Grid
