#pragma once

#include <optional>
#include <string>
#include <vector>

#include "economy/player/player.h"
#include "ui/currency/currency_view.h"
#include "ui/currency/top_menu_items.h"

namespace Velmora::UI {

// The bar at the top of the screen with the player's counters and the settings button. Keeps the counters in step with
// the inventory, and shows what a scene, popup or ceremony asks for. Its template holds a CurrencyView for each
// counter.
class TopMenuView : public engine::Component {
public:
    static constexpr int k_executionOrder = 100;  // made behind its counters
    using Callback = std::function<void()>;

    // What is shown now.
    TopMenuItems CurrentState() const { return m_currentState; }
    // At once.
    void SetItemsState(TopMenuItems state);
    // With animations for what changes. The flag is for the buttons that offer more.
    void SetItemStateUsingAnimation(TopMenuItems requiredState, bool enableContextInteraction);
    void SetItemOptionalInteractionState(TopMenuItems state, bool isInteractive);
    void HideAllViews(bool hideSettingsButton) {
        SetItemsState(hideSettingsButton ? TopMenuItems::None : TopMenuItems::Settings);
    }

    // One counter, by the id of its item. The callback comes at once when there is no such counter.
    void PresentCurrencyView(const std::string& type, Callback onComplete = {});
    void DismissCurrencyView(const std::string& type, Callback onComplete = {});
    void PresentOptionsMenuButton(Callback onComplete = {});
    void DismissOptionMenuButton(Callback onComplete = {});

    // None when the bar has no such counter.
    CurrencyView* FindView(const std::string& type) const;
    // Where won things fly to.
    engine::Object* GetViewIconTransform(const std::string& type) const;
    std::optional<engine::Vec3> GetPositionForView(const std::string& type) const;
    std::optional<engine::Vec2> GetGlobalScaleForView(const std::string& type) const;
    bool ContextInteractionAvailable() const { return m_contextInteractionAvailable; }

    // None for items that have no counter here.
    static TopMenuItems ConvertIDToTopMenuItemID(const std::string& type);

protected:
    void OnCreated() override;

private:
    void PopulateFromInventory(CurrencyView& view);
    void UpdateView(const ItemInformation& item);

    engine::Ref<UIAnimatedGameComponent> m_optionsView;
    std::vector<engine::Ref<CurrencyView>> currencyViewList;  // all below
    engine::Inject<PlayerProvider> m_playerProvider;
    TopMenuItems m_startsWith = TopMenuItems::None;
    TopMenuItems m_currentState = TopMenuItems::None;
    bool m_contextInteractionAvailable = false;
    DESCRIBE(TopMenuView, (engine::Component), m_optionsView, m_startsWith)
};

}  // namespace Velmora::UI
