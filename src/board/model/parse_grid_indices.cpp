/*
 * Splits a text at its colons and parses each piece as two integers around a comma; a piece that
 * fails costs a warning, not the rest of the text.
 */
#include "board/model/parse_grid_indices.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include <fmt/format.h>

#include "core/utils/log_utils.h"

namespace Velmora::Grid {

namespace {

// The second number must end exactly where the piece ends: "3,4" passes, "3,4x" and "3" do not.
std::optional<GridIndex> ParseGridIndex(std::string_view text) {
    GridIndex index;
    const char* const end = text.data() + text.size();
    const auto x = std::from_chars(text.data(), end, index.x);
    if (x.ec != std::errc() || x.ptr == end || *x.ptr != ',') return std::nullopt;
    const auto y = std::from_chars(x.ptr + 1, end, index.y);
    if (y.ec != std::errc() || y.ptr != end) return std::nullopt;
    return index;
}

}  // namespace

std::vector<GridIndex> ParseGridIndices(std::string_view text) {
    std::vector<GridIndex> indices;
    while (!text.empty()) {
        const std::string_view piece = text.substr(0, text.find(':'));
        if (const auto index = ParseGridIndex(piece)) indices.push_back(*index);
        else LogUtils::WarningLog(fmt::format("malformed grid index {}", piece));
        // The last piece has no colon after it, so the step is capped at what is left.
        text.remove_prefix(std::min(piece.size() + 1, text.size()));
    }
    return indices;
}

}  // namespace Velmora::Grid
