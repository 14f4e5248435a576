#pragma once

#include <functional>
#include <vector>

#include "economy/player/player.h"
#include "engine/scene/template.h"
#include "ui/currency/top_menu_controller.h"
#include "ui/items/item_icon_provider.h"

namespace Velmora::HiddenObject {

// Shows what a new mastery level has brought, and lets it fly to where it is kept. The player has it from the first
// moment on, so nothing is lost with a game that is closed early.
class MasteryRewardCeremony : public engine::Component {
public:
    // Credits the rewards; things without a counter will fly to the target.
    void Setup(const std::vector<ItemInformation>& rewards, engine::Object* target);
    void Show();
    void Claim(std::function<void()> onComplete);

private:
    engine::Routine FlyAway(std::function<void()> onComplete);

    engine::Ref<engine::Object> m_rewardsRoot;
    engine::TemplateLink m_rewardTemplate;
    engine::TemplateLink m_flyingTemplate;  // an ArcingSelfDestructor with an Image
    float m_flightTime = 0.7f, m_timeBetween = 0.15f;
    std::vector<ItemInformation> m_rewards;
    engine::Ref<engine::Object> m_target;
    engine::Inject<PlayerProvider> m_playerProvider;
    engine::Inject<UI::TopMenuController> m_topMenu;
    engine::Inject<UI::RewardIconProvider> m_icons;
    DESCRIBE(MasteryRewardCeremony, (engine::Component), m_rewardsRoot, m_rewardTemplate, m_flyingTemplate,
             m_flightTime, m_timeBetween)
};

}  // namespace Velmora::HiddenObject
