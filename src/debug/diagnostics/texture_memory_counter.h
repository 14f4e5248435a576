#pragma once

#include "engine/ui/label.h"

namespace Velmora {

// How much graphics memory the pictures take, and how much the world saves by showing less detail from afar.
class TextureMemoryCounter : public engine::Component {
public:
    static constexpr double k_desiredTargetMemory = 256, k_desiredTextureMemoryLimit = 512;  // megabytes
    static const char* GetColorForMemoryUsage(double megabytes) {
        return megabytes >= k_desiredTextureMemoryLimit ? "coral" : megabytes > k_desiredTargetMemory ? "gold" : "leaf";
    }

protected:
    void Update() override;

private:
    engine::Ref<engine::Label> m_text;
    DESCRIBE(TextureMemoryCounter, (engine::Component), m_text)
};

}  // namespace Velmora
