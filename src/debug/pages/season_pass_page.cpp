/*
 * Shows the state of the season pass events and lets a tester move through the active one. Each
 * change first asks the event controller for the active event and does nothing when there is none.
 * Tiers are moved by setting the token count, the premium pass by giving or taking its unlockable,
 * and rewards are collected up to the tier the event then reports. Collecting ends by entering the
 * scene again, while the two popup buttons close the menu before they show anything.
 */
#include "debug/framework/debug_menu_items.h"
#include "debug/framework/debug_menu_service.h"
#include "debug/framework/debug_travel.h"
#include "economy/unlockables/unlockable_service.h"
#include "events/season/home/world_builder_season_pass_ui_controller.h"

namespace Velmora {

namespace {

// How far the player is in the season, what he has of it, and what he is offered there.
class SeasonPassPage : public DebugPage {
public:
    static constexpr const char* k_scene = "WorldBuilderScene";

    SeasonPassPage(SeasonPassEventController& seasons, const SeasonPassRewards& rewards, UnlockableService& unlockables,
                   WorldBuilderSeasonPassUIController& popups, DebugTravel& travel, DebugMenuService& menu)
        : m_seasons(seasons),
          m_rewards(rewards),
          m_unlockables(unlockables),
          m_popups(popups),
          m_travel(travel),
          m_menu(menu) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginRow();
        items.AddText([this] { return StateOfSeason(); });
        items.AddButton("Toggle Premium Pass", [this] { TogglePremiumPass(); });
        items.AddMultiStepItem(
            "Tiers", {1, 5},
            [this] { return m_seasons.GetActiveEvent() ? m_seasons.GetActiveEvent()->CurrentTier() : 0; },
            [this](int step) { ChangeTier(step); });
        items.BeginGrid();
        items.AddButton("Collect Available Free", [this] { Collect({TierRewardType::Free}); });
        items.AddButton("Collect Available Premium", [this] { Collect({TierRewardType::Premium}); });
        items.AddButton("Collect All Available", [this] { Collect({TierRewardType::Free, TierRewardType::Premium}); });
        items.AddButton("Show Mid-Event Premium Pass Purchase Popup", [this] {
            // The menu goes first, so that the popup does not come up while the menu is still
            // open.
            m_menu.CloseDebugMenu();
            m_popups.ShowMidEventPurchasePopup();
        });
        items.AddButton("Show Season Pass Ending Soon Popup (Test)", [this] {
            m_menu.CloseDebugMenu();
            m_popups.ShowSeasonPassEndingSoonPopupTest();
        });
    }

private:
    std::string StateOfSeason() const {
        std::string text;
        // Each season adds a sentence with a space behind it, so the fallback below appears only
        // when the controller lists no season at all.
        for (const SeasonPassEventData* season : m_seasons.GetEvents())
            text += fmt::format("{} is {}. ", season->Theme, engine::EnumName(season->EventState));
        return text.empty() ? "There is no season." : text;
    }

    void TogglePremiumPass() {
        const SeasonPassEventData* season = m_seasons.GetActiveEvent();
        if (!season) return;
        if (season->HasPurchasedPremiumPass()) m_unlockables.RemoveUnlockable(season->PremiumPassUnlockableID());
        else m_unlockables.AwardUnlockable(season->PremiumPassUnlockableID());
    }

    void ChangeTier(int step) {
        const SeasonPassEventData* season = m_seasons.GetActiveEvent();
        if (!season) return;
        // The tier is held between 0 and the last one: with 10 tiers, a step of 5 from tier 7
        // gives 12 and ends at 9, and a step of -5 from tier 3 ends at 0.
        const int tier = std::clamp(season->CurrentTier() + step, 0, static_cast<int>(season->Tiers.size()) - 1);
        // The tokens are set, not raised, to the total for that tier, so a step back takes tokens
        // away.
        season->Tokens().SetQuantity(season->Tiers[static_cast<std::size_t>(tier)].TotalTokensNeeded);
    }

    // Home is entered anew, since it shows what the player has got.
    void Collect(const std::vector<TierRewardType>& types) {
        SeasonPassEventData* season = m_seasons.GetActiveEvent();
        if (!season) return;
        for (const TierRewardType type : types) {
            // The toggle can only give the pass here, since it is reached only when the player
            // lacks it.
            if (type == TierRewardType::Premium && !season->HasPurchasedPremiumPass()) TogglePremiumPass();
            // The current tier counts too: at tier 3 the rewards of tiers 0, 1, 2 and 3 are
            // collected for each type.
            for (int tier = 0; tier <= season->CurrentTier(); ++tier)
                m_rewards.Collect(*season, *season->TryGetTierReward(tier, type));
        }
        m_travel.EnterAgain();
    }

    SeasonPassEventController& m_seasons;
    const SeasonPassRewards& m_rewards;
    UnlockableService& m_unlockables;
    WorldBuilderSeasonPassUIController& m_popups;
    DebugTravel& m_travel;
    DebugMenuService& m_menu;
};
REGISTER_DEBUG_PAGE(SeasonPassPage);

}  // namespace

}  // namespace Velmora
