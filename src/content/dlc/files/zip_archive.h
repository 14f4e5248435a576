#pragma once

#include "engine/base/files.h"

namespace Velmora {

// Unpacks archives that come from outside.
class ZipArchive {
public:
    // Piece by piece, so that large files need no memory. What would land outside of the folder is left out. Throws
    // std::runtime_error when the archive is damaged or the disk is full; what was unpacked by then stays.
    static void Unpack(const engine::Path& archive, const engine::Path& folder);
    // Whether all in it can be read.
    static bool IsWhole(const engine::Path& archive);
};

}  // namespace Velmora
