/*
 * Swaps the sprites of a popup's images for pictures of the same name in a skin's folder, and
 * keeps each image's usual sprite to fall back on. Later skins are worked out from those usual
 * sprites, not from what is shown at the moment.
 */
#include "ui/tweaks/popup_reskinner.h"

#include "engine/base/resources.h"

namespace Velmora::UI {

REGISTER_COMPONENT(PopupReskinner);

void PopupReskinner::SetSkin(const std::string& skin) {
    if (skin.empty()) return;
    // Has to come before the first sprite is replaced, or skin pictures would be remembered as the
    // usual ones.
    if (m_images.empty()) FindImages();
    const auto skins = engine::Resources::Record<PopupSkins>(PopupSkins::k_path);
    const std::string* folder = skins->skins.Find(skin);
    if (!folder && skin != k_defaultSkinID) engine::Log::Warning("{} has no skin {}", PopupSkins::k_path, skin);
    for (const Reskinned& reskinned : m_images) {
        if (!reskinned.image) continue;
        const std::string& name = reskinned.usual->name;
        // Folder "Skins/Ice" and name "Popups/Frame" give "Skins/Ice/Frame".
        const std::string other = folder ? *folder + name.substr(name.rfind('/')) : std::string();
        reskinned.image->SetSprite(engine::PictureLibrary::Exists(other) ? engine::PictureLibrary::Find(other)
                                                                         : reskinned.usual);
    }
}

void PopupReskinner::FindImages() {
    std::vector<engine::Ref<engine::Image>> images = m_imagesForReskinning;
    if (images.empty()) {
        for (engine::Image* image : GetObject().GetAll<engine::Image>()) images.emplace_back(image);
    }
    for (const auto& image : images) {
        const engine::SpriteRef usual = image ? image->GetSprite() : nullptr;
        // SetSkin cuts the name at its last slash, and substr would throw without one.
        if (usual && usual->name.find('/') != std::string::npos) m_images.push_back({image, usual});
    }
}

}  // namespace Velmora::UI
