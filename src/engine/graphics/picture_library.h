#pragma once

#include <string_view>
#include <vector>

#include "engine/base/json_mapping.h"
#include "engine/graphics/sprite.h"

namespace engine {

// The game's built-in pictures by "FOLDER/NAME". Small pictures of a folder share a texture.
// They are known at once and read when they are first drawn.
class PictureLibrary {
public:
    // Never null: a missing picture is named once in the log, and a striped one stands in for it.
    static SpriteRef Find(std::string_view name);
    static bool Exists(std::string_view name);
    // All names in a folder, in order.
    static std::vector<std::string> List(std::string_view folder);
    static SpriteRef Placeholder();

    // Gives back the textures that show no picture that anybody holds, and showed none at the last call either: what
    // the old scene and the next one have in common stays. Who draws a picture later gets its texture again.
    static void ReleaseUnused();
    // Forgets everything, for instance before the window closes.
    static void Clear();
};

// Sprites stand in data by name; an empty text is none.
template <>
struct JsonConverter<SpriteRef> {
    static void Read(SpriteRef& value, const JsonValue& json, JsonReader& reader);
    static void Write(const SpriteRef& value, JsonValue& json, JsonWriter& writer);
};

}  // namespace engine
