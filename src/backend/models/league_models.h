/*
 * Describes two answers about leagues: the period in which a league runs, and the player's
 * standing in a team. Both build on BaseResponse and state in k_wire which fields must be present.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "backend/transport/responses.h"
#include "backend/transport/wire_record.h"

namespace Velmora {

struct LeagueResponse : BaseResponse {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.teams.league.v2+json";
    static constexpr WireRules k_wire{.required = "*"};

    std::string startAt, endAt;
    std::vector<GenericLink> links;
    DESCRIBE(LeagueResponse, (BaseResponse), startAt, endAt, links)
};
struct MyTeamResponse : BaseResponse {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.teams.team.v2+json";
    // The optional list makes exceptions to the "*" by field name, so renaming either member means
    // changing this text too.
    static constexpr WireRules k_wire{.required = "*", .optional = "playerRank participantsAtStartNumber"};

    std::optional<int> playerRank, participantsAtStartNumber;
    std::vector<GenericLink> links;
    DESCRIBE(MyTeamResponse, (BaseResponse), playerRank, participantsAtStartNumber, links)
};

}  // namespace Velmora
