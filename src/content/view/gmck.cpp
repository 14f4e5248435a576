/*
 * Swaps the pictures of sprites for others loaded from files, and keeps the textures as long as
 * somebody uses them. ReskinObject asks for a twin of each drawable's sprite; the twin's texture
 * comes from LoadTexture, which reads a file once and then serves it from m_textures. Users are
 * registered by name, and when the last one goes, all textures are released together.
 */
#include "content/view/gmck.h"

#include "core/utils/log_utils.h"

namespace Velmora::Content {

REGISTER_COMPONENT(SpriteInfo);
REGISTER_COMPONENT(GMCKSelfDestruct);

engine::SpriteRef SpriteInfo::CutFrom(const std::shared_ptr<engine::Texture>& texture) const {
    if (m_rect.width <= 0 || m_rect.height <= 0) return engine::Sprite::FromTexture(texture, m_pixelsPerUnit);
    // The pivot is given in the rectangle's units and needed as a fraction: 32, 16 in a rectangle
    // of 64 by 64 becomes 0.5, 0.25. The check above rules out a division by zero.
    const engine::Vec2 pivot{m_pivot.x / m_rect.width, m_pivot.y / m_rect.height};
    const auto [left, bottom, right, top] = m_border;
    return engine::Sprite::FromTexture(texture, m_rect, pivot, m_pixelsPerUnit, {left, bottom, right, top});
}

void GMCK::RemoveUser(const std::string& user) {
    m_users.erase(user);
    if (m_users.empty()) ReleaseAllTextures();
}

std::shared_ptr<engine::Texture> GMCK::LoadTexture(const std::string& key) {
    if (const auto known = m_textures.find(key); known != m_textures.end()) return known->second;
    const auto bytes = key.empty() ? std::nullopt : engine::Files::Read(m_getAssetPath(key));
    const auto image = bytes ? engine::Bitmap::FromBytes(*bytes) : std::nullopt;
    if (!image) return nullptr;
    // Only successes are remembered; a file that couldn't be read or decoded is tried again on the
    // next call. The key also becomes the texture's name.
    return m_textures[key] = engine::Texture::FromBitmap(*image, key);
}

engine::SpriteRef GMCK::CreateTwinSprite(const engine::SpriteRef& source, std::string key) {
    // The old texture's name serves as the key of the new picture.
    if (key.empty() && source && source->texture) key = source->texture->Name();
    auto texture = LoadTexture(key);
    if (!texture || !source) return texture ? engine::Sprite::FromTexture(std::move(texture)) : nullptr;
    // The same place, size and border over the new picture.
    auto twin = std::make_shared<engine::Sprite>(*source);
    twin->texture = std::move(texture);
    return twin;
}

engine::SpriteRef GMCK::CreateTwinSprite(const engine::SpriteDrawable& drawable) {
    const auto* info = drawable.Get<SpriteInfo>();
    // What SpriteInfo says comes first. Without it, or when its texture can't be loaded, the
    // drawable's present sprite is the model.
    const auto texture = info && info->Initialized() ? LoadTexture(info->Texture()) : nullptr;
    if (texture) return info->CutFrom(texture);
    return drawable.GetSprite() ? CreateTwinSprite(drawable.GetSprite(), {}) : nullptr;
}

void GMCK::ReskinObject(engine::Object& object) {
    for (auto* drawable : object.GetAll<engine::SpriteDrawable>()) {
        // A drawable without a twin keeps the sprite it has.
        if (auto twin = CreateTwinSprite(*drawable)) drawable->SetSprite(std::move(twin));
    }
}

void GMCK::ReleaseAllTextures() {
    if (!m_users.empty()) {
        std::string message = "Calling ReleaseAllTextures while these users remain:";
        for (const auto& user : m_users) message += " " + user;
        LogUtils::WarningLog(message);
    }
    // Sprites made from them stay blank.
    for (const auto& [key, texture] : std::exchange(m_textures, {})) texture->Release();
}

GMCKSelfDestruct* GMCKSelfDestruct::AttachGMCKAsSelfDestructing(engine::Object* anchor, std::shared_ptr<GMCK> kit) {
    static std::int64_t s_nextNumber = 0;
    if (!anchor || anchor->IsDestroyed()) return nullptr;
    auto& component = anchor->Add<GMCKSelfDestruct>();
    // The number tells objects of the same name apart: Card-0 may go while Card-1 still needs the
    // textures.
    component.m_user = fmt::format("{}-{}", anchor->Name(), s_nextNumber++);
    // Must come before the move, which leaves kit empty.
    kit->AddUser(component.m_user);
    component.m_GMCK = std::move(kit);
    return &component;
}

void GMCKSelfDestruct::OnDestroyed() {
    if (m_GMCK) m_GMCK->RemoveUser(m_user);
    m_GMCK.reset();
}

}  // namespace Velmora::Content
