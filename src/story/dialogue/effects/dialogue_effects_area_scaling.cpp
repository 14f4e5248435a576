/*
 * Stretches the area of the effects between two bars: LateUpdate compares their positions and
 * sizes with the last ones and works the area out again only after a change. The width is taken
 * once in OnStart and kept.
 */
#include "story/dialogue/effects/dialogue_effects_area_scaling.h"

namespace Velmora::DialogueSystem {

REGISTER_COMPONENT(DialogueEffectsAreaScaling);

void DialogueEffectsAreaScaling::OnStart() {
    if (m_effectsRoot) m_cachedWidth = m_effectsRoot->Place().size.x;
}

void DialogueEffectsAreaScaling::LateUpdate() {
    if (!m_topBar || !m_bottomBar || !m_effectsRoot) return;
    const engine::Vec2 bottom = m_bottomBar->LocalPosition().XY(), top = m_topBar->LocalPosition().XY();
    const BarsRectMemento current{bottom, top, m_bottomBar->Size(), m_topBar->Size()};
    if (current == m_lastBarsRectMemento) return;
    m_lastBarsRectMemento = current;

    const float half = m_bottomBar->Size().y / 2;
    // With bars 100 high at y 500 and -500, the upper edge is 550 with the top bar and 450 without
    // it, so the area is 1000 or 900 high.
    const float upperEdge = top.y + (m_scaleType == ScaleType::IncludeTopBar ? half : -half);
    engine::Placement place = m_effectsRoot->Place();
    place.size = {m_cachedWidth, upperEdge - (bottom.y + half)};
    m_effectsRoot->SetPlace(place);
    m_effectsRoot->SetLocalPosition({0, upperEdge, m_effectsRoot->LocalPosition().z});
}

}  // namespace Velmora::DialogueSystem
