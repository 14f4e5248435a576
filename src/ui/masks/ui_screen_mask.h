#pragma once

#include <vector>

#include "engine/base/container.h"
#include "engine/scene/template.h"
#include "engine/ui/image.h"
#include "ui/masks/rectangle_subdivider.h"

namespace Velmora::UI {

// One piece of the screen mask: a darkened rectangle with round corners, or the darkness that is left in the corners of
// a cut-out one.
class UIScreenMaskObject : public engine::Component {
public:
    void Arrange(const LinkedRect& piece);

private:
    using Part = engine::Ref<engine::Image>;
    void ArrangeStrips(const LinkedRect& piece, engine::Vec2 corner);

    Part WStrip, CenterStrip, EStrip;         // of a darkened piece, beside and between its corners
    Part NWOuter, NEOuter, SWOuter, SEOuter;  // of a cut-out one
    Part NWInner, NEInner, SWInner, SEInner;  // of a darkened one
    DESCRIBE(UIScreenMaskObject, (engine::Component), WStrip, CenterStrip, EStrip, NWOuter, NEOuter, SWOuter, SEOuter,
             NWInner, NEInner, SWInner, SEInner)
};

class UIScreenMask;

// Decides when the screen is darkened and which objects stay in the light; tutorials have one.
class IScreenMaskingSystem {
public:
    virtual ~IScreenMaskingSystem() = default;
    virtual void RegisterUIScreenMask(UIScreenMask& mask) = 0;
    virtual void DeregisterUIScreenMask(UIScreenMask& mask) = 0;
};

// Darkens the screen except for what the player is to look at.
class UIScreenMask : public engine::Component {
public:
    // The rectangles that stay in the light, in the camera's view.
    void Rebuild(const std::vector<RectDefinition>& cutOuts);
    void SetActive(bool isActive) { m_container->SetActive(isActive); }
    void SetAlpha(float alpha);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    engine::TemplateLink m_maskObjectTemplate;
    engine::Ref<engine::Object> m_container;
    std::vector<engine::Ref<UIScreenMaskObject>> m_maskObjects;  // never fewer than were needed once
    std::vector<LinkedRect> m_pieces;
    engine::Inject<IScreenMaskingSystem> m_screenMaskingSystem;
    DESCRIBE(UIScreenMask, (engine::Component), m_maskObjectTemplate, m_container)
};

}  // namespace Velmora::UI
