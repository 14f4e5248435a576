/*
 * Measures how far a world point is from a convex touch shape. The points are kept relative to the
 * object and converted anew for each question, so the answers follow the object as it moves, turns
 * or scales. Box and Ellipse make such points from a rectangle, in order around it, which the
 * inside test relies on.
 */
#include "hidden_object/view/touch_collider.h"

#include <limits>

namespace Velmora::HiddenObject {

REGISTER_COMPONENT(TouchCollider);

using engine::Vec2;

namespace {

float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }

float SquaredDistanceToEdge(Vec2 point, Vec2 from, Vec2 to) {
    const Vec2 edge = to - from;
    const float length = Dot(edge, edge);
    // The length is squared here, which makes the quotient a share of the edge: for an edge from 0
    // to 10 and a point at 4, it is 40 / 100 = 0.4. An edge between equal points counts as that
    // point.
    const float along = length > 0 ? engine::Clamp01(Dot(point - from, edge) / length) : 0;
    const Vec2 way = point - (from + edge * along);
    return Dot(way, way);
}

}  // namespace

std::vector<Vec2> TouchCollider::Box(const engine::Rect& rect) {
    return {rect.Min(), {rect.Max().x, rect.y}, rect.Max(), {rect.x, rect.Max().y}};
}

std::vector<Vec2> TouchCollider::Ellipse(const engine::Rect& rect) {
    constexpr int k_corners = 16;
    std::vector<Vec2> points;
    for (int i = 0; i < k_corners; ++i) {
        const float angle = static_cast<float>(i) * 2 * 3.14159265f / k_corners;
        // Half the size is the radius on each axis: a rectangle of 40 by 20 gets corners up to 20
        // from the centre in x and 10 in y.
        points.push_back(rect.Center() + Vec2{std::cos(angle), std::sin(angle)} * rect.Size() / 2);
    }
    return points;
}

std::vector<Vec2> TouchCollider::WorldPoints() const {
    std::vector<Vec2> points;
    points.reserve(m_points.size());
    const engine::Affine& toWorld = GetObject().ToWorld();
    for (const Vec2 point : m_points) points.push_back(toWorld.Point(point));
    return points;
}

float TouchCollider::SquaredDistanceTo(Vec2 worldPoint) const {
    const std::vector<Vec2> points = WorldPoints();
    float nearest = std::numeric_limits<float>::max();
    // One or two points have no inside, so just the distance to their edges counts. Without points
    // the result is the largest float.
    bool isLeftOfAll = points.size() > 2, isRightOfAll = isLeftOfAll;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const Vec2 from = points[i], to = points[(i + 1) % points.size()];
        // The sign tells on which side of the edge the point lies. It is inside when no two edges
        // disagree; zero, a point on the edge's line, fits both sides.
        const float side = Cross(to - from, worldPoint - from);
        isLeftOfAll &= side >= 0;
        isRightOfAll &= side <= 0;
        nearest = std::min(nearest, SquaredDistanceToEdge(worldPoint, from, to));
    }
    // A mirrored object turns its shape the other way round.
    return isLeftOfAll || isRightOfAll ? 0 : nearest;
}

engine::Rect TouchCollider::Bounds() const {
    const std::vector<Vec2> points = WorldPoints();
    if (points.empty()) return {GetObject().WorldPosition().x, GetObject().WorldPosition().y, 0, 0};
    engine::Rect bounds{points.front().x, points.front().y, 0, 0};
    for (const Vec2 point : points) bounds = bounds.United({point.x, point.y, 0, 0});
    return bounds;
}

}  // namespace Velmora::HiddenObject
