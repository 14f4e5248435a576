#pragma once

#include <optional>
#include <string_view>

#include "core/utils/date_time.h"

namespace Velmora {

// A time as the backend tells it: without a zone it is world time. None when it is no time.
inline std::optional<DateTime> ParseEventTime(std::string_view text) {
    const auto time = DateTime::FromText(text);
    if (!time) return {};
    return time->GetKind() == DateTime::Kind::Unspecified ? time->WithKind(DateTime::Kind::Utc) : time->ToUtc();
}

}  // namespace Velmora
