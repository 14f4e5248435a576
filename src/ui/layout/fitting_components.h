#pragma once

#include "engine/scene/component.h"

namespace Velmora::UI {

// Base of components that lay out their object once at its start, and again only when whoever changed its content asks
// with ForceUpdate. For everything that shall follow by itself take the engine's layouts.
// Those that go by the sizes of other parts come after them.
class ManualLayout : public engine::Component {
public:
    virtual void ForceUpdate() = 0;

protected:
    void OnStart() override { ForceUpdate(); }
    DESCRIBE(ManualLayout, (engine::Component), ForceUpdate)
};

// As large as its children together. Notices by itself when one comes or goes.
class ScaleWithChildren : public ManualLayout {
public:
    static constexpr int k_executionOrder = 10;
    void ForceUpdate() override;

protected:
    void Update() override;

private:
    bool includeInactive = true;
    bool scaleHorizontal = false, scaleVertical = false;
    engine::Vec2 scaleMultiplier{1, 1};
    engine::Vec2 minimum;
    engine::Vec2 padding;
    std::size_t m_numberChildren = 0;
    DESCRIBE(ScaleWithChildren, (ManualLayout), includeInactive, scaleHorizontal, scaleVertical, scaleMultiplier,
             minimum, padding)
};

// As large as another part.
class ScaleWithFriend : public ManualLayout {
public:
    static constexpr int k_executionOrder = 20;
    void ForceUpdate() override;

private:
    bool scaleHorizontal = true, scaleVertical = true;
    engine::Vec2 m_scaleMultiplier{1, 1};
    engine::Vec2 m_padding;
    engine::Vec2 m_minimum;
    engine::Ref<engine::Object> friendTransform;
    DESCRIBE(ScaleWithFriend, (ManualLayout), scaleHorizontal, scaleVertical, m_scaleMultiplier, m_padding, m_minimum,
             friendTransform)
};

// As large as its own text would like to be.
class ScaleWithTextMono : public ManualLayout {
public:
    void ForceUpdate() override;

private:
    bool scaleHorizontal = false, scaleVertical = false;
    engine::Vec2 scaleMultiplier{1, 1};
    DESCRIBE(ScaleWithTextMono, (ManualLayout), scaleHorizontal, scaleVertical, scaleMultiplier)
};

// Scales something that has no size of its own, such as an effect that is one unit large, to cover another part.
class ScaleToRectTransform : public ManualLayout {
public:
    void ForceUpdate() override;

private:
    engine::Ref<engine::Object> m_friendTransform;
    DESCRIBE(ScaleToRectTransform, (ManualLayout), m_friendTransform)
};

}  // namespace Velmora::UI
