/*
 * Reads an event's settings from its components: criteria as text or whole numbers, and the shop
 * prizes from a JSON asset that the view component names. A bad number or a missing asset throws
 * with the event's ID in the message.
 */
#include "events/token_shop/token_and_shop_event_content.h"

#include <charconv>

#include "events/live/kzr_event.h"

namespace Velmora {

REGISTER_EVENT_COMPONENT(TokenAndShopEventComponentView);

TokenAndShopEventComponentProxy::TokenAndShopEventComponentProxy(const KZREvent& event)
    : m_event(event), m_view(event.TryGetFirstComponentByType<TokenAndShopEventComponentView>()->data) {}

// The first criterion of the type wins; without one the text is empty, which GetNumber rejects.
std::string TokenAndShopEventComponentProxy::GetCriterionValue(const std::string& type) const {
    for (const auto* criterion : m_event.GetComponentsByType<ComponentCriterionModel>()) {
        if (criterion->data.type == type) return criterion->data.value;
    }
    return {};
}

int TokenAndShopEventComponentProxy::GetNumber(const std::string& type) const {
    const std::string value = GetCriterionValue(type);
    int number = 0;
    const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
    // The whole text must be the number: for "12a" the parser reads 12 without an error but stops
    // at the "a", so the second test fails.
    if (error == std::errc() && end == value.data() + value.size()) return number;
    throw std::runtime_error(fmt::format("{}: the criterion \"{}\" is no number: \"{}\"", m_event.Id(), type, value));
}

ShopPrizeDataFile TokenAndShopEventComponentProxy::GetShopPrizes() const {
    const auto text = m_event.GetJSONAsset(m_view.shopPrizeDataRel);
    if (!text)
        throw std::runtime_error(fmt::format("{}: there is no asset \"{}\"", m_event.Id(), m_view.shopPrizeDataRel));
    const std::string source = m_event.Id() + "/" + m_view.shopPrizeDataRel;
    return engine::FromJson<ShopPrizeDataFile>(engine::ParseJson(*text, source), source);
}

}  // namespace Velmora
