/*
 * Computes points and directions on a cubic curve, by its parameter or by length. Baking samples
 * the curve, adds up the distances and stores points that lie evenly along it; the baked functions
 * then interpolate between these.
 */
#include "ui/text/bezier_curve.h"

#include "engine/animation/easing.h"

namespace Velmora::UI {

REGISTER_COMPONENT(BezierCurve);

namespace {

constexpr float k_directionStep = 0.05f;

}  // namespace

engine::Vec2 BezierCurve::GetLineCoordinatesAtPosition(float parameter) const {
    return engine::CubicBezier(PointA, PointB, PointC, PointD, parameter);
}

engine::Vec2 BezierCurve::GetLineNormalAtPosition(float parameter) const {
    // The difference of two points, one step behind and one ahead: it points along the curve, not
    // across it.
    return (GetLineCoordinatesAtPosition(parameter + k_directionStep) -
            GetLineCoordinatesAtPosition(parameter - k_directionStep))
        .Normalized();
}

void BezierCurve::ResetCurve() {
    PointB = PointA;
    // Must precede the next line, which copies the levelled end.
    PointD.y = PointA.y;
    PointC = PointD;
}

void BezierCurve::BakeCurvePoints() {
    // At least one step, as the count is a divisor below.
    const int steps = std::max(BakingAccuracy, 1);
    std::vector<engine::Vec2> points(steps + 1);
    std::vector<float> lengths(steps + 1);  // from the start to each point
    points[0] = PointA;
    for (int i = 1; i <= steps; ++i) {
        points[i] = GetLineCoordinatesAtPosition(static_cast<float>(i) / static_cast<float>(steps));
        lengths[i] = lengths[i - 1] + (points[i] - points[i - 1]).Length();
    }
    m_length = lengths.back();

    // The loop leaves out the last entry, which thus stays exactly at PointD.
    m_bakedPoints.assign(steps + 1, PointD);
    // The wanted length grows with i, so the segment moves only forward. With lengths 0, 1, 4 and
    // two steps, i = 1 wants 2: segment 1, a third of the way along.
    for (int i = 0, segment = 0; i < steps; ++i) {
        const float wanted = m_length * static_cast<float>(i) / static_cast<float>(steps);
        while (segment < steps - 1 && lengths[segment + 1] < wanted) ++segment;
        const float span = lengths[segment + 1] - lengths[segment];
        // Points that coincide give a span of zero, which must not divide.
        const float part = span > 0 ? (wanted - lengths[segment]) / span : 0;
        m_bakedPoints[i] = engine::Lerp(points[segment], points[segment + 1], part);
    }
}

engine::Vec2 BezierCurve::GetBakedBalancedApproximateCoordinates(float part) const {
    if (m_bakedPoints.size() < 2) return PointA;
    if (part >= 1) return m_bakedPoints.back();
    if (part < 0) return m_bakedPoints[0] + (m_bakedPoints[1] - m_bakedPoints[0]).Normalized() * (part * m_length);
    // With 101 points, 0.255 gives 25.5: halfway between points 25 and 26. As part is below 1
    // here, index + 1 stays within the array.
    const float place = part * static_cast<float>(m_bakedPoints.size() - 1);
    const auto index = static_cast<std::size_t>(place);
    return engine::Lerp(m_bakedPoints[index], m_bakedPoints[index + 1], place - static_cast<float>(index));
}

engine::Vec2 BezierCurve::GetBakedApproximateLineNormal(float part) const {
    return (GetBakedBalancedApproximateCoordinates(part + k_directionStep) -
            GetBakedBalancedApproximateCoordinates(part - k_directionStep))
        .Normalized();
}

}  // namespace Velmora::UI
