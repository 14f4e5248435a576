#pragma once

#include <optional>
#include <vector>

#include "core/animation/animated_game_component.h"
#include "economy/inventory/item_information.h"
#include "economy/ui/gifts/gift_award_controller.h"

namespace Velmora {

// Something to reach on a progress bar. The player sees what he will get when he touches it.
struct ProgressReward {
    float threshold = 0;                   // from 0 to 1
    std::string thumbnail;                 // of the marker, as ChapterTaskRewardsSettings names them
    std::vector<ItemInformation> rewards;  // a mark that only tells how far the player is has none
    GiftAwardPopupType popupType = GiftAwardPopupType::Default;
};

// The marker of a reward. One with a gift is gone once the progress has reached it; others stay, and look reached:
// their animators know the trigger "Consume".
class ProgressbarMarkerMono : public AnimatedGameComponent {
public:
    engine::Event<ProgressbarMarkerMono&> Pressed;

    void Setup(ProgressReward reward, int index);
    const ProgressReward& Reward() const { return m_reward; }
    int MarkerIndex() const { return m_markerIndex; }
    bool IsGift() const { return !m_reward.rewards.empty(); }

    engine::Routine Consume();
    // The same without its animation.
    void MarkComplete();
    void OnPressed() { Pressed.Raise(*this); }

protected:
    // For markers that show more.
    virtual void OnMarkComplete() {}
    virtual void OnMarkerIndexSet(int /*markerIndex*/) {}

private:
    engine::Ref<engine::Object> m_completeVFX;
    ProgressReward m_reward;
    int m_markerIndex = 0;
    DESCRIBE(ProgressbarMarkerMono, (AnimatedGameComponent), m_completeVFX, OnPressed)
};

}  // namespace Velmora
