#pragma once

#include "engine/scene/component.h"

namespace Velmora::Grid {

// Lets something that lies on a piece's picture, such as a key, come and go with it.
class TokenAlphaController : public engine::Component {
protected:
    void OnCreated() override;
    // When the clips have moved everything.
    void LateUpdate() override;

private:
    float m_originalAlpha = 1;
    DESCRIBE(TokenAlphaController, (engine::Component))
};

}  // namespace Velmora::Grid
