/*
 * Turns clan data into forms for use in the game: the end of a ban as a DateTime, and a player's
 * request as one line of text.
 */
#include "backend/models/clan_models.h"

#include <fmt/format.h>

#include "backend/time/time_service.h"

namespace Velmora {

std::optional<DateTime> ClanDataModel::PlayerBanEndTime() const {
    // Tests for a missing value, not for zero: a 0 from the backend gives the start of 1970, not
    // none.
    if (!playerBanEndTime) return std::nullopt;
    return TimeService::EpochSecondsToDateTime(*playerBanEndTime);
}

std::string RequesterProfileDataModel::ToString() const {
    return fmt::format("data:{0}; flagged:{1}", engine::FormatJson(data, false), flagged ? "True" : "False");
}

// The profile's own text goes in parentheses, as in "requesterProfile:(data:...; flagged:False)",
// so its semicolons don't mix with those of the request.
std::string PlayerRequestDataModel::ToString() const {
    return fmt::format("clan:{0}; id:{1}; requester:{2}; requesterProfile:({3}); type:{4}", clan, id, requester,
                       requesterProfile.ToString(), type);
}

}  // namespace Velmora
