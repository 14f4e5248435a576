#pragma once

#include <set>
#include <string>
#include <string_view>

#include "engine/base/json_mapping.h"

namespace engine {

// The pictures that a scene's file or a template names, and those of everything it extends. Any thread may ask.
std::set<std::string> PictureNamesIn(const JsonValue& json);

// Lets workers read what a template will show, some time before it does: no frame then waits for a picture.
void ExpectPicturesOf(std::string_view templatePath);

}  // namespace engine
