#pragma once

#include <algorithm>
#include <string>

#include "engine/base/describe.h"

namespace Velmora::DialogueSystem {

// Names one dialogue to play by the resource path of its script: "DialogueFiles/E01C01T01". The path also names the
// dialogue in the notices about it.
struct DialogueSceneInfo {
    std::string scenePath;

    // Scripts are named with forward slashes, however they were written down.
    std::string NormalisedPath() const {
        std::string path = scenePath;
        std::replace(path.begin(), path.end(), '\\', '/');
        return path;
    }
    // What it needs goes by this name.
    std::string ContentDependency() const {
        const std::string path = NormalisedPath();
        return "Dialogue_" + path.substr(path.rfind('/') + 1);
    }

    DESCRIBE(DialogueSceneInfo, (), scenePath)
};

}  // namespace Velmora::DialogueSystem
