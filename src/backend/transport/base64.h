/*
 * Declares the encoder that turns bytes, zeros included, into Base64 text.
 */
#pragma once

#include <string>
#include <string_view>

namespace Velmora {

std::string ToBase64(std::string_view bytes);

}  // namespace Velmora
