/*
 * Looks up the picture sizes for a quality in settings that are loaded once and kept; until
 * loading succeeds, each call tries again.
 */
#include "content/kzr_world_builder_lod_resolver.h"

#include <algorithm>

#include "content/content_record.h"

namespace Velmora::Content {

std::vector<int> KZRWorldBuilderLODResolver::GetContentLODsForContentQuality(ContentQuality quality) {
    if (!m_settings) m_settings = LoadRecord<decltype(m_settings)::value_type>(m_content, "WORLD/LODSettings.json");
    // An entry with an empty list counts as missing; if Medium has none either, the fixed list
    // below answers.
    for (const ContentQuality each : {quality, ContentQuality::Medium}) {
        const auto* found = m_settings ? m_settings->Find(engine::EnumName(each)) : nullptr;
        if (found && !found->ContentLODs.empty()) return found->ContentLODs;
    }
    return {0, 1, 2};
}

std::vector<int> KZRWorldBuilderLODResolver::GetActiveContentLODsAndLOD0() {
    std::vector<int> details = GetActiveContentLODs();
    // {1, 2} becomes {0, 1, 2}.
    if (std::ranges::find(details, 0) == details.end()) details.insert(details.begin(), 0);
    return details;
}

}  // namespace Velmora::Content
