/*
 * Chooses a picture to match the world once, when the component is created; later changes in the
 * world don't reach it.
 */
#include "story/dialogue/stage/place_picture.h"

#include "engine/ui/sprite_drawable.h"

namespace Velmora::DialogueSystem {

REGISTER_COMPONENT(PlacePicture);

void PlacePicture::OnCreated() {
    auto* image = Get<engine::SpriteDrawable>();
    const std::string* picture = FindPicture();
    // Null means that there are no looks at all, and the image stays as it is. An empty name is a
    // valid look that hides the image.
    if (!image || !picture) return;
    image->SetEnabled(!picture->empty());
    if (!picture->empty()) image->SetSprite(*picture);
}

const std::string* PlacePicture::FindPicture() const {
    if (m_looks.empty()) return nullptr;
    const std::string* picture = nullptr;
    if (const auto* world = m_world.Find())
        picture = m_looks.Find(m_place.empty() ? world->GetAmbience() : world->GetCurrentResourceID(m_place));
    return picture ? picture : &m_looks.begin()->second;
}

}  // namespace Velmora::DialogueSystem
