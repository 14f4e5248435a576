#pragma once

#include "engine/scene/component.h"

namespace Velmora {

// Gives the cells of a grid the size at which a row, or a column, just fills its rectangle.
class AdjustGridLayoutCellSize : public engine::Component {
public:
    enum class Axis { X, Y };
    DESCRIBE_NESTED_ENUM(Axis, X, Y)
    enum class RatioMode { Free, Fixed };
    DESCRIBE_NESTED_ENUM(RatioMode, Free, Fixed)

    void Adjust();

protected:
    void OnStart() override { Adjust(); }
    void OnResized() override { Adjust(); }

private:
    bool m_useParentDimensions = false;
    Axis m_expand = Axis::X;
    RatioMode m_ratioMode = RatioMode::Free;
    float m_cellRatio = 1;  // the other side, for each unit of the expanded one
    DESCRIBE(AdjustGridLayoutCellSize, (engine::Component), m_useParentDimensions, m_expand, m_ratioMode, m_cellRatio)
};

}  // namespace Velmora
