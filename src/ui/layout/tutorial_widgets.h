#pragma once

#include <string>
#include <string_view>

#include "engine/animation/curve.h"
#include "engine/base/ordered_map.h"
#include "engine/scene/camera.h"
#include "ui/tweaks/animated_ui_component.h"

namespace Velmora::UI {

// Where on the screen a tutorial speaks.
enum class WidgetPosition {
    TopLeft, TopCentre, TopRight, MiddleLeft, MiddleCentre, MiddleRight, BottomLeft, BottomCentre, BottomRight,
};
DESCRIBE_ENUM(WidgetPosition, TopLeft, TopCentre, TopRight, MiddleLeft, MiddleCentre, MiddleRight, BottomLeft,
              BottomCentre, BottomRight)
// The side of the screen that a widget comes from.
enum class SlideInDirection { Left, Right };
DESCRIBE_ENUM(SlideInDirection, Left, Right)

// Gives the named places of the tutorial canvas their rectangles, which are parts of it.
class TutorialWidgetPositionData : public engine::Component {
public:
    // None, with a warning, when the canvas has no such place.
    engine::Object* GetWidgetRectTransform(WidgetPosition position) const;
    // Where a widget of that place stands just beyond the edge of the screen.
    engine::Vec2 GetWidgetOffscreenPosition(WidgetPosition position, SlideInDirection direction,
                                            const engine::Camera& camera) const;
    // In any case of letters; top left when the text names no place.
    static WidgetPosition ParseWidgetPosition(std::string_view text);

private:
    engine::OrderedMap<std::string, engine::Ref<engine::Object>> m_widgetPositions;  // by the names above
    DESCRIBE(TutorialWidgetPositionData, (engine::Component), m_widgetPositions)
};

// Something that a container shows, such as what a character says.
class ContainableUIComponent : public engine::Component {
public:
    virtual void SetContainer(engine::Object& container) { GetObject().SetParent(&container); }
    virtual void RebuildLayoutToFitContainer();
    DESCRIBE(ContainableUIComponent, (engine::Component))
};

// The box that brings tutorial content onto the screen.
class UIContainerWidget : public AnimatedUIComponent {
public:
    // Takes the size and place of the rectangle.
    void Initialise(const engine::Object& onScreen, engine::Vec2 offscreenPosition);
    void SetPosition(engine::Vec2 position) { GetObject().SetAnchoredPosition(position); }
    void Enter() override;
    void Exit() override;
    void Hide() override;
    void Show() override;

protected:
    void OnDisabled() override;

private:
    engine::Routine Slide(engine::Vec2 from, engine::Vec2 to, bool isGoing);
    void Place(engine::Vec2 position, bool isSeen);

    engine::Curve introAnimationCurve = engine::Curve::Easing(engine::Ease::EaseOutCubic);
    engine::Vec2 m_offscreenAnchorPosition;
    engine::Vec2 m_onScreenAnchorPosition;
    bool m_isSeen = false;
    DESCRIBE(UIContainerWidget, (AnimatedUIComponent), introAnimationCurve)
};
