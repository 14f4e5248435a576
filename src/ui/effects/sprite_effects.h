#pragma once

#include <string>
#include <vector>

#include "engine/animation/character.h"
#include "engine/ui/image.h"
#include "engine/ui/sprite_renderer.h"

namespace Velmora::UI {

// Shows its sprite several times side by side, in a box of a fixed size in the world.
class SpriteRendererTiled : public engine::Component {
public:
    void ForceUpdate();

protected:
    void OnStart() override { ForceUpdate(); }

private:
    engine::Vec2 scaleInWorldUnits{1, 1};
    int xTiles = 1, yTiles = 1;
    DESCRIBE(SpriteRendererTiled, (engine::Component), scaleInWorldUnits, xTiles, yTiles, ForceUpdate)
};

// How far a picture is drawn towards grey and towards another colour.
struct TintEffectPreset {
    float GrayscalePower = 0;
    float TintPower = 0;
    engine::Color TintColour;
    DESCRIBE(TintEffectPreset, (), GrayscalePower, TintPower, TintColour)
};

// Tints all pictures of an object alike, such as a character who only listens. Clips may move its numbers.
class TintEffectComponent : public engine::Component {
public:
    void LoadFromPreset(const TintEffectPreset& preset);

protected:
    void LateUpdate() override { Apply(); }

private:
    void Apply();

    TintEffectPreset m_preset;
    DESCRIBE(TintEffectComponent, (engine::Component), m_preset)
};

// Gives several pictures one colour.
class ImageArrayContainer : public engine::Component {
public:
    void SetImagesColors(const engine::Color& color);

private:
    std::vector<engine::Ref<engine::Image>> Images;
    DESCRIBE(ImageArrayContainer, (engine::Component), Images, SetImagesColors)
};

// Lets clips colour a cut-out character as a whole, and play its animations over what it does.
class SkeletonPlaybackFunctionality : public engine::Component {
public:
    void PlaySkeletonAnimation(const std::string& id);

protected:
    void LateUpdate() override;

private:
    static constexpr int k_animationLayer = 1;
    engine::Color m_skeletonColor;
    engine::Color m_previousColor;
    DESCRIBE(SkeletonPlaybackFunctionality, (engine::Component), m_skeletonColor, PlaySkeletonAnimation)
};

class ImageUtils {
public:
    // The scale that makes a picture of the interface as large on the screen as a sprite of the world: for things that
    // leave the one for the other.
    static engine::Vec2 GetGlobalScaleFromFriend(const engine::Image& image, const engine::SpriteRenderer& renderer);
};

}  // namespace Velmora::UI
