#pragma once

#include <string>
#include <vector>

#include "engine/base/files.h"

namespace Velmora::Content {

// The list of the game's own files, which the build leaves among them: by it the game can name one that is missing or
// broken, whichever it is, before anybody needs it.
class PackageList {
public:
    static void Write(const engine::Path& package);
    // Relative to the package. Texts may have been edited since the build, as long as they can still be read. Callable
    // from any thread.
    static std::vector<std::string> FindDamaged(const engine::Path& package);

private:
    static constexpr const char* k_file = "files.txt";  // "1234 sounds/toast.ogg" in each line
};

}  // namespace Velmora::Content
