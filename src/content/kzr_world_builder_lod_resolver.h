#pragma once

#include <optional>
#include <string>
#include <vector>

#include "content/content_abstraction_system.h"
#include "content/packs/client_permutation_set_manager.h"
#include "engine/base/ordered_map.h"

namespace Velmora::Content {

// Knows which versions of the world's pictures this device uses, by its quality: 0 is the best, and each further one
// has half its width and height.
class KZRWorldBuilderLODResolver {
public:
    KZRWorldBuilderLODResolver(ContentAbstractionSystem& content, IClientQualityResolver& quality)
        : m_content(content), m_quality(quality) {}

    // What isn't said for a quality is that of a medium one.
    std::vector<int> GetContentLODsForContentQuality(ContentQuality quality);
    std::vector<int> GetActiveContentLODs() { return GetContentLODsForContentQuality(m_quality.GetClientQuality()); }
    // Choices show their pictures from nearby, whatever the device.
    std::vector<int> GetActiveContentLODsAndLOD0();

private:
    struct WorldBuilderLODSettings {
        std::vector<int> ContentLODs;
        DESCRIBE(WorldBuilderLODSettings, (), ContentLODs)
    };

    ContentAbstractionSystem& m_content;
    IClientQualityResolver& m_quality;
    std::optional<engine::OrderedMap<std::string, WorldBuilderLODSettings>> m_settings;  // once the content is there
};

}  // namespace Velmora::Content
