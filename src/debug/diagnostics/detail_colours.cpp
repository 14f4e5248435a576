/*
 * Tints the sprites of the active scene anew in each frame, by the detail level that their
 * textures show. The component sits on an object of its own, which SetShown creates and destroys;
 * the reference to it is also the record of whether the colours are on.
 */
#include "debug/diagnostics/detail_colours.h"

#include "engine/scene/scene.h"
#include "engine/ui/sprite_drawable.h"

namespace Velmora {

REGISTER_COMPONENT(DetailColours);

void DetailColours::SetShown(bool areShown) {
    if (areShown == AreShown()) return;
    if (!areShown) return s_shown->GetObject().Destroy();
    s_shown = &engine::Object::Create("DetailColours").Add<DetailColours>();
    s_shown->GetObject().KeepAcrossScenes();
}

void DetailColours::LateUpdate() {
    constexpr const char* k_colours[] = {"leaf", "gold", "coral"};
    constexpr float k_power = 0.7f;
    for (const engine::Object* root : engine::Scenes::Active().Roots()) {
        for (auto* drawable : root->GetAll<engine::SpriteDrawable>()) {
            const engine::SpriteRef& sprite = drawable->GetSprite();
            if (!sprite || sprite->texture->CheapestDetail() == 0) continue;
            // Levels from 2 upwards share the last colour: level 4 is cut to index 2.
            const char* colour =
                k_colours[std::min<std::size_t>(sprite->texture->ShownDetail(), std::size(k_colours) - 1)];
            drawable->SetTint(engine::Color::FromText(colour).value_or(engine::Color()), k_power);
        }
    }
}

}  // namespace Velmora
