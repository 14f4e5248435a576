#pragma once

#include "engine/scene/component.h"

namespace Velmora {

// Puts the dust that something whirls up at its foot, as wide as the thing itself.
class WorldDust : public engine::Component {
protected:
    void OnCreated() override;

private:
    float m_width = 300;  // of the thing for which the effect was made
    DESCRIBE(WorldDust, (engine::Component), m_width)
};

}  // namespace Velmora
