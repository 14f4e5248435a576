#pragma once

// What the player's coming and going tell whoever counts sessions. Fired once the terms are accepted.
namespace Velmora::Core::Analytics::Signals {

struct AppLaunchedSignal {};
struct AppClosedSignal {};
struct AppPausedSignal {};
struct AppResumedSignal {};

}  // namespace Velmora::Core::Analytics::Signals
