#pragma once

#include <functional>
#include <string_view>

#include "engine/animation/curve.h"
#include "engine/base/ordered_map.h"
#include "engine/scene/camera.h"

namespace Velmora::UI {

// Where on the screen a tutorial speaks.
enum class WidgetPosition {
    TopLeft,
    TopCentre,
    TopRight,
    MiddleLeft,
    MiddleCentre,
    MiddleRight,
    BottomLeft,
    BottomCentre,
    BottomRight,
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
    // Where a widget with that rectangle stands just beyond the edge of the screen.
    static engine::Vec2 GetWidgetOffscreenPosition(const engine::Object& rectangle, SlideInDirection direction,
                                                   const engine::Camera& camera);
    // In any case of letters; top left when the text names no place.
    static WidgetPosition ParseWidgetPosition(std::string_view text);

private:
    engine::OrderedMap<WidgetPosition, engine::Ref<engine::Object>> m_widgetPositions;
    DESCRIBE(TutorialWidgetPositionData, (engine::Component), m_widgetPositions)
};

// Base of what a container widget can show, such as the words of a character.
class ContainableUIComponent : public engine::Component {
public:
    virtual void SetContainer(engine::Object& container) { GetObject().SetParent(&container); }
    virtual void RebuildLayoutToFitContainer();
    DESCRIBE(ContainableUIComponent, (engine::Component))
};

// The box that slides tutorial content onto the screen and off it.
class UIContainerWidget : public engine::Component {
public:
    using Callback = std::function<void()>;

    // Takes the size and place of the rectangle, and stands out of sight.
    void Initialise(const engine::Object& onScreen, engine::Vec2 offscreenPosition);
    // A callback never comes when something else is asked of the widget before its end.
    void Enter(Callback onComplete = {}) { StartSlide(true, std::move(onComplete)); }
    void Exit(Callback onComplete = {}) { StartSlide(false, std::move(onComplete)); }
    void Show() { Stand(true); }
    void Hide() { Stand(false); }

protected:
    void OnDisabled() override;

private:
    void StartSlide(bool isComing, Callback onComplete);
    engine::Routine Slide(bool isComing, Callback onComplete);
    void Stand(bool isThere);

    engine::Curve introAnimationCurve = engine::Curve::Easing(engine::Ease::EaseOutCubic);  // from 0 to 1
    engine::Vec2 m_offscreenAnchorPosition;
    engine::Vec2 m_onScreenAnchorPosition;
    bool m_isComing = false;  // or there
    DESCRIBE(UIContainerWidget, (engine::Component), introAnimationCurve)
};

// Shows one piece of content at a time on the tutorial canvas, in a container that all of them share.
class UIWidgetController {
public:
    static constexpr const char* k_templateResource = "Prefabs/Tutorial/Templates/Core/Widget";

    explicit UIWidgetController(engine::Object& canvas) : m_canvas(&canvas) {}
    ~UIWidgetController();
    UIWidgetController(const UIWidgetController&) = delete;
    UIWidgetController& operator=(const UIWidgetController&) = delete;

    // Out of sight until it is shown.
    void CreateWidget(ContainableUIComponent* content, WidgetPosition position, SlideInDirection direction);
    void ShowWidget(bool skipAnimation, UIContainerWidget::Callback onComplete = {});
    void DismissWidget(bool skipAnimation, UIContainerWidget::Callback onComplete = {});

private:
    engine::Ref<engine::Object> m_canvas;
    engine::Ref<UIContainerWidget> m_container;
    bool m_displayed = false;
};

// Scales something that is no part of the interface with the box it stands in.
class UIToObjectScaler : public engine::Component {
public:
    void BuildLayout();

private:
    engine::Ref<engine::Object> Container;
    engine::Vec2 ReferenceSize{1, 1};  // of the box at which the object has its own size
    DESCRIBE(UIToObjectScaler, (engine::Component), Container, ReferenceSize, BuildLayout)
};

}  // namespace Velmora::UI
