#pragma once

#include "engine/base/describe.h"

namespace Velmora {

// How an action of a task ended, or why the task couldn't begin.
enum class TaskResult { CancelledByUser, CannotAfford, Success };
DESCRIBE_ENUM(TaskResult, CancelledByUser, CannotAfford, Success)

}  // namespace Velmora
