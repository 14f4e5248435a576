#include "world/view/sprite_streaming_manager.h"

#include <algorithm>
#include <cmath>

#include "content/packs/content_utils.h"
#include "core/utils/log_utils.h"
#include "engine/ui/sprite_drawable.h"

namespace Velmora {

namespace {

template <class Record>
Record ReadFrom(Content::ContentAbstractionSystem& content, const char* path) {
    const auto text = content.LoadAllText(path);
    try {
        if (text) return engine::FromJson<Record>(engine::ParseJson(*text, path), path);
        LogUtils::ErrorLog(fmt::format("{} is missing from the content", path));
    } catch (const engine::DataError& error) { LogUtils::ErrorLog(error.what()); }
    return {};
}

}  // namespace

SpriteStreamingManager::SpriteStreamingManager(const GlobalRemoteSettingsProvider& settings,
                                               Content::ContentAbstractionSystem* content,
                                               Content::IClientQualityResolver* quality) {
    if (const auto current = settings.GetDataModelCopy<WorldStreamingSettingsModel>()) m_settings = *current;
    if (!content || !quality) return;
    m_manifest = ReadFrom<decltype(m_manifest)>(*content, k_manifest);
    const auto details =
        ReadFrom<engine::OrderedMap<std::string, WorldBuilderLODSettings>>(*content, "WORLD/LODSettings.json");
    const auto* own = details.Find(std::string_view(engine::EnumName(quality->GetClientQuality())));
    if (own && !own->ContentLODs.empty()) m_details = *own;
}

SpriteStreamingManager::Pictures SpriteStreamingManager::PicturesOf(const engine::Object& thing) {
    constexpr engine::Rect k_allOfIt{0, 0, 1, 1};
    Pictures pictures;
    for (const auto* drawable : thing.GetAll<engine::SpriteDrawable>()) {
        const engine::SpriteRef& sprite = drawable->GetSprite();
        if (sprite && sprite->texture && sprite->uv == k_allOfIt)
            pictures.push_back({sprite->texture, sprite->texture->Size().x / std::max(sprite->size.x, 1.0f)});
    }
    return pictures;
}

void SpriteStreamingManager::Need(const Pictures& pictures) {
    for (const auto& [texture, pixelsPerUnit] : pictures) {
        Use& use = m_needed[texture];
        if (++use.things > 1) continue;
        use.pixelsPerUnit = pixelsPerUnit;
        std::erase(m_left, texture);
    }
}

void SpriteStreamingManager::Leave(const Pictures& pictures) {
    for (const auto& [texture, pixelsPerUnit] : pictures) {
        const auto needed = m_needed.find(texture);
        if (needed == m_needed.end() || --needed->second.things > 0) continue;
        m_needed.erase(needed);
        m_left.push_back(texture);
    }
    if (IsStreamingEnabled()) FreeMemory();
}

// The cheapest version that still has a pixel for nearly each one of the screen.
int SpriteStreamingManager::ChooseDetail(float pixelsPerUnit, float pixelsOnScreen) const {
    constexpr float k_unseen = 0.1f;  // of a step
    const auto [best, cheapest] = std::ranges::minmax(m_details.ContentLODs);
    if (!IsStreamingEnabled() || pixelsOnScreen <= 0) return best;
    return std::clamp(static_cast<int>(std::log2(pixelsPerUnit / pixelsOnScreen) + k_unseen), best, cheapest);
}

const StreamingManifestEntry& SpriteStreamingManager::EntryOf(const engine::Texture& picture) const {
    static const StreamingManifestEntry k_any;
    const auto found = std::ranges::find_if(m_manifest, [&picture](const auto& entry) {
        return Content::ContentUtils::MatchesPattern(picture.Name(), entry.first);
    });
    return found == m_manifest.end() ? k_any : found->second;
}

void SpriteStreamingManager::Update(float pixelsPerUnit) {
    std::vector<std::pair<int, engine::Texture*>> loads;  // with their urgency
    for (auto& [texture, use] : m_needed) {
        const int detail = ChooseDetail(use.pixelsPerUnit, pixelsPerUnit);
        const int before = std::exchange(use.detail, detail);
        if (detail == before) continue;
        const StreamingManifestEntry& entry = EntryOf(*texture);
        loads.emplace_back(before >= 0 && detail > before ? entry.downgradeLODPriority : entry.upgradeLODPriority,
                           texture.get());
        texture->SetDetail(detail);
    }
    std::ranges::stable_sort(loads, std::greater(), &std::pair<int, engine::Texture*>::first);
    for (const auto& [urgency, texture] : loads) texture->Expect();
}

bool SpriteStreamingManager::HasActiveRequests() const {
    return std::ranges::any_of(m_needed, [](const auto& use) { return use.first->IsBeingRead(); });
}

void SpriteStreamingManager::FreeMemory() {
    std::int64_t bytes = 0;
    for (const auto& [texture, use] : m_needed) bytes += texture->Bytes();
    for (const auto& texture : m_left) bytes += texture->Bytes();
    for (; bytes > m_settings.maximumMemory && !m_left.empty(); m_left.pop_front()) {
        engine::Texture& texture = *m_left.front();
        bytes -= texture.Bytes();
        // Its cheapest version bridges the moment in which the camera comes back.
        const bool hasCheaper = texture.IsLoaded() && texture.CheapestDetail() > 0;
        if (!hasCheaper) texture.Release();
        texture.SetDetail(texture.CheapestDetail());
        if (hasCheaper) texture.Expect();
    }
}

}  // namespace Velmora
