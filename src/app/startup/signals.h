#pragma once

// What the start-up and the player's coming and going tell whoever counts sessions.
namespace Velmora::Core::Analytics::Signals {

struct AppLaunchedSignal {};
struct AppClosedSignal {};
struct AppPausedSignal {};
struct AppResumedSignal {};

}  // namespace Velmora::Core::Analytics::Signals
