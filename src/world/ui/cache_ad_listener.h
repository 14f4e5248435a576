#pragma once

#include <functional>
#include <string>

#include "engine/base/container.h"
#include "engine/base/routine.h"
#include "world/story/story_signals.h"

namespace engine {
class SignalBus;
}

namespace Velmora {

// Who has adverts binds this. Nobody does yet.
class IAdvertCache {
public:
    virtual ~IAdvertCache() = default;
    // Fetches one for that place in the game, and tells whether it is there.
    virtual void RequestAd(const std::string& placement, std::function<void(bool)> onDone) = 0;
};

// Sees to it that an advert is at hand before it is offered: asks again, less and less often, until there is one.
class CacheAdListener : public engine::Tracked {
public:
    explicit CacheAdListener(engine::SignalBus& signalBus);
    void OnCacheAdSignal(const CacheAdSignal& signal) { RequestAd(signal.Context, 1); }

private:
    void RequestAd(const std::string& placement, float secondsToNextTry);
    engine::Routine TryAgain(std::string placement, float seconds);

    engine::Inject<IAdvertCache> m_adverts;
};

}  // namespace Velmora
