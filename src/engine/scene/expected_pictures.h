#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json_mapping.h"
#include "engine/graphics/sprite.h"

namespace engine {

// The pictures that a scene's file or a template names, and those of everything it extends. Any thread may ask.
std::set<std::string> PictureNamesIn(const JsonValue& json);

// Lets workers read a picture in its best version, which the world may not have needed from afar.
void ExpectPicture(const SpriteRef& sprite);
// The same for all of these; names that stand for none are left out.
std::vector<SpriteRef> ExpectPictures(const std::set<std::string>& names);
bool AreRead(const std::vector<SpriteRef>& pictures);

// Lets workers read what a template or a scene will show, some time before it does: no frame then waits for a picture.
void ExpectPicturesOf(std::string_view path);

}  // namespace engine
