#pragma once

#include <string>

namespace Velmora::UI {

// Gives a text without its markup, for places that show or store it plainly.
class RichTextRemover {
public:
    static std::string RemoveRichText(std::string input);
};

}  // namespace Velmora::UI
