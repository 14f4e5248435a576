/*
 * Centres the picture and scales this object until the picture covers its parent, doing nothing
 * when sprite, parent or size is missing.
 */
#include "hidden_object/view/hidden_object_scene_view_fitter.h"

namespace Velmora::HiddenObject {

REGISTER_COMPONENT(HiddenObjectSceneViewFitter);

void HiddenObjectSceneViewFitter::FitTransformToParentRect() {
    if (!m_imageToFit) return;
    engine::Object& image = m_imageToFit->GetObject();
    image.SetLocalPosition({0, 0, image.LocalPosition().z});
    const engine::Object* parent = GetObject().Parent();
    const engine::Vec2 size = m_imageToFit->GetSprite() ? m_imageToFit->GetSprite()->size : engine::Vec2{};
    if (!parent || size.x <= 0 || size.y <= 0) return;
    // The larger ratio wins: a 1600 by 1200 picture in a 1920 by 1080 parent gets 1.2, not 0.9,
    // and overlaps in height.
    const engine::Vec2 ratio = parent->Size() / size;
    // Parents that are only points have nothing to cover.
    if (const float scale = std::max(ratio.x, ratio.y); scale > 0) GetObject().SetScale(scale);
}

}  // namespace Velmora::HiddenObject
