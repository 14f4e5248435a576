#pragma once

#include <vector>

#include "autotest/hooks/rivet_cache_model.h"
#include "engine/base/files.h"

namespace Velmora::Rivet {

// Writes rivet_method_consts.h, so that a method that was renamed is found by the compiler and not by a test.
class RivetConstGenerator {
public:
    static void Generate(const std::vector<RawTestMethodMeta>& methods, const engine::Path& target);
    static std::int32_t ChecksumOf(const std::vector<RawTestMethodMeta>& methods);
    static bool DoesNeedGenerated(std::int32_t checksum);
};

}  // namespace Velmora::Rivet
