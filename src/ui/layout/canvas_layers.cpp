/*
 * Gives canvases a common sorting layer and a number within it when they are created, taken from a
 * fixed table or from the component's own m_order.
 */
#include "ui/layout/canvas_layers.h"

namespace Velmora::UI {

REGISTER_COMPONENT(CanvasLayerApplicator);
REGISTER_COMPONENT(CanvasLayerOrderApplicator);

int CanvasLayerProvider::GetOrderInLayer(UILayers layer) {
    // The enum is not declared in this order, so its values can't serve as the numbers:
    // TutorialFinger is declared second but gets 4.
    switch (layer) {
        case UILayers::DefaultUI: return 0;
        case UILayers::ScreenMask: return 1;
        case UILayers::ScreenCovering: return 2;
        case UILayers::TutorialDialogues: return 3;
        case UILayers::TutorialFinger: return 4;
        case UILayers::TutorialScreenText: return 5;
        case UILayers::TutorialArrow:
        case UILayers::OverlayUI: return 6;
    }
    return 0;
}

void CanvasLayerApplicator::OnCreated() {
    if (!m_canvas) m_canvas = Get<engine::Canvas>();
    if (!m_canvas) return;
    m_canvas->SetLayer(CanvasLayerProvider::k_sortingLayer);
    m_canvas->SetOrder(CanvasLayerProvider::GetOrderInLayer(m_layer));
}

void CanvasLayerOrderApplicator::OnCreated() {
    // The base finds the canvas and sets the table's order, so it has to run before m_order
    // replaces that.
    CanvasLayerApplicator::OnCreated();
    if (m_canvas) m_canvas->SetOrder(m_order);
}

}  // namespace Velmora::UI
