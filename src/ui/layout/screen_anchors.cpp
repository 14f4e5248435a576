/*
 * Ties objects to the canvas or the screen instead of their direct parent. CanvasAnchorMono does
 * so when its layout is forced. The handler's Refresh, run each frame if asked to, compares the
 * area and screen size with the last ones and moves the panels' anchors only on a change.
 */
#include "ui/layout/screen_anchors.h"

#include "engine/scene/screen.h"

namespace Velmora::UI {

REGISTER_COMPONENT(CanvasAnchorMono);
REGISTER_COMPONENT(ScreenSafeAreaHandler);

void CanvasAnchorMono::ForceUpdate() {
    const auto* canvas = GetObject().GetInParents<engine::Canvas>();
    if (!canvas) return;
    GetObject().SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    const engine::Rect view = canvas->GetObject().WorldBounds();
    // Pivots outside 0 to 1 are clamped to the edge. In a view from -4 to 4 a pivot of 0.75 lands
    // at 2.
    const engine::Vec2 point{engine::Clamp01(ScreenPivot.x), engine::Clamp01(ScreenPivot.y)};
    GetObject().SetWorldPosition({view.Min() + view.Size() * point, GetObject().WorldPosition().z});
}

void ScreenSafeAreaHandler::Update() {
    if (m_updateEachFrame) Refresh();
}

engine::Rect ScreenSafeAreaHandler::AreaFor(SafeAreaType type, engine::Rect safeArea, engine::Vec2 screen) {
    // The other axis takes the full screen, so a notch there is ignored.
    if (type == SafeAreaType::HorizontalOnly) return {safeArea.x, 0, safeArea.width, screen.y};
    if (type == SafeAreaType::VerticalOnly) return {0, safeArea.y, screen.x, safeArea.height};
    return safeArea;
}

void ScreenSafeAreaHandler::Refresh() {
    const engine::Vec2 screen = engine::Screen::Size();
    const engine::Rect area = AreaFor(m_safeAreaType, engine::Screen::SafeArea(), screen);
    // The same area is another part of a screen that was resized.
    if (area == m_lastSafeArea && screen == m_lastScreen) return;
    ApplySafeArea(area);
    m_lastSafeArea = area;
    m_lastScreen = screen;
}

void ScreenSafeAreaHandler::ApplySafeArea(const engine::Rect& pixels) {
    const engine::Vec2 screen = engine::Screen::Size();
    for (const auto& panel : panels) {
        // Turns pixels into fractions of the screen: 100 to 1900 of 2000 become anchors at 0.05
        // and 0.95.
        if (panel) panel->SetAnchors(pixels.Min() / screen, pixels.Max() / screen);
    }
}

}  // namespace Velmora::UI
