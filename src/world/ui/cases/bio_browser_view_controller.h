#pragma once

#include "core/animation/animated_game_component.h"
#include "world/ui/hub/tabulated_popup.h"

namespace Velmora {

// The tab with the people of the story. Everything in it stands in its template.
class BioBrowserViewController : public TabDisplayView {
public:
    void ShowView(std::function<void()> onViewShown, const TabLaunchParameters& parameters) override;
    void DismissView(bool instant, std::function<void()> onViewDismissed) override;

protected:
    void SetInputEnabled(bool isEnabled) override;

private:
    engine::Ref<engine::CanvasGroup> m_canvasGroup;
    engine::Ref<AnimatedGameComponent> m_animatedGameComponent;
    DESCRIBE(BioBrowserViewController, (TabDisplayView), m_canvasGroup, m_animatedGameComponent)
};

}  // namespace Velmora
