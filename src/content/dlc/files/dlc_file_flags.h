#pragma once

#include <string>

#include "content/packs/download_utils.h"

namespace Velmora {

// The words by which the backend knows the variants of files. Anything but a single flag gives none, which asks for
// all.
struct DLCFileFlags {
    static std::string CodeOf(Content::DLCLanguage language);
    static std::string CodeOf(Content::DLCPlatform platform);
    static std::string CodeOf(Content::DLCQualityLevel quality);
};

}  // namespace Velmora
