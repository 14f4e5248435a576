#pragma once

#include "engine/scene/drawable.h"

namespace Velmora::UI {

// Gives a clip one number by which it fades everything below an object: its own, or another one that code names.
class UiAnimationAlphaSetter : public engine::Component {
public:
    void SetAlpha(float alpha);
    void CacheRenderersInObject(engine::Object& root);

protected:
    void OnStart() override;
    void LateUpdate() override { Apply(); }

private:
    void Apply();

    float TargetAlpha = 1;
    engine::Ref<engine::CanvasGroup> m_graphics;
    DESCRIBE(UiAnimationAlphaSetter, (engine::Component), TargetAlpha)
};

}  // namespace Velmora::UI
