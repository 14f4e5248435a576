#pragma once

#include <string>

#include "engine/base/describe.h"

namespace Velmora::UI {

// What the player may type. Designers list the characters that the game's fonts can show.
struct InputValidationData {
    static constexpr const char* k_assetName = "Settings/InputValidationData";

    std::string SupportedCharactersRange = "\\S\\s";  // see CharacterClass
    DESCRIBE(InputValidationData, (), SupportedCharactersRange)
};

// Names that the player has typed are stored wrapped, so that no markup in them ever takes effect.
class TextInputUtils {
public:
    static std::string WrapInNoRichText(const std::string& text);
    static std::string UnWrapNoRichText(const std::string& text);
};

}  // namespace Velmora::UI
