#pragma once

#include "analytics/advertisement_service.h"
#include "engine/base/container.h"
#include "engine/base/routine.h"
#include "world/story/story_signals.h"

namespace engine {
class SignalBus;
}

namespace Velmora {

// Sees to it that an advert is at hand before it is offered: asks again, less and less often, until there is one.
class CacheAdListener : public engine::Tracked {
public:
    explicit CacheAdListener(engine::SignalBus& signalBus);
    void OnCacheAdSignal(const CacheAdSignal& signal);

private:
    void RequestAd(AdPlacements placement, float secondsToNextTry);
    engine::Routine TryAgain(AdPlacements placement, float seconds);

    engine::Inject<IAdvertisementService> m_adverts;
};

}  // namespace Velmora
