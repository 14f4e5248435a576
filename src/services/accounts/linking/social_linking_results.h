#pragma once

#include "engine/base/describe.h"

namespace Velmora {

// How an attempt to link an account ended.
enum class LinkingResult {
    Success,
    AlreadyLinked,
    OkButStateNotFound,  // linked, and the backend has no progress of the player yet
    Cancelled,
    TokenExpired,
    LoginFailed,
    RelinkNotAccepted,  // the account belongs to another player, or nobody can say
    ServerErrorOnGetState,
    Fail
};
DESCRIBE_ENUM(LinkingResult, Success, AlreadyLinked, OkButStateNotFound, Cancelled, TokenExpired, LoginFailed,
              RelinkNotAccepted, ServerErrorOnGetState, Fail)

constexpr bool IsSuccess(LinkingResult result) { return result <= LinkingResult::OkButStateNotFound; }

// Which of two progresses the player goes on with.
enum class RelinkingResult { Unknown, Cancelled, LocalStateChosen, RemoteStateChosen };
// Whether he is sure that the other one may go.
enum class ConfirmResult { Unknown, Confirmed, Cancelled };

}  // namespace Velmora
