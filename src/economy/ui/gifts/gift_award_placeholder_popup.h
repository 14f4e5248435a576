#pragma once

#include <functional>
#include <optional>

#include "core/popups/held_overlay.h"
#include "economy/ui/gifts/gift_award_utils.h"

namespace Velmora {

// Holds a place in the queue of popups for something that is none: the ceremony of a gift begins when all popups before
// it are closed, and those behind it wait until it is over.
class GiftAwardPlaceholderPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/GiftAwardPlaceholderPopup";
    // Calls what it is given when it is over.
    using Sequence = std::function<void(std::function<void()> onComplete)>;

    // Gives the player everything now, and shows it when its turn comes.
    static void EnqueueGift(PopupManager& popups, GiftAward gift, std::function<void()> onComplete = {});

    void Setup(Sequence sequence) { m_sequence = std::move(sequence); }
    void Launch() override;
    // There is nothing to see of it.
    void Hide(AnimationCallback onViewHidden) override { Call(onViewHidden); }
    void Show(AnimationCallback onViewShown) override { Call(onViewShown); }

private:
    static void Call(const AnimationCallback& callback) {
        if (callback) callback();
    }

    Sequence m_sequence;
    std::optional<HeldOverlay> m_light;
    DESCRIBE(GiftAwardPlaceholderPopup, (AbstractPopupController))
};

}  // namespace Velmora
