/*
 * Slides tutorial widgets in from beyond the side of the view and out again. CreateWidget takes a
 * rectangle from the canvas's position data, works out a hidden place beside the camera's view and
 * gives both to the container, which ShowWidget and DismissWidget then ask to come or go.
 * CreateWidget has to come first: without a container the other two do nothing and drop their
 * callbacks.
 */
#include "ui/layout/tutorial_widgets.h"

#include <algorithm>

#include "engine/scene/layout.h"
#include "engine/scene/template.h"

namespace Velmora::UI {

REGISTER_COMPONENT(TutorialWidgetPositionData);
REGISTER_COMPONENT(ContainableUIComponent);
REGISTER_COMPONENT(UIContainerWidget);
REGISTER_COMPONENT(UIToObjectScaler);

// Null, with a warning, both when the position has no entry and when its entry is empty, so
// callers have to check.
engine::Object* TutorialWidgetPositionData::GetWidgetRectTransform(WidgetPosition position) const {
    const auto* found = m_widgetPositions.Find(position);
    if (found && *found) return found->Get();
    engine::Log::Warning("There is no position definition for {}", engine::EnumName(position));
    return nullptr;
}

engine::Vec2 TutorialWidgetPositionData::GetWidgetOffscreenPosition(const engine::Object& rectangle,
                                                                    SlideInDirection direction,
                                                                    const engine::Camera& camera) {
    const engine::Rect view = camera.WorldView(), own = rectangle.LocalRect();
    const engine::Vec2 place = rectangle.AnchoredPosition();
    // Moves the left edge of the rectangle to the right edge of the view. If that edge is at 500
    // in local units and the rectangle reaches from -100 to 100 at place 50, the result is 50 +
    // 500 + 100 = 650. The other case mirrors this with the right edge of the rectangle.
    if (direction == SlideInDirection::Right) return {place.x + rectangle.WorldToLocal(view.Max()).x - own.x, place.y};
    return {place.x + rectangle.WorldToLocal(view.Min()).x - own.Max().x, place.y};
}

WidgetPosition TutorialWidgetPositionData::ParseWidgetPosition(std::string_view text) {
    // Setting this bit makes upper and lower case ASCII letters equal.
    const auto isSame = [](char a, char b) { return (a | 0x20) == (b | 0x20); };
    // Walks the enum by number, so a position numbered after BottomRight would not be found. Text
    // that matches none ends as TopLeft.
    for (int i = 0; i <= static_cast<int>(WidgetPosition::BottomRight); ++i) {
        const auto position = static_cast<WidgetPosition>(i);
        const std::string_view name = engine::EnumName(position);
        if (std::equal(name.begin(), name.end(), text.begin(), text.end(), isSame)) return position;
    }
    return WidgetPosition::TopLeft;
}

void ContainableUIComponent::RebuildLayoutToFitContainer() { engine::Layouts::ArrangeNow(GetObject()); }

void UIContainerWidget::Initialise(const engine::Object& onScreen, engine::Vec2 offscreenPosition) {
    engine::Placement place = onScreen.Place();
    // The container takes over the whole placement except the depth, which stays its own.
    place.depth = GetObject().Place().depth;
    GetObject().SetPlace(place);
    m_onScreenAnchorPosition = place.position;
    m_offscreenAnchorPosition = offscreenPosition;
    Hide();
}

// A slide that is cut off by its canvas has arrived when the canvas comes back.
void UIContainerWidget::OnDisabled() {
    GetObject().SetAnchoredPosition(m_isComing ? m_onScreenAnchorPosition : m_offscreenAnchorPosition);
}

void UIContainerWidget::Stand(bool isThere) {
    StopRoutines();
    // Set before the object is switched off, because OnDisabled reads it to choose the position.
    m_isComing = isThere;
    GetObject().SetAnchoredPosition(isThere ? m_onScreenAnchorPosition : m_offscreenAnchorPosition);
    GetObject().SetActive(isThere);
}

void UIContainerWidget::StartSlide(bool isComing, Callback onComplete) {
    // Two slides at once would both write the position, so the running one ends first, and its
    // callback is not called.
    StopRoutines();
    m_isComing = isComing;
    GetObject().SetActive(true);
    StartRoutine(Slide(isComing, std::move(onComplete)));
}

// From wherever an interrupted slide has left it.
engine::Routine UIContainerWidget::Slide(bool isComing, Callback onComplete) {
    const engine::Vec2 from = GetObject().AnchoredPosition();
    const engine::Vec2 to = isComing ? m_onScreenAnchorPosition : m_offscreenAnchorPosition;
    for (float time = 0; time < introAnimationCurve.Duration(); time += engine::Time::Delta()) {
        // From -450 to 50, a curve value of 0.5 gives -200. A curve without duration skips the
        // loop and jumps to the end.
        GetObject().SetAnchoredPosition(from + (to - from) * introAnimationCurve.At(time));
        co_await engine::NextFrame();
    }
    // The loop stops before the curve's end is sampled, so the exact target is set here.
    GetObject().SetAnchoredPosition(to);
    // The callback may ask for the next slide, and end this one.
    const Callback callback = std::move(onComplete);
    // Switched off before the callback runs; afterwards it would hide a widget that the callback
    // has just called back in.
    if (!isComing) GetObject().SetActive(false);
    if (callback) callback();
}

// The container is a separate object on the canvas, so it has to be destroyed along with its
// controller.
UIWidgetController::~UIWidgetController() {
    if (m_container) m_container->GetObject().Destroy();
}

void UIWidgetController::CreateWidget(ContainableUIComponent* content, WidgetPosition position,
                                      SlideInDirection direction) {
    const auto* places = m_canvas ? m_canvas->Get<TutorialWidgetPositionData>() : nullptr;
    const engine::Object* rectangle = places ? places->GetWidgetRectTransform(position) : nullptr;
    const engine::Camera* camera = engine::Camera::Main();
    // Made once and then reused: a later call only moves it to the new place and gives it the new
    // content.
    if (!m_container) m_container = engine::Instantiate<UIContainerWidget>(k_templateResource, m_canvas);
    if (!rectangle || !camera || !m_container) return;
    m_container->Initialise(*rectangle,
                            TutorialWidgetPositionData::GetWidgetOffscreenPosition(*rectangle, direction, *camera));
    // Matches Initialise, which ends by hiding the container, so that the next ShowWidget takes
    // effect.
    m_displayed = false;
    if (!content) return;
    // The content needs its container before the layout can be fitted to it.
    content->SetContainer(m_container->GetObject());
    content->RebuildLayoutToFitContainer();
}

void UIWidgetController::ShowWidget(bool skipAnimation, UIContainerWidget::Callback onComplete) {
    // m_displayed tells what was asked for last, not whether a slide has arrived. A second call
    // while shown returns here without calling onComplete.
    if (!m_container || std::exchange(m_displayed, true)) return;
    // Arranged before it moves, so that the content does not change its layout on the way in.
    engine::Layouts::ArrangeNow(m_container->GetObject());
    if (!skipAnimation) return m_container->Enter(std::move(onComplete));
    m_container->Show();
    if (onComplete) onComplete();
}

void UIWidgetController::DismissWidget(bool skipAnimation, UIContainerWidget::Callback onComplete) {
    // The flag is set as soon as showing begins, so a widget can be dismissed while it is still
    // sliding in.
    if (!m_container || !std::exchange(m_displayed, false)) return;
    if (!skipAnimation) return m_container->Exit(std::move(onComplete));
    m_container->Hide();
    if (onComplete) onComplete();
}

void UIToObjectScaler::BuildLayout() {
    // Measures the container in units of ReferenceSize, which must not be zero: 300 with a
    // reference of 100 gives a scale of 3.
    if (Container) GetObject().SetScale(Container->Size() / ReferenceSize);
}

}  // namespace Velmora::UI
