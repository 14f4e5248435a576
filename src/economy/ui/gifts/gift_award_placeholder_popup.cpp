/*
 * Credits a gift at once but lets its ceremony wait in the popup queue. The popup carries the
 * ceremony as a sequence, runs it on Launch and dismisses itself when the sequence reports its
 * end, which in turn calls the caller's onComplete.
 */
#include "economy/ui/gifts/gift_award_placeholder_popup.h"

#include "engine/scene/scene.h"

namespace Velmora {

REGISTER_COMPONENT(GiftAwardPlaceholderPopup);

void GiftAwardPlaceholderPopup::EnqueueGift(PopupManager& popups, GiftAward gift, std::function<void()> onComplete) {
    // The flag is set along with the crediting, so Award doesn't give the same rewards again
    // later. From here on the gift holds what AddRewards returned.
    if (!std::exchange(gift.isCredited, true)) {
        auto& player = engine::Scenes::Active().GetContainer().Get<PlayerProvider>();
        gift.rewards = player.Player().AddRewards(std::move(gift.rewards), false);
    }
    if (gift.rewards.empty()) {
        if (onComplete) onComplete();
        return;
    }
    const auto* made = popups.Enqueue<GiftAwardPlaceholderPopup>([&](GiftAwardPlaceholderPopup& popup) {
        if (onComplete) popup.OnPopupClosed.Add(&popup, onComplete);
        popup.Setup([gift = std::move(gift)](auto onShown) { GiftAwardUtils::Award(gift, std::move(onShown)); });
    });
    // onComplete was copied into the popup, not moved, so it can still be called here.
    if (!made && onComplete) onComplete();
}

void GiftAwardPlaceholderPopup::Launch() {
    AbstractPopupController::Launch();
    // A ceremony brings its own darkness, and lies under the counters that popups cover.
    m_light.emplace(*manager, OverlayLook::Light);
    const auto close = [self = engine::Ref(this)] {
        if (self) self->Dismiss(true);
    };
    if (m_sequence) m_sequence(close);
    else close();
}

}  // namespace Velmora
