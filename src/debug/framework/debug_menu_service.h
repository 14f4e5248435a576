#pragma once

#include "core/input/gesture_service.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "debug/framework/debug_menu.h"
#include "debug/framework/secret_gesture_recognizer.h"

namespace Velmora {

// The one door to the debug menu. It stands open for runs that were started with it, and for builds in which the
// operators have opened it before the start; for all others there is neither window nor key nor button.
class DebugMenuService : public engine::Tracked, public engine::IUpdatable {
public:
    DebugMenuService(GlobalRemoteSettingsProvider& settings, engine::Preferences& preferences,
                     GestureService& gestures);
    ~DebugMenuService() override;

    // Without a password, and whatever the operators say.
    void OpenForThisRun();
    // When the settings are as they will be for this run.
    void OpenWhenEnabled();
    void Update() override;

    bool IsThere() const { return m_debugMenu; }
    const DebugMenuSettings& Settings() const { return *m_settings; }
    const DebugMenuOTASettings& RemoteSettings() const { return m_remoteSettings; }
    DebugMenuStorage& Storage() { return m_storage; }
    // Nobody has to give a password, or this tester has.
    bool IsTrusted() const { return !m_remoteSettings.passwordRequired || m_storage.IsDebugPlayer(); }
    // Its other keys are for testers only: operators may have opened it in a build that everybody plays.
    bool HearsKeys() const { return m_debugMenu && m_remoteSettings.enabled && IsTrusted(); }

    void OnShowDebugMenu();
    void CloseDebugMenu();
    // Puts the menu away with everything that belongs to it, and forgets the tester.
    void OnHideDebug();
    // Both go with the menu.
    engine::Event<> OnHiddenEvent;
    // This run has the menu.
    engine::Event<> OnOpenedEvent;
    DebugMenu* Window() const { return m_debugMenu; }

private:
    void Open();
    void OnRemoteSettingsUpdated();

    GlobalRemoteSettingsProvider& m_provider;
    DebugMenuStorage m_storage;
    GestureService& m_gestures;
    std::shared_ptr<const DebugMenuSettings> m_settings;
    DebugMenuOTASettings m_remoteSettings;
    std::unique_ptr<SecretGestureRecognizer> m_gesture;
    engine::Ref<DebugMenu> m_debugMenu;
    engine::Ref<engine::Object> m_accessButton;
    bool m_isOpenForThisRun = false;
};

// Opens the menu, after as many taps as the operators ask for.
class DebugMenuAccessButton : public engine::Component {
public:
    void Initialise(DebugMenuService& service) { m_service = &service; }
    void ShowDebugMenu();

private:
    int m_numClicks = 0;
    engine::Ref<DebugMenuService> m_service;
    DESCRIBE(DebugMenuAccessButton, (engine::Component), ShowDebugMenu)
};

}  // namespace Velmora
