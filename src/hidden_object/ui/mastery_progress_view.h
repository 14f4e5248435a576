#pragma once

#include <vector>

#include "economy/inventory/item_information.h"
#include "engine/scene/template.h"
#include "ui/items/item_icon_provider.h"
#include "ui/meters/linear_progress_meter.h"
#include "ui/text/localised_text.h"

namespace Velmora::HiddenObject {

// Shows rewards side by side below an object, each with its picture and number.
void ShowRewards(engine::Object& parent, const engine::TemplateLink& itemTemplate,
                 const std::vector<ItemInformation>& rewards, const UI::RewardIconProvider& icons);

// One mastery level of a scene: what it brings, and how far the player is.
class MasteryProgressView : public engine::Component {
public:
    void Setup(const UI::RewardIconProvider& icons, const std::vector<ItemInformation>& rewardItems, int masteryLevel,
               float progress, bool isClaimed, bool isFinal);

private:
    engine::TemplateLink m_awardItemControllerTemplate;
    engine::Ref<engine::Object> m_rewardsRoot;
    engine::Ref<UI::LocalisedText> m_titleText;
    engine::Ref<UI::LinearProgressMeter> m_progressMeter;
    engine::Ref<engine::Object> m_checkmark;
    DESCRIBE(MasteryProgressView, (engine::Component), m_awardItemControllerTemplate, m_rewardsRoot, m_titleText,
             m_progressMeter, m_checkmark)
};

}  // namespace Velmora::HiddenObject
