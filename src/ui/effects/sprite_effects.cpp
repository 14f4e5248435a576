/*
 * Changes how sprites, images and characters are drawn: tiling, tint, shared colours and skeleton
 * clips. The tint is applied again in each LateUpdate, while the skeleton's colour is passed on
 * only when it has changed.
 */
#include "ui/effects/sprite_effects.h"

namespace Velmora::UI {

REGISTER_COMPONENT(SpriteRendererTiled);
REGISTER_COMPONENT(TintEffectComponent);
REGISTER_COMPONENT(ImageArrayContainer);
REGISTER_COMPONENT(SkeletonPlaybackFunctionality);

void SpriteRendererTiled::ForceUpdate() {
    auto* renderer = Get<engine::SpriteRenderer>();
    if (!renderer || !renderer->GetSprite()) return;
    // Back to a single tile before measuring, or a second call would measure the box that the
    // first one made.
    renderer->SetTiledSize({});
    const engine::Vec2 tile = renderer->LocalBounds().Size();
    if (tile.x <= 0 || tile.y <= 0 || xTiles <= 0 || yTiles <= 0) return;
    const engine::Vec2 all = tile * engine::Vec2{static_cast<float>(xTiles), static_cast<float>(yTiles)};
    renderer->SetTiledSize(all);
    // A tile of 2 x 1, laid 3 by 2, covers 6 x 2; for a box of 3 x 1 the scale is 0.5 both ways.
    // The check above keeps zero out of this division.
    GetObject().SetScale(scaleInWorldUnits / all);
}

void TintEffectComponent::LoadFromPreset(const TintEffectPreset& preset) {
    m_preset = preset;
    // Shows the preset at once instead of at the next LateUpdate.
    Apply();
}

void TintEffectComponent::Apply() {
    for (auto* picture : GetObject().GetAll<engine::SpriteDrawable>(false)) {
        picture->SetGreyscale(m_preset.GrayscalePower);
        picture->SetTint(m_preset.TintColour, m_preset.TintPower);
    }
}

void ImageArrayContainer::SetImagesColors(const engine::Color& color) {
    for (const auto& image : Images) {
        if (image) image->SetColor(color);
    }
}

void SkeletonPlaybackFunctionality::PlaySkeletonAnimation(const std::string& id) {
    auto* character = GetObject().GetInChildren<engine::Character>(true);
    if (character) character->Play(k_animationLayer, id, false);
}

void SkeletonPlaybackFunctionality::LateUpdate() {
    if (m_skeletonColor == m_previousColor) return;
    auto* character = GetObject().GetInChildren<engine::Character>(true);
    if (!character) return;
    character->SetColor(m_skeletonColor);
    // Noted only after a character took the colour, so without one it is tried again in the next
    // frame.
    m_previousColor = m_skeletonColor;
}

engine::Vec2 ImageUtils::GetGlobalScaleFromFriend(const engine::Image& image, const engine::SpriteRenderer& renderer) {
    // A sprite 1.5 wide at scale 2 is 3 wide in the world; an image 100 wide then needs 0.03. The
    // image's size must not be zero in either direction.
    return renderer.GetObject().WorldScale() * renderer.LocalBounds().Size() / image.GetObject().Size();
}

}  // namespace Velmora::UI
