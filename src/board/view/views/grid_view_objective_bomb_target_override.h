#pragma once

#include "engine/scene/component.h"
#include "engine/scene/template.h"

namespace Velmora::Grid {

// How a piece is marked while something flies to it, if not by the cell that is hit. Large pieces are marked as a
// whole.
class GridViewObjectiveBombTargetOverride : public engine::Component {
public:
    const engine::TemplateLink& TargetParticle() const { return m_targetParticle; }
    engine::Vec2 SpawnPosition() const {
        return (m_spawnPosition ? *m_spawnPosition : GetObject()).WorldPosition().XY();
    }

private:
    engine::Ref<engine::Object> m_spawnPosition;
    engine::TemplateLink m_targetParticle;
    DESCRIBE(GridViewObjectiveBombTargetOverride, (engine::Component), m_spawnPosition, m_targetParticle)
};

}  // namespace Velmora::Grid
