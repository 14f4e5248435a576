#pragma once

#include <string>

#include "core/popups/popup_manager.h"
#include "economy/resources/cumulative_resource_controller.h"
#include "economy/ui/gifts/gift_award_controller.h"
#include "economy/ui/refills/refill_popup.h"

namespace Velmora {

// Lets people and picture tests see every gift, and every popup about the player's goods, without playing for them:
// ./play --scene GiftsTestScene. No player ever comes here.
class GiftsTestScene : public engine::Component, public IWaitingPastime {
public:
    // By the name of the box: "Default", "DailyReward" ...
    void OpenGift(const std::string& type);
    // One with a part for who watches an advert.
    void OpenLockedGift();
    void ShowLives();
    void ShowEnergy();
    void ShowOutOfStars();
    void ShowDailyReward();
    // Any popup that needs no setting up, by its template.
    void ShowPopup(const std::string& path);
    // So that something can come back.
    void SpendHeart() { m_lives->TryDeductResources(); }
    void SpendEnergy() { m_energy->TryDeductResources(20); }
    void AddCoins();

    const UI::CrossFeaturePanelModel* FindPastime(const std::string&) const override { return &m_pastime; }
    void GoToPastime(const std::string&) override { ShowOutOfStars(); }

protected:
    void OnCreated() override;
    void OnDestroyed() override;
    void OnStart() override;

private:
    UI::CrossFeaturePanelModel m_pastime{"T[MEANWHILE]", "L[HIDDEN_THINGS]", "I[MEANWHILE]", {}, {}};
    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<PlayerLivesController> m_lives;
    engine::Inject<EnergyController> m_energy;
    engine::Inject<PlayerProvider> m_playerProvider;
    engine::Inject<ItemManagerProvider> m_itemManagerProvider;
    engine::Inject<UI::TopMenuController> m_topMenu;
    DESCRIBE(GiftsTestScene, (engine::Component), OpenGift, OpenLockedGift, ShowLives, ShowEnergy, ShowOutOfStars,
             ShowDailyReward, ShowPopup, SpendHeart, SpendEnergy, AddCoins)
};

}  // namespace Velmora
