#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace Velmora::Core::AppLifecycle {

// Tells plain services when the player leaves the game for something else, comes back, or quits.
class AppLifecycle : public engine::Component {
public:
    engine::Event<> OnApplicationPaused;
    engine::Event<> OnApplicationResumed;
    engine::Event<float /* seconds */> OnApplicationUpdated;
    engine::Event<> OnApplicationWillQuit;
    engine::Event<bool /* has focus */> OnApplicationFocusStateChanged;

    // Made on first use, on an object that survives scene loads.
    static AppLifecycle& GetInstance();

protected:
    void OnCreated() override;
    void Update() override;
    void OnDestroyed() override;

private:
    void OnFocusChanged(bool hasFocus);
    void OnQuitting() { OnApplicationWillQuit.Raise(); }
    DESCRIBE(AppLifecycle, (engine::Component))
};

}  // namespace Velmora::Core::AppLifecycle
