#pragma once

#include <vector>

#include "engine/scene/component.h"

namespace Velmora::UI {

// A curve between two points, bent by two more, in the space of its object. Once baked, it can be walked in even steps.
class BezierCurve : public engine::Component {
public:
    engine::Vec2 PointA, PointB, PointC, PointD;

    // At the curve's own parameter, which runs faster where the bending points pull. Goes on beyond 0 and 1.
    engine::Vec2 GetLineCoordinatesAtPosition(float parameter) const;
    // The direction in which the curve runs there.
    engine::Vec2 GetLineNormalAtPosition(float parameter) const;
    // Makes it a level line.
    void ResetCurve();

    // Measures the curve; needed after its points were moved, before the two functions below.
    void BakeCurvePoints();
    float BakedCurveLength() const { return m_length; }
    // At a part of its length: 0.5 is halfway. Before the start it runs straight on; behind the end it stays there.
    engine::Vec2 GetBakedBalancedApproximateCoordinates(float part) const;
    engine::Vec2 GetBakedApproximateLineNormal(float part) const;

private:
    int BakingAccuracy = 100;  // steps
    std::vector<engine::Vec2> m_bakedPoints;
    float m_length = 0;
    DESCRIBE(BezierCurve, (engine::Component), PointA, PointB, PointC, PointD, BakingAccuracy)
};

}  // namespace Velmora::UI
