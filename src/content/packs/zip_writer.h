#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/base/files.h"

namespace Velmora::Content {

// Puts files into an archive. The same files always give the same bytes, so that players download only what has
// changed.
class ZipWriter {
public:
    // Their names in the archive, and where they lie.
    using Entries = std::vector<std::pair<std::string, engine::Path>>;
    enum class Packing { None, Small };

    // False when a file can't be read or the archive can't be written. An archive that is the same already is left
    // alone.
    static bool Write(const engine::Path& archive, const Entries& entries, Packing packing);
};

}  // namespace Velmora::Content
