#pragma once

#include "engine/ui/sprite_renderer.h"

namespace Velmora::HiddenObject {

// Scales its object until the picture covers all of the parent's rectangle.
class HiddenObjectSceneViewFitter : public engine::Component {
public:
    void FitTransformToParentRect();

protected:
    void OnStart() override { FitTransformToParentRect(); }

private:
    engine::Ref<engine::SpriteRenderer> m_imageToFit;
    DESCRIBE(HiddenObjectSceneViewFitter, (engine::Component), m_imageToFit)
};

}  // namespace Velmora::HiddenObject
