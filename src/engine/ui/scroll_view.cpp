/*
 * Moves a content object inside the rectangle of its view by drag, wheel and swing, and brings it
 * back from beyond its ends. Touch and wheel handlers mostly record what is wanted; LateUpdate
 * turns it into speed or movement, then tells listeners and the bar if anything changed. All
 * movement passes through Move, which drops the axes that don't scroll. Excess measures how far
 * the content is out of place, and subtracting it puts the content right.
 */
#include "engine/ui/scroll_view.h"

#include <cmath>

#include "engine/base/frame_time.h"
#include "engine/scene/drawable.h"
#include "engine/scene/object.h"

namespace engine {

REGISTER_COMPONENT(ScrollView);

namespace {

constexpr float k_speedLeftAfterSecond = 0.12f;
constexpr float k_slowest = 12;     // units a second; below, the content rests
constexpr float k_returnRate = 12;  // how fast the content comes back from beyond its ends
constexpr float k_wheelWay = 130;   // for one notch
constexpr float k_wheelRate = 16;
constexpr float k_stretchable = 0.35f;  // how far beyond its end it can be pulled, as a part of the view

// How far the content lies beyond its end: 0 between the ends. What fits into the view belongs where its pivot says.
float Excess(float contentLow, float contentSize, float viewLow, float viewSize, float pivot) {
    // Content that fits has one resting place: size 60 in a view of 100 from 0, with pivot 1,
    // rests at 40. Lying at 50, it has an excess of 10.
    if (contentSize <= viewSize) return contentLow + pivot * contentSize - (viewLow + pivot * viewSize);
    // With a view from 0 to 100 and content 300 long, a low edge at 20 gives 20, and one at -230
    // gives 70 - 100 = -30. Content longer than the view can't pass both ends at once, so one term
    // is 0.
    return std::max(0.0f, contentLow - viewLow) + std::min(0.0f, contentLow + contentSize - viewLow - viewSize);
}

Vec2 ExcessOf(const Rect& content, const Rect& view, Vec2 pivot) {
    return {Excess(content.x, content.width, view.x, view.width, pivot.x),
            Excess(content.y, content.height, view.y, view.height, pivot.y)};
}

float PartBefore(float contentLow, float contentSize, float viewLow, float viewSize) {
    const float hidden = contentSize - viewSize;
    // 0 shows the left or bottom end, 1 the right or top. Content that fits gives 0 and avoids a
    // division by zero.
    return hidden > 0 ? (viewLow - contentLow) / hidden : 0;
}

}  // namespace

void ScrollView::OnCreated() {
    // The gaps between the rows can be grabbed, too.
    if (Drawable* ground = Get<Drawable>()) ground->SetTakesTouches(true);
}

void ScrollView::OnDisabled() {
    m_isDragged = false;
    StopMovement();
}

// In the space of the view.
Rect ScrollView::ContentRect() const {
    const Placement& place = m_content->Place();
    // Bounds include the content's own scale and rotation, so the ends are right for scaled
    // content, too.
    return Affine::From(m_content->LocalPosition().XY(), place.rotation, place.scale).BoundsOf(m_content->LocalRect());
}

void ScrollView::Move(Vec2 way) {
    if (!m_horizontal) way.x = 0;
    if (!m_vertical) way.y = 0;
    if (way != Vec2{}) m_content->SetAnchoredPosition(m_content->AnchoredPosition() + way);
}

Vec2 ScrollView::NormalizedPosition() const {
    if (!m_content) return {};
    const Rect content = ContentRect(), view = GetObject().LocalRect();
    return {PartBefore(content.x, content.width, view.x, view.width),
            PartBefore(content.y, content.height, view.y, view.height)};
}

void ScrollView::SetNormalizedPosition(Vec2 position) {
    if (!m_content) return;
    const Rect content = ContentRect(), view = GetObject().LocalRect();
    const Vec2 hidden{std::max(0.0f, content.width - view.width), std::max(0.0f, content.height - view.height)};
    StopMovement();
    // Content 300 long in a view of 100 hides 200; going from 0.5 to 0 moves it by 0.5 * 200 =
    // 100. Where nothing is hidden the factor is 0 and the content stays.
    Move((NormalizedPosition() - position) * hidden);
}

void ScrollView::StopMovement() { m_velocity = m_wheelWay = {}; }

void ScrollView::SetScrollable(bool isScrollable) {
    m_scrollable = isScrollable;
    if (isScrollable) return;
    m_isDragged = false;
    StopMovement();
}

void ScrollView::OnTouchDown(Vec2) { StopMovement(); }

void ScrollView::OnDragBegan(Vec2) {
    if (!TakesDrags()) return;
    m_isDragged = true;
    StopMovement();
}

void ScrollView::OnDragged(Vec2, Vec2 delta) {
    if (!m_isDragged || !m_content) return;
    // Drags are turned into the view's own units; a view scaled to 0 has none, and dividing would
    // give infinite steps.
    const Vec2 scale = GetObject().WorldScale();
    if (scale.x == 0 || scale.y == 0) return;
    Vec2 way = delta / scale;
    const Rect view = GetObject().LocalRect();
    const Vec2 excess = ExcessOf(ContentRect(), view, m_content->Place().pivot);
    // The further it is pulled beyond its end, the harder it goes.
    const auto resist = [](float& step, float beyond, float size) {
        // Only steps that lead further out are slowed. In a view of 400 the limit is 140, so 70
        // beyond the end halves a step, and from 140 on nothing moves.
        if (beyond * step > 0) step *= std::max(0.0f, 1 - std::abs(beyond) / (size * k_stretchable));
    };
    if (m_movement == Movement::Bounce) {
        resist(way.x, excess.x, view.width);
        resist(way.y, excess.y, view.height);
    }
    Move(way);
    if (m_movement == Movement::Stop) Move(-ExcessOf(ContentRect(), view, m_content->Place().pivot));
    // Several drags may arrive in one frame, so their ways are summed until LateUpdate makes a
    // speed of them.
    m_draggedWay += way;
}

void ScrollView::OnDragEnded(Vec2) {
    m_isDragged = false;
    if (!m_hasInertia) m_velocity = {};
}

void ScrollView::OnWheel(float notches) {
    // The way is stored and used up by RollWheel. One notch up takes 130 from y, so the content
    // sinks and shows what lies above.
    if (m_vertical) m_wheelWay.y -= notches * k_wheelWay;
    else m_wheelWay.x += notches * k_wheelWay;
    m_velocity = {};
}

void ScrollView::LateUpdate() {
    if (!m_content) return;
    const float seconds = Time::UnscaledDelta();
    // At 60 frames a second the newest speed weighs 12 / 60 = 0.2. A frame without time is
    // skipped, as it would divide by zero.
    if (m_isDragged && seconds > 0) {
        // Smoothed over a few frames, since fingers tremble; one that rests before it lifts gives no swing.
        m_velocity = Lerp(m_velocity, m_draggedWay / seconds, std::min(1.0f, 12 * seconds));
    } else if (!m_isDragged) {
        RollWheel(seconds);
        Swing(seconds);
    }
    m_draggedWay = {};
    TellChange();
}

void ScrollView::RollWheel(float seconds) {
    if (m_wheelWay == Vec2{}) return;
    // Covers a share of the remaining way that depends on time and not on frame rate: 0.05 seconds
    // take 1 - exp(-0.8), about 55 percent. The last unit goes in one step, or the way would never
    // quite end.
    const Vec2 step = m_wheelWay.Length() < 1 ? m_wheelWay : m_wheelWay * (1 - std::exp(-k_wheelRate * seconds));
    m_wheelWay = m_wheelWay - step;
    Move(step);
    if (m_movement == Movement::Free) return;
    const Vec2 excess = ExcessOf(ContentRect(), GetObject().LocalRect(), m_content->Place().pivot);
    if (excess.x != 0 || excess.y != 0) Move(-excess);
}

void ScrollView::Swing(float seconds) {
    if (m_velocity != Vec2{}) {
        Move(m_velocity * seconds);
        // The power makes slowing independent of the frame rate: after a whole second 12 percent
        // of the speed is left, however many frames it had.
        m_velocity *= std::pow(k_speedLeftAfterSecond, seconds);
        if (m_velocity.Length() < k_slowest) m_velocity = {};
    }
    if (m_movement == Movement::Free) return;
    Vec2 excess = ExcessOf(ContentRect(), GetObject().LocalRect(), m_content->Place().pivot);
    // An axis that doesn't scroll can't be put right by Move; left in, its excess would keep this
    // step running and spoil the isNear test.
    if (!m_horizontal) excess.x = 0;
    if (!m_vertical) excess.y = 0;
    if (excess == Vec2{}) return;
    // A swing that runs into the end is caught soon.
    const float braked = std::exp(-k_returnRate * seconds);
    if (excess.x != 0) m_velocity.x *= braked;
    if (excess.y != 0) m_velocity.y *= braked;
    const bool isNear = excess.Length() < 0.5f;
    // Bouncing content covers a part of the way back in each frame, and the last half unit at
    // once, so that it really arrives. Stop goes back in a single step.
    Move(-excess * (m_movement == Movement::Stop || isNear ? 1 : 1 - braked));
}

void ScrollView::TellChange() {
    const Rect content = ContentRect();
    const Vec2 size = GetObject().Size();
    // Compares results instead of watching causes, so a resized view or content is noticed just
    // like a scroll.
    if (content == m_toldContent && size == m_toldSize) return;
    // Remembered before the listeners run, so if one of them moves the content, the next frame
    // tells that as a new change.
    m_toldContent = content;
    m_toldSize = size;
    ShowBar();
    const Vec2 position = NormalizedPosition();
    // A listener may destroy this view, so its members are touched again only if the reference
    // still holds.
    const Ref<ScrollView> self = this;
    m_changeEvent.Raise(position);
    if (self && !m_onChange.IsEmpty()) m_onChange.Run(GetObject(), ToJson(position));
}

void ScrollView::ShowBar() {
    if (!m_bar) return;
    const Vec2 content = ContentRect().Size(), view = GetObject().Size();
    const int axis = m_vertical ? 1 : 0;
    // The bar is as long as the visible part: a view of 200 over content of 800 gives 0.25. The
    // lower bound of 1 avoids dividing by zero.
    const float part = axis ? view.y / std::max(1.0f, content.y) : view.x / std::max(1.0f, content.x);
    m_bar->SetActive(part < 1);
    if (part >= 1) return;
    const Vec2 position = NormalizedPosition();
    // The bar travels over what it leaves free: at position 0.5 with part 0.25 it reaches from
    // 0.375 to 0.625. Clamping keeps it on its track while the content is pulled beyond an end.
    const float low = Clamp01(axis ? position.y : position.x) * (1 - part);
    const Placement& place = m_bar->Place();
    if (axis) m_bar->SetAnchors({place.anchorMin.x, low}, {place.anchorMax.x, low + part});
    else m_bar->SetAnchors({low, place.anchorMin.y}, {low + part, place.anchorMax.y});
}

}  // namespace engine
