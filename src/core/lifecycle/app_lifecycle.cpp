/*
 * Turns the engine's focus and quitting events, and its frame updates, into events that plain code
 * can listen to. GetInstance makes the shared component on demand; its creation subscribes it to
 * the engine, and its destruction takes both subscriptions back.
 */
#include "core/lifecycle/app_lifecycle.h"

#include "engine/app/main_loop.h"
#include "engine/input/input.h"
#include "engine/scene/object.h"

namespace Velmora::Core::AppLifecycle {

namespace {

engine::Ref<AppLifecycle> s_instance;

}  // namespace

AppLifecycle& AppLifecycle::GetInstance() {
    if (!s_instance) {
        engine::Object& object = engine::Object::Create("AppLifecycle parent");
        object.KeepAcrossScenes();
        s_instance = &object.Add<AppLifecycle>();
    }
    return *s_instance;
}

void AppLifecycle::OnCreated() {
    engine::Input::FocusEvent().Add(this, &AppLifecycle::OnFocusChanged);
    engine::MainLoop::QuittingEvent().Add(this, &AppLifecycle::OnQuitting);
}

// The engine's events were given this object's address, so they must let go of it before it is
// gone.
void AppLifecycle::OnDestroyed() {
    engine::Input::FocusEvent().RemoveAll(this);
    engine::MainLoop::QuittingEvent().RemoveAll(this);
}

void AppLifecycle::Update() { OnApplicationUpdated.Raise(engine::Time::Delta()); }

// A window without focus is what a phone calls a game in the background.
void AppLifecycle::OnFocusChanged(bool hasFocus) {
    (hasFocus ? OnApplicationResumed : OnApplicationPaused).Raise();
    // Raised after the pause or resume event, so its listeners hear of the same change second.
    OnApplicationFocusStateChanged.Raise(hasFocus);
}

}  // namespace Velmora::Core::AppLifecycle
