#pragma once

#include "economy/player/player.h"
#include "events/event_currency_service.h"
#include "ui/currency/currency_stream_utils.h"
#include "ui/currency/top_menu_view.h"
#include "ui/items/item_information_view.h"

namespace Velmora::MatchThree {

// Lets one reward of a won level fly from where it was shown to where the player finds it: to its counter in the bar at
// the top or, when an event's currency has none there, to the corner where the event stands at home.
class MatchCompleteRewardCeremonyController : public engine::Tracked {
public:
    // The event currencies may be missing.
    MatchCompleteRewardCeremonyController(ItemInformation reward, PlayerInventory& inventory, UI::TopMenuView& topMenu,
                                          EventCurrencyService* eventCurrencies);

    const ItemInformation& Reward() const { return m_reward; }
    // Under this name the bar counts it, and CurrencyStreamConfigs says how it flies.
    const std::string& ViewID() const { return m_viewID; }
    // Its place among the rewards: that of its stream in the data.
    std::size_t Order() const;

    // Shows it, with a number that counts down as it flies. Without that it has a picture of its own.
    UI::ItemInformationView* CreateCounter(engine::Object* parent);

    struct Stage {
        engine::Component* owner;
        engine::Object* picture;  // where there is no counter
        engine::Object* corner;
        std::function<void(UI::CurrencyStreamConfig&)> adjust = {};
        std::function<void()> onLanded = {};
    };
    // False when it stays where it is.
    bool StartCeremony(const Stage& stage);
    // What still flies counts no more: the bar shows what the player has.
    void Finish();

private:
    UI::CurrencyStreamConfig ConfigFor(const UI::CurrencyStreamConfig& found, const Stage& stage,
                                       engine::Object& origin, engine::Object& target) const;
    void Count(int value) const;
    void ShowTotal() const;

    const ItemInformation m_reward;
    PlayerInventory& m_inventory;
    UI::TopMenuView& m_topMenu;
    EventCurrencyService* m_eventCurrencies;  // none for what lies in the inventory
    bool m_isEventCounted = false;            // by the bar
    std::string m_viewID;
    engine::Ref<UI::ItemInformationView> m_counter;
    std::unique_ptr<UI::CurrencyStreamHandler> m_stream;
};

}  // namespace Velmora::MatchThree
