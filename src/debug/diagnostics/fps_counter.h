#pragma once

#include "engine/ui/label.h"

namespace Velmora {

// How long a frame takes, over everything else: green while the game runs smoothly.
class FPSCounter : public engine::Component {
public:
    static constexpr float k_desiredFPS = 59, k_warningFPS = 50;
    static const char* GetColourForFPS(float fps) {
        return fps >= k_desiredFPS ? "leaf" : fps >= k_warningFPS ? "gold" : "coral";
    }

protected:
    void Update() override;

private:
    static constexpr float k_smoothingFactor = 0.1f;

    engine::Ref<engine::Label> m_text;
    double m_lastFrame = 0;
    float m_deltaTime = 0;  // smoothed
    DESCRIBE(FPSCounter, (engine::Component), m_text)
};

}  // namespace Velmora
