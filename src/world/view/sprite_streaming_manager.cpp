#include "world/view/sprite_streaming_manager.h"

#include "engine/ui/sprite_drawable.h"

namespace Velmora {

namespace {

std::int64_t BytesOf(const engine::Texture& picture) {
    return picture.IsLoaded() ? std::int64_t{4} * picture.Width() * picture.Height() : 0;
}

}  // namespace

SpriteStreamingManager::SpriteStreamingManager(const GlobalRemoteSettingsProvider& settings) {
    if (const auto current = settings.GetDataModelCopy<WorldStreamingSettingsModel>()) m_settings = *current;
}

SpriteStreamingManager::Pictures SpriteStreamingManager::PicturesOf(const engine::Object& thing) {
    constexpr engine::Rect k_allOfIt{0, 0, 1, 1};
    Pictures pictures;
    for (const auto* drawable : thing.GetAll<engine::SpriteDrawable>()) {
        const engine::SpriteRef& sprite = drawable->GetSprite();
        if (sprite && sprite->texture && sprite->uv == k_allOfIt) pictures.push_back(sprite->texture);
    }
    return pictures;
}

void SpriteStreamingManager::Need(const Pictures& pictures) {
    for (const auto& picture : pictures) {
        if (++m_needed[picture] > 1) continue;
        std::erase(m_left, picture);
        picture->Expect();
    }
}

void SpriteStreamingManager::Leave(const Pictures& pictures) {
    for (const auto& picture : pictures) {
        const auto needed = m_needed.find(picture);
        if (needed == m_needed.end() || --needed->second > 0) continue;
        m_needed.erase(needed);
        m_left.push_back(picture);
    }
    if (IsStreamingEnabled()) MakeRoom();
}

void SpriteStreamingManager::MakeRoom() {
    std::int64_t bytes = 0;
    for (const auto& [picture, count] : m_needed) bytes += BytesOf(*picture);
    for (const auto& picture : m_left) bytes += BytesOf(*picture);
    for (; bytes > m_settings.maximumMemory && !m_left.empty(); m_left.pop_front()) {
        bytes -= BytesOf(*m_left.front());
        m_left.front()->Release();
    }
}

}  // namespace Velmora
