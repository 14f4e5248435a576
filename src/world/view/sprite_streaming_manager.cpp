/*
 * Counts for each texture how many things near the camera show it, and chooses its version from
 * that and the zoom. Need and Leave keep the counts, Update tells textures their new detail and
 * requests them by urgency, and Leave frees memory, beginning with those left longest ago. Detail
 * 0 is the best, and higher numbers are cheaper. Each Leave must match an earlier Need with the
 * same pictures, and each forced ForceHighestLOD needs its release.
 */
#include "world/view/sprite_streaming_manager.h"

#include <algorithm>
#include <cmath>

#include "content/content_record.h"
#include "content/packs/content_utils.h"
#include "engine/ui/sprite_drawable.h"

namespace Velmora {

SpriteStreamingManager::SpriteStreamingManager(const GlobalRemoteSettingsProvider& settings,
                                               Content::ContentAbstractionSystem* content,
                                               Content::IClientQualityResolver* quality,
                                               Content::KZRWorldBuilderLODResolver* details) {
    if (const auto current = settings.GetDataModelCopy<WorldStreamingSettingsModel>()) m_settings = *current;
    // The default details 0, 1 and 2 and an empty manifest stay in use then.
    if (!content || !quality) return;
    constexpr std::size_t k_slow = 1 << 20;
    const bool isSlow = quality->GetClientQuality() == Content::ContentQuality::Low;
    engine::Texture::SetMostBytesInAFrame(isSlow ? k_slow : SIZE_MAX);
    m_manifest = Content::LoadRecord<decltype(m_manifest)>(*content, k_manifest).value_or(decltype(m_manifest)());
    if (details) m_details = details->GetActiveContentLODs();
}

SpriteStreamingManager::Pictures SpriteStreamingManager::PicturesOf(const engine::Object& thing) {
    constexpr engine::Rect k_allOfIt{0, 0, 1, 1};
    Pictures pictures;
    for (const auto* drawable : thing.GetAll<engine::SpriteDrawable>()) {
        const engine::SpriteRef& sprite = drawable->GetSprite();
        // A sprite that covers only a part of its texture shares it with others, so it is passed
        // over. A texture 512 pixels wide on a sprite 4 units wide gives 128 pixels per unit;
        // widths under 1 count as 1, which also avoids a division by zero.
        if (sprite && sprite->texture && sprite->uv == k_allOfIt)
            pictures.push_back({sprite->texture, sprite->texture->Size().x / std::max(sprite->size.x, 1.0f)});
    }
    return pictures;
}

SpriteStreamingManager::~SpriteStreamingManager() {
    for (const auto& [texture, use] : m_uses) texture->SetDetail(0);
}

void SpriteStreamingManager::Need(const Pictures& pictures) {
    for (const auto& [texture, pixelsPerUnit] : pictures) {
        Use& use = m_uses[texture];
        // Only the first thing sets the density and takes the texture off the waiting list;
        // further ones are just counted.
        if (++use.things > 1) continue;
        use.pixelsPerUnit = pixelsPerUnit;
        std::erase(m_left, texture);
    }
}

void SpriteStreamingManager::Leave(const Pictures& pictures) {
    for (const auto& [texture, pixelsPerUnit] : pictures) {
        Use& use = m_uses[texture];
        if (--use.things > 0) continue;
        // Back to "not told yet", so the next Update after a return requests it anew, even in the
        // same version.
        use.detail = -1;
        m_left.push_back(texture);
    }
    if (IsStreamingEnabled()) FreeMemory();
}

void SpriteStreamingManager::ForceHighestLOD(const Pictures& pictures, bool isForced) {
    for (const Picture& picture : pictures) m_uses[picture.texture].portraits += isForced ? 1 : -1;
}

// None when it can stay as it is.
std::optional<int> SpriteStreamingManager::FindDetail(const Use& use, bool isLoaded, float pixelsPerUnit,
                                                      bool isFlyingPast) const {
    // Needs at least one entry in m_details.
    const auto [best, cheapest] = std::ranges::minmax(m_details);
    // Goes before the test for flying, so a portrait gets its best version even while the camera
    // moves.
    if (use.portraits > 0 || !IsStreamingEnabled()) return best;
    if (!isFlyingPast) return ChooseDetail(use.pixelsPerUnit, pixelsPerUnit);
    if (isLoaded || use.detail >= 0) return std::nullopt;
    return cheapest;
}

// The cheapest version that still has a pixel for nearly each one of the screen.
int SpriteStreamingManager::ChooseDetail(float pixelsPerUnit, float pixelsOnScreen) const {
    constexpr float k_unseen = 0.1f;  // of a step
    const auto [best, cheapest] = std::ranges::minmax(m_details);
    // Each step stands for half the pixels. With 128 pixels per unit and 32 on screen, log2(4) +
    // 0.1 = 2.1 becomes 2; with 70 on screen about 0.97 becomes 0, as the cast cuts off the
    // fraction.
    const float steps = std::log2(pixelsPerUnit / pixelsOnScreen) + k_unseen;
    return static_cast<int>(std::clamp(steps, static_cast<float>(best), static_cast<float>(cheapest)));
}

// The first pattern that matches wins, so the manifest's order counts. Without a match both
// priorities are 0.
const StreamingManifestEntry& SpriteStreamingManager::EntryOf(const engine::Texture& picture) const {
    static const StreamingManifestEntry k_any;
    const auto found = std::ranges::find_if(m_manifest, [&picture](const auto& entry) {
        return Content::ContentUtils::MatchesPattern(picture.Name(), entry.first);
    });
    return found == m_manifest.end() ? k_any : found->second;
}

void SpriteStreamingManager::Update(float pixelsPerUnit, bool isFlyingPast) {
    std::vector<std::pair<int, engine::Texture*>> loads;  // with their urgency
    for (auto& [texture, use] : m_uses) {
        if (use.things == 0) continue;
        const int before = use.detail;
        use.detail = FindDetail(use, texture->IsLoaded(), pixelsPerUnit, isFlyingPast).value_or(before);
        if (use.detail == before) continue;
        const StreamingManifestEntry& entry = EntryOf(*texture);
        // A first request, with before at -1, counts as an upgrade even when it asks for the
        // cheapest version.
        loads.emplace_back(before >= 0 && use.detail > before ? entry.downgradeLODPriority : entry.upgradeLODPriority,
                           texture.get());
        texture->SetDetail(use.detail);
    }
    // Higher numbers go first. Requests are made only after all textures have been told their
    // detail.
    std::ranges::stable_sort(loads, std::greater(), &std::pair<int, engine::Texture*>::first);
    for (const auto& [urgency, texture] : loads) texture->Expect();
}

bool SpriteStreamingManager::HasActiveRequests() const {
    // Textures still being read that nothing near the camera needs don't count.
    return std::ranges::any_of(m_uses,
                               [](const auto& use) { return use.second.things > 0 && use.first->IsBeingRead(); });
}

void SpriteStreamingManager::FreeMemory() {
    std::int64_t bytes = 0;
    // Counts the textures in view too, though only those in m_left can be freed; the total may
    // therefore stay above the maximum.
    for (const auto& [texture, use] : m_uses) bytes += texture->Bytes();
    for (; bytes > m_settings.maximumMemory && !m_left.empty(); m_left.pop_front()) {
        engine::Texture& texture = *m_left.front();
        bytes -= texture.Bytes();
        // Its cheapest version bridges the moment in which the camera comes back.
        const bool hasCheaper = texture.IsLoaded() && texture.CheapestDetail() > 0;
        // Released outright when it isn't loaded or has no version cheaper than 0.
        if (!hasCheaper) texture.Release();
        texture.SetDetail(texture.CheapestDetail());
        if (hasCheaper) texture.Expect();
    }
}

}  // namespace Velmora
