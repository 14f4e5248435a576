#pragma once

#include <vector>

#include "core/finder/object_position_provider.h"

namespace Velmora::UI {

// One piece of a screen that is partly darkened, in the camera's view. A corner is round where both pieces that meet it
// from outside are of the other kind.
struct LinkedRect {
    engine::Rect Rect;
    bool Mask = false;  // darkened, else cut out
    engine::Vec2 CornerSize;
    bool ShowNWCorner = false, ShowNECorner = false, ShowSWCorner = false, ShowSECorner = false;
};

// Cuts the screen into upright pieces, each wholly darkened or wholly cut out, from rectangles that may overlap: the
// last one added wins.
class RectangleSubdivider {
public:
    void AddRectangle(const RectDefinition& definition);
    // Column by column from the left, each from the bottom.
    void PopulateRectList(std::vector<LinkedRect>& pieces) const;

    // Square on the screen, whatever its shape. The fraction is one of the screen's height.
    static engine::Vec2 CalculateCornerSize(float fraction);

private:
    struct Segment {
        float position;  // its bottom; it ends at the next one's
        bool masked = false;
        engine::Vec2 cornerSize;
    };
    struct Column {
        float position;  // its left; it ends at the next one's
        std::vector<Segment> segments;
    };
    std::size_t CutAt(float x);
    static std::size_t CutAt(Column& column, float y);
    static void AddPieces(const Column& column, float right, std::vector<LinkedRect>& pieces);

    std::vector<Column> m_columns;
};

}  // namespace Velmora::UI
