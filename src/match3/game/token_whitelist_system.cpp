#include "match3/game/token_whitelist_system.h"

#include <charconv>
#include <string>

#include <fmt/format.h>
#include <boost/algorithm/string/predicate.hpp>
#include <boost/algorithm/string/split.hpp>

#include "core/utils/log_utils.h"

namespace Velmora::MatchThree {

namespace {

std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    boost::split(parts, text, [separator](char character) { return character == separator; });
    return parts;
}

std::optional<Grid::GridIndex> ParseGridIndex(std::string_view text) {
    Grid::GridIndex index;
    const char* const end = text.data() + text.size();
    const auto x = std::from_chars(text.data(), end, index.x);
    if (x.ec != std::errc() || x.ptr == end || *x.ptr != ',') return std::nullopt;
    const auto y = std::from_chars(x.ptr + 1, end, index.y);
    if (y.ec != std::errc() || y.ptr != end) return std::nullopt;
    return index;
}

// A name that is none counts as a double tap.
MoveType ParseMoveType(const std::string& name) {
    for (const MoveType type : {MoveType::DoubleTap, MoveType::Drag, MoveType::Tap}) {
        if (boost::iequals(name, engine::EnumName(type))) return type;
    }
    return MoveType::DoubleTap;
}

}  // namespace

void TokenWhitelistSystem::AddToWhitelist(std::string_view gridIndices, std::string_view moveTypes) {
    if (!m_whitelist) m_whitelist.emplace();
    std::vector<MoveType> types;
    for (const std::string& name : Split(moveTypes, ',')) types.push_back(ParseMoveType(name));
    for (const std::string& text : Split(gridIndices, ':')) {
        const auto index = ParseGridIndex(text);
        if (!index) {
            LogUtils::WarningLog(fmt::format("malformed grid index {}", text));
            continue;
        }
        std::erase_if(*m_whitelist, [&](const Item& item) { return item.index == *index; });
        m_whitelist->push_back({*index, types});
    }
}

bool TokenWhitelistSystem::IsMoveAllowed(Grid::GridIndex index, MoveType moveType) const {
    if (!m_whitelist) return true;
    return std::any_of(m_whitelist->begin(), m_whitelist->end(), [&](const Item& item) {
        return item.index == index &&
               std::find(item.validMoveTypes.begin(), item.validMoveTypes.end(), moveType) != item.validMoveTypes.end();
    });
}

}  // namespace Velmora::MatchThree
