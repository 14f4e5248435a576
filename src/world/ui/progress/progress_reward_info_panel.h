#pragma once

#include <vector>

#include "core/animation/animated_game_component.h"
#include "economy/inventory/item_information.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "ui/items/item_icon_provider.h"
#include "ui/items/reward_names.h"

namespace Velmora {

// Tells what a reward holds, a line for each thing, and goes by itself when it could be read. Its animator knows the
// trigger "Show".
class ProgressRewardInfoPanel : public AnimatedGameComponent {
public:
    // What doesn't fit is left out.
    void UpdateUI(const std::vector<ItemInformation>& rewards);
    void Show(engine::Vec2 worldPosition);
    void Hide();
    bool IsShown() const { return m_isShown; }

private:
    std::vector<engine::Ref<engine::Object>> m_lines;
    std::vector<engine::Ref<engine::Label>> m_amountLabels;   // one in each line
    std::vector<engine::Ref<engine::Image>> m_contentImages;  // the same
    bool m_isShown = false;
    engine::Inject<UI::RewardIconProvider> m_rewardIconProvider;
    engine::Inject<UI::RewardNames> m_names;
    DESCRIBE(ProgressRewardInfoPanel, (AnimatedGameComponent), m_lines, m_amountLabels, m_contentImages)
};

}  // namespace Velmora
