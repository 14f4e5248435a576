#pragma once

#include <string_view>

#include "engine/graphics/text_layout.h"

namespace engine {

// What gives every screen the same face, read from files in resources/Settings: the named colours (Palette), the kinds
// of text (TextStyles), and what lies over what (SortingLayers).
class Look {
public:
    // Once at the start, before the first template is read.
    static void Load();
    // An unknown name is logged once and gives the style "body".
    static const TextStyle& FindTextStyle(std::string_view name);
};

}  // namespace engine
