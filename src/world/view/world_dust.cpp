/*
 * Places and stretches the effect once, when it is created; without a parent or visible pictures
 * it stays as it was.
 */
#include "world/view/world_dust.h"

#include "world/view/world_entity_touch_area.h"

namespace Velmora {

REGISTER_COMPONENT(WorldDust);

void WorldDust::OnCreated() {
    const engine::Object* thing = GetObject().Parent();
    const auto bounds = thing ? WorldEntityTouchArea::VisibleBounds(*thing) : std::nullopt;
    if (!bounds) return;
    GetObject().SetWorldPosition({bounds->Center().x, bounds->y, GetObject().WorldPosition().z});
    // With a width of 300, a thing 600 wide gives a scale of 2, and one 1500 wide stops at 3.
    GetObject().SetWorldScale({std::clamp(bounds->width / m_width, 0.4f, 3.0f), 1});
}

}  // namespace Velmora
