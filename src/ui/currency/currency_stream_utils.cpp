/*
 * Splits an amount among pictures, hands them to a CurrencyStream and turns its events into
 * counting callbacks. Launches lower the remaining amount, landings report the value that arrived,
 * and completion closes the counting. Three flags carry this state to the waiting routine:
 * m_finished, m_countingFinished and m_isShutDown. Stream and handler may each end first, so they
 * refer to each other through engine::Ref.
 */
#include "ui/currency/currency_stream_utils.h"

#include <algorithm>

#include "ui/currency/top_menu_controller.h"

namespace Velmora::UI {

namespace {

// The identity type keeps the value arguments out of deduction: the callback alone decides the
// types, and the values convert to them.
template <class... Args>
void Run(const std::function<void(Args...)>& callback, std::type_identity_t<Args>... args) {
    if (callback) callback(args...);
}

}  // namespace

// Rounding the value up keeps the number within the maximum. 95 with at most 10 pictures gives a
// value of 10 and 10 pictures, the last worth 5; a minimum value of 20 gives 5 pictures, the last
// worth 15.
std::pair<int, int> CurrencyStreamUtils::GetCurrencyValues(int amount, int maxAmountOfCurrencies,
                                                           int minValuePerCurrency) {
    if (amount <= 0) return {0, 0};
    // Rounds up without adding to the amount first, which could overflow near the largest int.
    const auto divideUp = [](int a, int b) { return a / b + (a % b != 0); };
    // The maximum is raised to 1 before it divides, and the value to at least 1 before it divides
    // below, so neither can be zero.
    const int value = std::max({divideUp(amount, std::max(maxAmountOfCurrencies, 1)), minValuePerCurrency, 1});
    return {value, divideUp(amount, value)};
}

CurrencyStreamHandler::CurrencyStreamHandler(TopMenuController* topMenuController, CurrencyStreamConfig config,
                                             Callbacks callbacks)
    : m_topMenuController(topMenuController), m_streamConfig(std::move(config)), m_callbacks(std::move(callbacks)) {
    std::tie(m_valuePerCurrency, m_numberOfCurrency) = CurrencyStreamUtils::GetCurrencyValues(
        m_streamConfig.Amount, m_streamConfig.MAXAmountOfCurrencies, m_streamConfig.MINValuePerCurrency);
    m_remainingAmount = std::max(0, m_streamConfig.Amount);
}

engine::Routine CurrencyStreamHandler::PlayCurrencyStream(bool waitOnCurrencyCount) {
    m_finished = m_countingFinished = m_isShutDown = false;
    if (m_topMenuController) {
        m_topMenuController->GetTopMenu().SetItemStateUsingAnimation(m_streamConfig.TopMenuItem, false);
    }
    // The source shows the full amount before the first picture leaves.
    Run(m_callbacks.onCountUpdate, m_remainingAmount);

    CurrencyStream& stream =
        CurrencyStream::Create(m_streamConfig.CurrencyStreamContainer, m_streamConfig.CurrencySortingOrder);
    m_currencyStream = &stream;
    // The stream's callbacks can come after the handler has gone; a plain pointer would dangle
    // then, while this reference turns empty.
    const engine::Ref<CurrencyStreamHandler> self = this;
    stream.Initialise({
        .start = m_streamConfig.Origin,
        .end = m_streamConfig.Target,
        .cp1Offset = m_streamConfig.Cp1Offset,
        .cp2Offset = m_streamConfig.Cp2Offset,
        .scales = m_streamConfig.Scales,
        .travelDuration = m_streamConfig.CurrencyTravelTime,
        .timeBetweenCurrency = m_streamConfig.TimePerCurrency,
        .currencyQuantity = m_numberOfCurrency,
        .currencyTemplate = m_streamConfig.CurrencyTemplate,
        .picture = m_streamConfig.Picture,
        .onCurrencyLaunched =
            [self] {
                if (self) self->OnCurrencyLaunched();
            },
        .onFinalCurrencyLaunched =
            [self] {
                if (self) self->OnFinalCurrencyLaunched();
            },
        .onCurrencyLand =
            [self](int index) {
                if (self) self->OnCurrencyLand(index);
            },
        .onStreamCompleted =
            [self] {
                if (self) self->OnStreamCompleted();
            },
    });
    // A vanished handler or a shutdown ends the wait whatever was asked. Otherwise the last launch
    // is enough, unless the landings are wanted as well.
    const auto untilDone = engine::Until([self, waitOnCurrencyCount] {
        return !self || self->m_isShutDown || (self->m_finished && (!waitOnCurrencyCount || self->m_countingFinished));
    });
    co_await untilDone;
}

void CurrencyStreamHandler::OnCurrencyLaunched() {
    // The last picture takes just the rest: 95 in tens goes 85, 75 and so on to 5, then 0.
    m_remainingAmount -= std::min(m_valuePerCurrency, m_remainingAmount);
    Run(m_callbacks.onCountUpdate, m_remainingAmount);
}

void CurrencyStreamHandler::OnFinalCurrencyLaunched() {
    // The stream, OnStreamCompleted and Shutdown can all lead here; the exchange lets the callback
    // run once per play.
    if (!std::exchange(m_finished, true)) Run(m_callbacks.onFinalCurrencyLaunched);
}

void CurrencyStreamHandler::OnCurrencyLand(int index) {
    // A stream that is disabled midway completes while pictures still fly. Their late landings
    // must not add to a total that onCurrencyUpdate has already settled.
    if (m_countingFinished) return;
    engine::Object* container = m_streamConfig.CurrencyStreamContainer;
    const engine::Template* effect = m_streamConfig.CollectFXTemplate.Get();
    if (effect && container && !container->IsDestroyed()) {
        effect->Instantiate(container).SetWorldPosition(m_streamConfig.Target.Now());
    }
    // For 95 in tens, landing 9 brings min(10, 95 - 90) = 5. As the index follows the landings,
    // the small rest comes last, whichever picture lands then.
    Run(m_callbacks.onAddCurrency, std::min(m_valuePerCurrency, m_streamConfig.Amount - index * m_valuePerCurrency));
}

void CurrencyStreamHandler::OnStreamCompleted() {
    // Keeps the order for listeners: the final launch is reported before the completion, even if
    // some pictures never left.
    OnFinalCurrencyLaunched();
    m_countingFinished = true;
    Run(m_callbacks.onCurrencyUpdate);
    Run(m_callbacks.onCompleted);
}

void CurrencyStreamHandler::Shutdown() {
    // m_countingFinished stays false, so pictures that land after this still reach onAddCurrency
    // while the handler lives.
    m_isShutDown = true;
    OnFinalCurrencyLaunched();
    if (m_currencyStream) m_currencyStream->Shutdown();
}

}  // namespace Velmora::UI
