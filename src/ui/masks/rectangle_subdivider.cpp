/*
 * Keeps the screen as a sorted list of columns, each with a sorted list of segments, and turns
 * them into pieces. AddRectangle cuts both lists at the edges of a rectangle and marks the
 * segments between. PopulateRectList joins neighbours of one kind within a column, and then, once
 * the pieces of all columns are there, compares them with those beside them to find the round
 * corners.
 */
#include "ui/masks/rectangle_subdivider.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "engine/scene/screen.h"

namespace Velmora::UI {

namespace {

// The tolerance grows with the numbers: 0.5 and 0.5000003 are one line, while 0 equals nothing but
// 0.
bool IsSame(float a, float b) { return std::abs(a - b) <= 1e-6f * std::max(std::abs(a), std::abs(b)); }

// Where a line at this position is or belongs.
template <class Lines>
auto FindLine(Lines& lines, float position) {
    // Needs lines in rising order; a new line inserted at the place it finds keeps that order.
    return std::find_if(lines.begin(), lines.end(), [position](const auto& line) {
        return IsSame(line.position, position) || line.position > position;
    });
}

using Pieces = std::span<LinkedRect>;

// Whether a column differs just below this height, where a piece beside it has its upper edge, or just above.
bool IsOtherKind(Pieces column, float y, bool isUpperEdge, bool mask) {
    // Far less than a pixel, yet more than what rounding makes of edges that are level.
    constexpr float k_hair = 1e-5f;
    const float inside = isUpperEdge ? y - k_hair : y + k_hair;
    for (const LinkedRect& piece : column) {
        if (inside >= piece.Rect.y && inside < piece.Rect.Max().y) return piece.Mask != mask;
    }
    // Beyond the outermost columns there is no piece, so corners there stay sharp.
    return false;
}

void RoundCorners(Pieces left, Pieces column, Pieces right) {
    for (std::size_t i = 0; i < column.size(); ++i) {
        LinkedRect& piece = column[i];
        const float low = piece.Rect.y, high = piece.Rect.Max().y;
        // A cut-out in the middle of the dark has dark above and beside it, so its corners are
        // round; the dark piece above it has dark beside it and stays sharp.
        if (i + 1 < column.size() && column[i + 1].Mask != piece.Mask) {
            piece.ShowNWCorner = IsOtherKind(left, high, true, piece.Mask);
            piece.ShowNECorner = IsOtherKind(right, high, true, piece.Mask);
        }
        if (i > 0 && column[i - 1].Mask != piece.Mask) {
            piece.ShowSWCorner = IsOtherKind(left, low, false, piece.Mask);
            piece.ShowSECorner = IsOtherKind(right, low, false, piece.Mask);
        }
    }
}

}  // namespace

engine::Vec2 RectangleSubdivider::CalculateCornerSize(float fraction) {
    return {fraction / engine::Screen::Aspect(), fraction};
}

void RectangleSubdivider::AddRectangle(const RectDefinition& definition) {
    const engine::Rect& rect = definition.Rect;
    // A line without extent would cut pieces in two for nothing.
    if (rect.width <= 0 || rect.height <= 0) return;
    // The left edge is cut first: a line inserted at the right leaves the left index valid, but
    // not the other way round. The same holds for bottom and top.
    const std::size_t left = CutAt(rect.x), right = CutAt(rect.Max().x);
    for (std::size_t i = left; i < right; ++i) {
        Column& column = m_columns[i];
        const std::size_t bottom = CutAt(column, rect.y), top = CutAt(column, rect.Max().y);
        for (std::size_t k = bottom; k < top; ++k) {
            column.segments[k].masked = definition.Mask;
            column.segments[k].cornerSize = CalculateCornerSize(definition.CornerFraction);
        }
    }
}

std::size_t RectangleSubdivider::CutAt(float x) {
    const auto line = FindLine(m_columns, x);
    const auto index = static_cast<std::size_t>(line - m_columns.begin());
    if (line != m_columns.end() && IsSame(line->position, x)) return index;
    // A copy of the column it splits, so the cut alone changes nothing: with columns at 0 and 1, a
    // cut at 0.4 adds a second one with the segments of the first. A column left of all others
    // starts undarkened.
    Column column = index > 0 ? m_columns[index - 1] : Column{x, {Segment{0}}};
    column.position = x;
    m_columns.insert(line, std::move(column));
    return index;
}

std::size_t RectangleSubdivider::CutAt(Column& column, float y) {
    const auto line = FindLine(column.segments, y);
    const auto index = static_cast<std::size_t>(line - column.segments.begin());
    if (line != column.segments.end() && IsSame(line->position, y)) return index;
    Segment segment = index > 0 ? column.segments[index - 1] : Segment{y};
    segment.position = y;
    column.segments.insert(line, segment);
    return index;
}

void RectangleSubdivider::PopulateRectList(std::vector<LinkedRect>& pieces) const {
    pieces.clear();
    std::vector<std::size_t> starts;
    for (std::size_t i = 0; i + 1 < m_columns.size(); ++i) {
        starts.push_back(pieces.size());
        AddPieces(m_columns[i], m_columns[i + 1].position, pieces);
    }
    starts.push_back(pieces.size());
    // These are views into the vector, so it must not grow from here on.
    const auto column = [&](std::size_t i) {
        return i + 1 < starts.size() ? Pieces(pieces).subspan(starts[i], starts[i + 1] - starts[i]) : Pieces();
    };
    for (std::size_t i = 0; i + 1 < starts.size(); ++i) {
        RoundCorners(i > 0 ? column(i - 1) : Pieces(), column(i), column(i + 1));
    }
}

void RectangleSubdivider::AddPieces(const Column& column, float right, std::vector<LinkedRect>& pieces) {
    const std::vector<Segment>& segments = column.segments;
    // What lies below the screen needs no piece.
    float bottom = 0;
    std::size_t first = 0;
    for (std::size_t i = 1; i < segments.size(); ++i) {
        const bool isLast = i + 1 == segments.size();
        // Dark at 0 and 0.3, cut out at 0.4, dark at 0.6 and an end at 1 give three pieces: 0 to
        // 0.4, 0.4 to 0.6 and 0.6 to 1. The last segment lends nothing but its position.
        if (segments[i].masked == segments[first].masked && !isLast) continue;
        if (segments[i].position > bottom) {
            pieces.push_back({engine::Rect::FromCorners({column.position, bottom}, {right, segments[i].position}),
                              segments[first].masked, segments[first].cornerSize});
            bottom = segments[i].position;
        }
        first = i;
    }
}

}  // namespace Velmora::UI
