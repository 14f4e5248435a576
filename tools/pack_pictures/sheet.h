#pragma once

#include <vector>

// A picture's place on one of several sheets, in pixels from the top left.
struct Place {
    int sheet = 0, x = 0, y = 0;
};
struct SheetSize {
    int width = 0, height = 0;
};

// Puts boxes side by side in rows, the tallest first, on a sheet as small as it gets, or on several when one is too
// small. `boxes` are their sizes; the places come back in the same order.
std::vector<SheetSize> Arrange(const std::vector<SheetSize>& boxes, int largest, std::vector<Place>& places);
