#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>

#include "engine/scene/object.h"
#include "engine/ui/sprite_drawable.h"

namespace Velmora::Content {

// Says which part of a live event's texture an object shows.
class SpriteInfo : public engine::Component {
public:
    bool Initialized() const { return !m_texture.empty() && !m_sprite.empty(); }
    const std::string& Texture() const { return m_texture; }
    // The part of the given texture, as described.
    engine::SpriteRef CutFrom(const std::shared_ptr<engine::Texture>& texture) const;

private:
    std::string m_texture;  // the event's name for it
    std::string m_sprite;
    engine::Rect m_rect;  // in pixels, like the following
    engine::Vec2 m_pivot;
    float m_pixelsPerUnit = 100;
    std::array<float, 4> m_border{};  // left, bottom, right, top; kept as they are when the picture is stretched
    DESCRIBE(SpriteInfo, (engine::Component), m_texture, m_sprite, m_rect, m_pivot, m_pixelsPerUnit, m_border)
};

// The skin of one live event: loads its downloaded pictures, puts them in the place of others, and lets them go when
// the last of its users has gone.
class GMCK {
public:
    // Where one of the event's downloaded files lies.
    using GetAssetPath = std::function<engine::Path(const std::string& assetId)>;
    explicit GMCK(GetAssetPath getAssetPath) : m_getAssetPath(std::move(getAssetPath)) {}

    void AddUser(const std::string& user) { m_users.insert(user); }
    void RemoveUser(const std::string& user);

    // None when there is no such file or it is no picture.
    std::shared_ptr<engine::Texture> LoadTexture(const std::string& key);
    // What the object is to show instead of what it shows; none when the event has nothing for it.
    engine::SpriteRef CreateTwinSprite(const engine::SpriteDrawable& drawable);
    // The same part of another texture; an empty key stands for the name of the source's own.
    engine::SpriteRef CreateTwinSprite(const engine::SpriteRef& source, std::string key);
    // Everything in the object and below, also what is switched off.
    void ReskinObject(engine::Object& object);
    void ReleaseAllTextures();

private:
    GetAssetPath m_getAssetPath;
    std::map<std::string, std::shared_ptr<engine::Texture>> m_textures;
    std::set<std::string> m_users;
};

// Makes its object a user of a skin for as long as it exists.
class GMCKSelfDestruct : public engine::Component {
public:
    // None without an object to hold on to.
    static GMCKSelfDestruct* AttachGMCKAsSelfDestructing(engine::Object* anchor, std::shared_ptr<GMCK> kit);

protected:
    void OnDestroyed() override;

private:
    std::shared_ptr<GMCK> m_GMCK;
    std::string m_user;
    DESCRIBE(GMCKSelfDestruct, (engine::Component))
};

}  // namespace Velmora::Content
