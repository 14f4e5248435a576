/*
 * The constructor settles what kind of reward this is: an item of the inventory, an event's
 * currency that the bar counts, or one that it doesn't. StartCeremony then finds both ends of the
 * flight and gives a new stream its callbacks, through which Count adds to the bar and ShowTotal
 * sets it to what is owned. Both branch on m_eventCurrencies and m_isEventCounted, which stay as
 * the constructor left them. A counter that is wanted must be created before StartCeremony, which
 * otherwise takes the stage's picture. Finish drops the stream and sets the bar right.
 */
#include "match3/flow/match_complete_reward_ceremony_controller.h"

#include "engine/base/resources.h"

namespace Velmora::MatchThree {

namespace {

// Things fly off as large as they were shown, and arrive as large as the icon of their counter.
engine::Vec2 ScaleToCover(const engine::Object& place) {
    constexpr float k_sizeOfFlyingPictures = 76;
    // Only the height counts, and both axes get the same scale, so the picture keeps its
    // proportions: a place 152 high gives 152 / 76 = 2, one 38 high gives 0.5.
    const float scale = place.WorldBounds().height / k_sizeOfFlyingPictures;
    return {scale, scale};
}

std::shared_ptr<const UI::CurrencyStreamConfigs> Configs() {
    return engine::Resources::Record<UI::CurrencyStreamConfigs>(UI::CurrencyStreamConfigs::k_path);
}

}  // namespace

MatchCompleteRewardCeremonyController::MatchCompleteRewardCeremonyController(ItemInformation reward,
                                                                             PlayerInventory& inventory,
                                                                             UI::TopMenuView& topMenu,
                                                                             EventCurrencyService* eventCurrencies)
    : m_reward(std::move(reward)), m_inventory(inventory), m_topMenu(topMenu), m_viewID(m_reward.ItemID) {
    const EventCurrencyData* currency =
        eventCurrencies ? eventCurrencies->TryGetEventCurrencyData(m_reward.ItemID) : nullptr;
    // The service is kept only if it knows this item. Everywhere below, a pointer that isn't null
    // therefore means that the reward is an event's currency, not just that events exist.
    m_eventCurrencies = currency ? eventCurrencies : nullptr;
    if (!currency) return;
    m_isEventCounted = currency->UsesTopMenuView;
    // An inventory item has returned by now and keeps its own ID as the view's name.
    m_viewID = m_isEventCounted ? EventCurrencyService::k_currencyViewID : "SeasonPassCurrency";
}

std::size_t MatchCompleteRewardCeremonyController::Order() const {
    const auto configs = Configs();
    // Counts the entries that stand before the reward's own. An ID that isn't among them gives
    // their full number, so with three entries it gets 3 and sorts behind 0, 1 and 2.
    std::size_t order = 0;
    for (const auto& [id, config] : configs->Configs) {
        if (id == m_viewID) break;
        ++order;
    }
    return order;
}

UI::ItemInformationView* MatchCompleteRewardCeremonyController::CreateCounter(engine::Object* parent) {
    m_counter = UI::ItemInformationView::Create(UI::ItemInformationView::ViewType::Default, parent);
    if (m_counter) m_counter->Setup(m_reward);
    return m_counter;
}

bool MatchCompleteRewardCeremonyController::StartCeremony(const Stage& stage) {
    const auto configs = Configs();
    const UI::CurrencyStreamConfig* found = configs->Configs.Find(m_viewID);
    engine::Object* target = m_topMenu.GetViewIconTransform(m_viewID);
    // Only an event's currency may fall back on the corner. An inventory item without an icon in
    // the bar doesn't fly.
    if (!target && m_eventCurrencies) target = stage.corner;
    engine::Object* shown = m_counter ? &m_counter->GetObject() : stage.picture;
    // This comes before any number is touched, so a refusal leaves the bar as it was and the
    // caller has nothing to undo.
    if (!found || !target || !shown) return false;
    engine::Object* icon = m_counter ? m_counter->GetIconTransform() : nullptr;

    UI::CurrencyStreamHandler::Callbacks callbacks;
    callbacks.onCountUpdate = [view = m_counter](int remaining) {
        if (view) view->SetCostText(remaining);
    };
    // This callback and the next use the controller itself, so it must still exist whenever the
    // stream calls them.
    callbacks.onAddCurrency = [this](int value) { Count(value); };
    callbacks.onCurrencyUpdate = [this] { ShowTotal(); };
    callbacks.onFinalCurrencyLaunched = [from = engine::Ref(shown)] {
        if (from) from->SetActive(false);
    };
    callbacks.onCompleted = stage.onLanded;
    // It is the player's already; the bar counts it as it lands.
    if (m_isEventCounted) {
        // The total must be set first, since Count only adds to what is shown. With 120 owned, 20
        // of them from this reward, the bar goes to 120, then back to 100, and the landings can
        // bring it up to 120 again.
        ShowTotal();
        Count(-m_reward.Quantity);
    }
    m_stream = std::make_unique<UI::CurrencyStreamHandler>(
        nullptr, ConfigFor(*found, stage, icon ? *icon : *shown, *target), std::move(callbacks));
    stage.owner->StartRoutine(m_stream->PlayCurrencyStream(true));
    return true;
}

UI::CurrencyStreamConfig MatchCompleteRewardCeremonyController::ConfigFor(const UI::CurrencyStreamConfig& found,
                                                                          const Stage& stage, engine::Object& origin,
                                                                          engine::Object& target) const {
    // Works on a copy, so that the amount, places and scales of this flight don't get into the
    // shared record.
    UI::CurrencyStreamConfig config = found;
    config.Amount = m_reward.Quantity;
    // An event's currency flies with the sprite it was shown with, if its origin has an image.
    // Other rewards keep the picture from the data.
    if (const auto* image = m_eventCurrencies ? origin.Get<engine::Image>() : nullptr)
        config.Picture = image->GetSprite();
    config.Origin = {&origin, {}};
    config.Target = {&target, {}};
    config.Scales = {ScaleToCover(origin), ScaleToCover(target)};
    config.CurrencyStreamContainer = &stage.owner->GetObject();
    // Comes last, so that the stage can override whatever was set above.
    if (stage.adjust) stage.adjust(config);
    return config;
}

void MatchCompleteRewardCeremonyController::Count(int value) const {
    if (m_isEventCounted) return m_eventCurrencies->IncrementPrimaryEventCurrencyView(value);
    // An event's currency without a counter in the bar has no number to change, and must not reach
    // the inventory's views below.
    if (m_eventCurrencies) return;
    UI::CurrencyView* view = m_topMenu.FindView(m_viewID);
    // A league's trophies lie in no inventory.
    if (view && !view->ShowsInventory()) view->SetCurrency(view->TotalCurrency() + value);
    else m_inventory.AddItemToInventoryViews(m_reward.ItemID, value);
}

void MatchCompleteRewardCeremonyController::ShowTotal() const {
    // An event's currency that the bar doesn't count matches neither branch, so nothing is changed
    // for it.
    if (!m_eventCurrencies) m_inventory.SyncViewsWithInventory(m_reward.ItemID);
    else if (m_isEventCounted) m_eventCurrencies->SetPrimaryCurrencyView(m_reward.ItemID);
}

void MatchCompleteRewardCeremonyController::Finish() {
    // The stream is dropped before the total is set, so that the total has the last word over what
    // had been added on the way.
    m_stream.reset();
    ShowTotal();
}

}  // namespace Velmora::MatchThree
