#pragma once

#include "core/log/debug.h"

namespace Velmora {

// The one log of the backend client and all its services.
IDebug& BackendLog();

// A text for the log without the secrets in it: the values of JSON members and headers that hold tokens, secrets,
// passwords or authorisation are replaced.
std::string WithoutSecrets(const std::string& text);

}  // namespace Velmora
