/*
 * Keeps the list of cells and move types that are allowed, answers whether a move is on it, and
 * counts refused moves until the list is dropped.
 */
#include "match3/game/token_whitelist_system.h"

#include <string>

#include <boost/algorithm/string/predicate.hpp>
#include <boost/algorithm/string/split.hpp>

#include "board/model/parse_grid_indices.h"
#include "engine/base/frame_time.h"

namespace Velmora::MatchThree {

namespace {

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
    // Each addition gives the player his full patience again and makes HasGivenWay false.
    m_refusals = 0;
    std::vector<std::string> names;
    // Blanks are not trimmed: "Drag, Tap" yields " Tap", which matches no name and so becomes a
    // double tap.
    boost::split(names, moveTypes, [](char character) { return character == ','; });
    std::vector<MoveType> types;
    std::transform(names.begin(), names.end(), std::back_inserter(types), ParseMoveType);
    for (const Grid::GridIndex index : Grid::ParseGridIndices(gridIndices)) {
        std::erase_if(*m_whitelist, [&](const Item& item) { return item.index == index; });
        m_whitelist->push_back({index, types});
    }
}

void TokenWhitelistSystem::OnMoveRefused(Grid::GridIndex index) {
    // Whoever touches the right piece in the wrong way still follows.
    const bool isListed = m_whitelist && std::ranges::find(*m_whitelist, index, &Item::index) != m_whitelist->end();
    const double now = engine::Time::Now();
    // The time runs from the last refusal that counted. Refusals at 10.0, 10.3 and 10.7 seconds
    // count as two.
    if (!m_whitelist || isListed || now < m_lastRefusal + k_secondsOfAGesture) return;
    m_lastRefusal = now;
    // The count stays after clearing, which is how HasGivenWay still knows about it.
    if (++m_refusals >= k_patience) ClearWhitelist();
}

bool TokenWhitelistSystem::IsMoveAllowed(Grid::GridIndex index, MoveType moveType) const {
    // No list allows everything, whereas a list without cells allows nothing.
    if (!m_whitelist) return true;
    return std::any_of(m_whitelist->begin(), m_whitelist->end(), [&](const Item& item) {
        return item.index == index &&
               std::find(item.validMoveTypes.begin(), item.validMoveTypes.end(), moveType) != item.validMoveTypes.end();
    });
}

}  // namespace Velmora::MatchThree
