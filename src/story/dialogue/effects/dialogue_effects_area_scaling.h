#pragma once

#include <array>

#include "engine/scene/component.h"

namespace Velmora::DialogueSystem {

// Keeps the area of the effects between the bars at the top and the bottom, wherever these move.
class DialogueEffectsAreaScaling : public engine::Component {
public:
    enum class ScaleType { IncludeTopBar, ExcludeTopBar };
    DESCRIBE_NESTED_ENUM(ScaleType, IncludeTopBar, ExcludeTopBar)

protected:
    void OnStart() override;
    void LateUpdate() override;

private:
    using BarsRectMemento = std::array<engine::Vec2, 4>;

    engine::Ref<engine::Object> m_topBar;
    engine::Ref<engine::Object> m_bottomBar;
    engine::Ref<engine::Object> m_effectsRoot;
    ScaleType m_scaleType = ScaleType::IncludeTopBar;

    float m_cachedWidth = 0;
    BarsRectMemento m_lastBarsRectMemento{};
    DESCRIBE(DialogueEffectsAreaScaling, (engine::Component), m_topBar, m_bottomBar, m_effectsRoot, m_scaleType)
};

}  // namespace Velmora::DialogueSystem
