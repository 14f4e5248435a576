#pragma once

#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/ui/image.h"

namespace Velmora::UI {

// The skins that popups can wear: each is a folder of pictures that have the names of those they stand for.
struct PopupSkins {
    static constexpr const char* k_path = "Settings/PopupSkins";

    engine::OrderedMap<std::string, std::string> skins;
    DESCRIBE(PopupSkins, (), skins)
};

// Dresses a popup for a live event: every picture that the skin has is shown in the place of the usual one.
class PopupReskinner : public engine::Component {
public:
    static constexpr const char* k_defaultSkinID = "default";

    // An empty name changes nothing, and an unknown one gives the usual look.
    void SetSkin(const std::string& skin);
    void RestoreDefaultSkin() { SetSkin(k_defaultSkinID); }

private:
    struct Reskinned {
        engine::Ref<engine::Image> image;
        engine::SpriteRef usual;
    };
    void FindImages();

    std::vector<engine::Ref<engine::Image>> m_imagesForReskinning;  // none: all of the popup's
    std::vector<Reskinned> m_images;
    DESCRIBE(PopupReskinner, (engine::Component), m_imagesForReskinning, SetSkin, RestoreDefaultSkin)
};

class PopupReskinningUtils {
public:
    static constexpr const char* k_zeveSkin = "ZuvodoReZozovuRazevirure";

    // Popups without a reskinner always look the same.
    static void TryReskinPopup(const engine::Component& popup, const std::string& skin) {
        if (auto* reskinner = popup.Get<PopupReskinner>()) reskinner->SetSkin(skin);
    }
    static void ReskinPopupForZeVE(const engine::Component& popup) { TryReskinPopup(popup, k_zeveSkin); }
};

}  // namespace Velmora::UI
