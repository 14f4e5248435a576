#pragma once

#include <string>

namespace Velmora {

// Tells this installation from others in saves that meet. A random text, made at the first use and kept.
const std::string& DeviceIdentifier();

}  // namespace Velmora
