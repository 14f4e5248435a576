#pragma once

#include "economy/ui/refills/refill_popup.h"
#include "engine/ui/image.h"

namespace Velmora {

// All about hearts. Whoever opens it because there are none lets it close when they are back:
//
//     m_popupManager->Enqueue<LivesPopup>([](LivesPopup& popup) { popup.CloseWhenRefilled(); });
class LivesPopup : public RefillPopup {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/LivesPopup";

protected:
    CumulativeResourceController& Resource() const override { return *m_livesController; }
    void ShowAmount(float amount) override;
    ItemInformation BoughtRefill(int amount) const override { return {"lives_refill", amount}; }

private:
    std::vector<engine::Ref<engine::Image>> m_hearts;  // one over another empty one
    engine::Ref<UI::LocalisedText> m_extraText;        // those that have no place there
    engine::Inject<PlayerLivesController> m_livesController;
    DESCRIBE(LivesPopup, (RefillPopup), m_hearts, m_extraText)
};

}  // namespace Velmora
