/*
 * Hands out the small pictures by number, wrapping past the last, and switches them off together;
 * three pictures give copy 4 the picture at index 1.
 */
#include "board/view/views/duplicator_effect_component.h"

namespace Velmora::Grid {

REGISTER_COMPONENT(DuplicatorEffectComponent);

engine::SpriteRenderer* DuplicatorEffectComponent::InternalSpriteView(std::size_t copy) const {
    return m_internalSpriteViews.empty() ? nullptr : m_internalSpriteViews[copy % m_internalSpriteViews.size()].Get();
}

void DuplicatorEffectComponent::HideInternalSprites() const {
    for (const auto& sprite : m_internalSpriteViews) {
        if (sprite) sprite->GetObject().SetActive(false);
    }
}

}  // namespace Velmora::Grid
