#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "world/model/world_resources.h"

namespace Velmora {

// Reads the list of the world's resources from the binary form in which content packs may carry it: one object graph of
// the published .NET remoting format [MS-NRBF]. None, with an error in the log, when the bytes are anything else.
std::optional<WorldBuilderResourceDataLibrary> ReadBinaryResourceLibrary(std::string_view bytes,
                                                                         const std::string& source);

}  // namespace Velmora
