#pragma once

#include <string>

#include "engine/scene/drawable.h"

namespace Velmora::UI {

// What lies over the screens themselves, and their popups.
enum class UILayers {
    DefaultUI,
    TutorialFinger,
    TutorialDialogues,
    ScreenMask,
    TutorialScreenText,
    ScreenCovering,
    TutorialArrow,
    OverlayUI,
};
DESCRIBE_ENUM(UILayers, DefaultUI, TutorialFinger, TutorialDialogues, ScreenMask, TutorialScreenText, ScreenCovering,
              TutorialArrow, OverlayUI)

// Knows the one order of all canvases that cover a screen, so that each needs only its name.
class CanvasLayerProvider {
public:
    static constexpr const char* k_sortingLayer = "Overlay";
    static int GetOrderInLayer(UILayers layer);
};

// Puts its canvas into that order.
class CanvasLayerApplicator : public engine::Component {
protected:
    void OnCreated() override;
    engine::Ref<engine::Canvas> m_canvas;

private:
    UILayers m_layer = UILayers::DefaultUI;
    DESCRIBE(CanvasLayerApplicator, (engine::Component), m_canvas, m_layer)
};

// Puts its canvas at a place of its own among the same ones.
class CanvasLayerOrderApplicator : public CanvasLayerApplicator {
protected:
    void OnCreated() override;

private:
    int m_order = 0;
    DESCRIBE(CanvasLayerOrderApplicator, (CanvasLayerApplicator), m_order)
};

}  // namespace Velmora::UI
