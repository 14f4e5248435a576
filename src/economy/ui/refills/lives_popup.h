#pragma once

#include "analytics/advertisement_service.h"
#include "economy/player/player.h"
#include "economy/ui/refills/refill_popup.h"
#include "engine/ui/image.h"

namespace Velmora {

// All about hearts, one of which the player may earn by watching an advert. Whoever opens it because there are none
// lets it close when they are back:
//
//     m_popupManager->Enqueue<LivesPopup>([](LivesPopup& popup) { popup.CloseWhenRefilled(); });
class LivesPopup : public RefillPopup {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/LivesPopup";

    void Launch() override;
    void OnShowAdPressed();
    bool IsAdOffered() const override { return m_wasAdOffered; }

protected:
    CumulativeResourceController& Resource() const override { return *m_livesController; }
    void ShowAmount(float amount) override;
    ItemInformation BoughtRefill(int amount) const override { return {"lives_refill", amount}; }
    void OfferMore() override;

private:
    void OnAdEnded(bool wasWatched, int heartsBefore);

    std::vector<engine::Ref<engine::Image>> m_hearts;  // one over another empty one
    engine::Ref<UI::LocalisedText> m_extraText;        // those that have no place there
    engine::Ref<engine::Object> m_advertButton;
    bool m_wasAdOffered = false;
    engine::Inject<PlayerLivesController> m_livesController;
    engine::Inject<PlayerProvider> m_playerProvider;
    engine::Inject<IAdvertisementService> m_adverts;
    DESCRIBE(LivesPopup, (RefillPopup), m_hearts, m_extraText, m_advertButton, OnShowAdPressed)
};

}  // namespace Velmora
