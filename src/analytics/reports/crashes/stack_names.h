#pragma once

#include <string>

#include "engine/base/device/crash_handler.h"

namespace Velmora {

// The calls of a crash in names, one a line, with the place in the code where it is known:
// "Velmora::Harbour::Ring (harbour.cpp:12)". Takes some seconds' work of another thread. After an update only addresses
// are left.
std::string NameStack(const engine::CrashRecord& record);

}  // namespace Velmora
