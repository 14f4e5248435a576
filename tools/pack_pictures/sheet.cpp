/*
 * Packs boxes into rows by trying many sheet widths and keeping the best layout. Arrange sorts the
 * boxes once and has ArrangeInRows lay them out anew for each width.
 */
#include "sheet.h"

#include <algorithm>
#include <cstddef>
#include <numeric>

static std::vector<SheetSize> ArrangeInRows(const std::vector<SheetSize>& boxes, const std::vector<std::size_t>& order,
                                            int width, int largest, std::vector<Place>& places) {
    std::vector<SheetSize> sheets{{0, 0}};
    int x = 0, y = 0, rowHeight = 0;
    for (const std::size_t i : order) {
        if (x + boxes[i].width > width) {
            x = 0;
            y += rowHeight;
            rowHeight = 0;
        }
        // Checked after the row break, because only then is y final.
        if (y + boxes[i].height > largest) {
            sheets.push_back({0, 0});
            x = y = rowHeight = 0;
        }
        places[i] = {static_cast<int>(sheets.size()) - 1, x, y};
        x += boxes[i].width;
        rowHeight = std::max(rowHeight, boxes[i].height);
        // The sheet grows only to what is used: boxes of 30 x 20 and 30 x 10 at width 50 take two
        // rows and give 30 x 30.
        sheets.back() = {std::max(sheets.back().width, x), std::max(sheets.back().height, y + rowHeight)};
    }
    return sheets;
}

std::vector<SheetSize> Arrange(const std::vector<SheetSize>& boxes, int largest, std::vector<Place>& places) {
    std::vector<std::size_t> order(boxes.size());
    std::iota(order.begin(), order.end(), std::size_t{0});
    // Stable, so boxes of equal height keep their order and the same input gives the same layout.
    std::stable_sort(order.begin(), order.end(),
                     [&](std::size_t a, std::size_t b) { return boxes[a].height > boxes[b].height; });
    int widest = 0;
    for (const SheetSize& box : boxes) widest = std::max(widest, box.width);

    places.resize(boxes.size());
    std::vector<SheetSize> best;
    // Separate from `places`, which must keep the best layout while later widths are tried.
    std::vector<Place> tried(boxes.size());
    long bestArea = 0;
    for (int width = std::min(widest, largest); width <= largest; width += 64) {
        const auto sheets = ArrangeInRows(boxes, order, width, largest, tried);
        long area = 0;
        for (const SheetSize& sheet : sheets) area += static_cast<long>(sheet.width) * sheet.height;
        // Fewer sheets win first; the area decides only between equal counts.
        const bool isBetter =
            best.empty() || sheets.size() < best.size() || (sheets.size() == best.size() && area < bestArea);
        if (!isBetter) continue;
        best = sheets;
        bestArea = area;
        places = tried;
    }
    return best;
}
