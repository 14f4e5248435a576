/*
 * Holds the application's version as a text constant known at compile time.
 */
#pragma once

namespace Velmora {

inline constexpr const char* k_applicationVersion = "1.0.0";

}  // namespace Velmora
