#pragma once

#include <vector>

#include "engine/ui/sprite_renderer.h"

namespace Velmora {

// Fades some of a thing's pictures together. Works only while a clip switches it on, since most things never fade.
class WorldEntityAlphaController : public engine::Component {
public:
    float Alpha = 1;

protected:
    void OnCreated() override { SetEnabled(false); }
    void LateUpdate() override;

private:
    bool m_enableCalculation = true;
    std::vector<engine::Ref<engine::SpriteRenderer>> m_spriteRenderers;
    DESCRIBE(WorldEntityAlphaController, (engine::Component), Alpha, m_enableCalculation, m_spriteRenderers)
};

}  // namespace Velmora
