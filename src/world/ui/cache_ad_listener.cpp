/*
 * Turns advert signals into requests and repeats those that fail. RequestAd and TryAgain call each
 * other in turn, a chain that ends once an advert is there, the placement is disabled or the
 * listener is gone.
 */
#include "world/ui/cache_ad_listener.h"

#include <algorithm>

#include "engine/base/signal_bus.h"

namespace Velmora {

CacheAdListener::CacheAdListener(engine::SignalBus& signalBus) {
    signalBus.Subscribe<CacheAdSignal>(this, &CacheAdListener::OnCacheAdSignal);
}

void CacheAdListener::OnCacheAdSignal(const CacheAdSignal& signal) {
    if (const auto placement = engine::EnumFromName<AdPlacements>(signal.Context)) RequestAd(*placement, 1);
}

void CacheAdListener::RequestAd(AdPlacements placement, float secondsToNextTry) {
    if (!m_adverts || !m_adverts->IsAdEnabled(placement)) return;
    // The answer may come after the listener's end, hence the check in the callback.
    const engine::Ref<CacheAdListener> self = this;
    m_adverts->RequestAd(placement, [self, placement, secondsToNextTry](bool isThere) {
        if (self && !isThere) engine::RoutineRunner::Start(self->TryAgain(placement, secondsToNextTry), self.Get());
    });
}

engine::Routine CacheAdListener::TryAgain(AdPlacements placement, float seconds) {
    co_await engine::Seconds(seconds);
    // The pauses are 1, 2, 4 and so on up to 256 seconds, then 300 each time.
    RequestAd(placement, std::min(seconds * 2, 300.0f));
}

}  // namespace Velmora
