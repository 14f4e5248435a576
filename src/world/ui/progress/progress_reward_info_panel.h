#pragma once

#include <vector>

#include "core/animation/animated_game_component.h"
#include "economy/inventory/item_information.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "ui/items/item_icon_provider.h"

namespace Velmora {

// Tells what a reward holds, and goes by itself when it could be read. Its animator knows the trigger "Show".
class ProgressRewardInfoPanel : public AnimatedGameComponent {
public:
    // What doesn't fit is left out.
    void UpdateUI(const std::vector<ItemInformation>& rewards);
    void Show(engine::Vec2 worldPosition);
    void Hide();
    bool IsShown() const { return m_isShown; }

private:
    std::vector<engine::Ref<engine::Label>> m_amountLabels;
    std::vector<engine::Ref<engine::Image>> m_contentImages;  // one for each label
    bool m_isShown = false;
    engine::Inject<UI::RewardIconProvider> m_rewardIconProvider;
    DESCRIBE(ProgressRewardInfoPanel, (AnimatedGameComponent), m_amountLabels, m_contentImages)
};

}  // namespace Velmora
