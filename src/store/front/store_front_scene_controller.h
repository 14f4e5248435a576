#pragma once

#include "analytics/performance_monitor.h"
#include "core/input/input_service.h"
#include "store/front/store_view_controller.h"
#include "ui/masks/darkening_input_blocker_controller.h"

namespace Velmora {

// The village's shop, which lies over the scene that has opened it. First the player sees what suits him, and
// everything with one more tap. When he has bought something it closes.
class StoreFrontSceneController : public engine::Component {
public:
    void OnClose();
    void ProgressToNextTab();

protected:
    void OnStart() override;

private:
    enum class TabIdentifiers { CURATED, NORMAL };

    void PopulateStore();
    void ShowCurrentTab();
    void SetIsBuying(bool isBuying);
    void OnBackButtonPressed();
    StoreViewController& CurrentView() const {
        return m_currentTab == TabIdentifiers::CURATED ? *m_curatedView : *m_fullView;
    }

    TabIdentifiers m_currentTab = TabIdentifiers::CURATED;
    bool m_closing = false;

    engine::Ref<StoreViewController> m_curatedView;
    engine::Ref<StoreViewController> m_fullView;
    std::vector<engine::Ref<UI::UIAnimatedGameComponent>> m_stall;  // what stands around the goods
    engine::Ref<UI::UIAnimatedGameComponent> m_backButton;
    engine::Ref<UI::LocalisedText> m_tabText;
    engine::Ref<UI::DarkeningInputBlockerController> m_darkening;
    engine::Ref<PopupManager> m_popupManager;
    engine::Ref<UI::TopMenuView> m_topMenu;
    engine::Inject<IAPCeremonyController> m_ceremony;
    engine::Inject<GameIapService> m_purchases;
    engine::Inject<StoreService> m_storeService;
    engine::Inject<SpecialOfferController> m_offers;
    engine::Inject<IPassForSale> m_pass;  // only for who comes from home, and not for lack of coins
    engine::Inject<GlobalRemoteSettingsProvider> m_settings;
    engine::Inject<InputService> m_inputService;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    engine::Inject<PerformanceMonitor> m_performance;
    DESCRIBE(StoreFrontSceneController, (engine::Component), m_curatedView, m_fullView, m_stall, m_backButton,
             m_tabText, m_darkening, m_popupManager, m_topMenu, OnClose, ProgressToNextTab)
};

}  // namespace Velmora
