#pragma once

#include <vector>

#include "engine/scene/drawable.h"
#include "ui/layout/fitting_components.h"

namespace Velmora::UI {

// Holds its object at a point of the whole canvas, however deep it lies in other parts.
class CanvasAnchorMono : public ManualLayout {
public:
    void ForceUpdate() override;

private:
    engine::Vec2 ScreenPivot;  // 0, 0 lower left to 1, 1
    DESCRIBE(CanvasAnchorMono, (ManualLayout), ScreenPivot)
};

// Keeps panels away from notches and round corners of the screen.
class ScreenSafeAreaHandler : public engine::Component {
public:
    enum class SafeAreaType { Full, HorizontalOnly, VerticalOnly };
    DESCRIBE_NESTED_ENUM(SafeAreaType, Full, HorizontalOnly, VerticalOnly)

    void Refresh();
    void ApplySafeArea(const engine::Rect& pixels);
    // The part of a screen that counts for a kind of panel.
    static engine::Rect AreaFor(SafeAreaType type, engine::Rect safeArea, engine::Vec2 screen);

protected:
    void OnCreated() override { Refresh(); }
    void Update() override;

private:
    bool m_updateEachFrame = true;
    std::vector<engine::Ref<engine::Object>> panels;  // in something that fills the screen
    SafeAreaType m_safeAreaType = SafeAreaType::Full;
    engine::Rect m_lastSafeArea;
    engine::Vec2 m_lastScreen;
    DESCRIBE(ScreenSafeAreaHandler, (engine::Component), m_updateEachFrame, panels, m_safeAreaType)
};

}  // namespace Velmora::UI
