#pragma once

#include "engine/animation/curve.h"
#include "engine/scene/drawable.h"
#include "engine/ui/sprite_drawable.h"

namespace Velmora {

class SpriteRendererUtils {
public:
    // Makes one thing lie among the others like its friend: for sprites and for sorting groups.
    template <class Sorted>
    static void CopySortData(Sorted& me, const Sorted& friendly) {
        me.SetOrder(friendly.Order());
        me.SetLayer(friendly.Layer());
    }
};

// Gives what its object shows a fixed place in the drawing order.
class ModelForceSortingLayer : public engine::Component {
protected:
    void OnCreated() override;

private:
    int forceSortOrder = 0;
    DESCRIBE(ModelForceSortingLayer, (engine::Component), forceSortOrder)
};

// How strongly a blast pushes the board's pieces around it; the board's view reads these values.
class AreaEffectComponent : public engine::Component {
public:
    float duration = 0;
    float maxDisplacement = 0;
    float maxAreaOfEffect = 0;
    float maxRotation = 0;
    engine::Curve amplitude;
    engine::Curve amplitudeVsDistance;
    DESCRIBE(AreaEffectComponent, (engine::Component), duration, maxDisplacement, maxAreaOfEffect, maxRotation,
             amplitude, amplitudeVsDistance)
};

// Fades all sprites of an object together, for clips that move one number.
class AnimationAlphaSetter : public engine::Component {
protected:
    void OnStart() override;
    void LateUpdate() override;

private:
    float m_targetAlpha = 1;
    std::vector<engine::Ref<engine::SpriteDrawable>> m_renderers;
    DESCRIBE(AnimationAlphaSetter, (engine::Component), m_targetAlpha)
};

}  // namespace Velmora
