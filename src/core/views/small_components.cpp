/*
 * Sets a drawable's order when created, and keeps the alpha of an object's sprites at one value.
 */
#include "core/views/small_components.h"

#include "engine/graphics/texture.h"

namespace Velmora {

REGISTER_COMPONENT(ModelForceSortingLayer);
REGISTER_COMPONENT(AreaEffectComponent);
REGISTER_COMPONENT(AnimationAlphaSetter);

void ModelForceSortingLayer::OnCreated() {
    if (auto* drawable = Get<engine::Drawable>()) drawable->SetOrder(forceSortOrder);
}

void AnimationAlphaSetter::OnStart() {
    // Collected once, so sprites added later aren't faded.
    for (engine::SpriteDrawable* sprite : GetObject().GetAll<engine::SpriteDrawable>()) {
        m_renderers.emplace_back(sprite);
    }
}

void AnimationAlphaSetter::LateUpdate() {
    for (const auto& renderer : m_renderers) {
        // A sprite may be gone by now while its entry stays in the list.
        if (renderer) renderer->SetAlpha(m_targetAlpha);
    }
}

}  // namespace Velmora
