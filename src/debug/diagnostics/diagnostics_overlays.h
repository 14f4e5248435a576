#pragma once

#include "app/startup/application_controller.h"
#include "core/persistence/player_prefs_utils.h"
#include "debug/diagnostics/debug_output_viewer.h"

namespace Velmora {

class DebugMenuService;

// Puts up the frame rate. It stays from scene to scene, and is there from the start when the settings ask for it.
class FPSUtils : public engine::IStartable {
public:
    explicit FPSUtils(ApplicationDataProvider& application) : m_application(application) {}

    void Start() override {
        if (m_application.ShowFPS()) SetShown(true);
    }
    bool IsShown() const { return m_fpsCounter; }
    void SetShown(bool isShown);

private:
    ApplicationDataProvider& m_application;
    engine::Ref<engine::Object> m_fpsCounter;
};

// Puts up what the pictures take of the graphics memory.
class TextureMemoryUtils {
public:
    bool IsShown() const { return m_counter; }
    void SetShown(bool isShown);

private:
    engine::Ref<engine::Object> m_counter;
};

// Puts up the log. Who has switched it on finds it again at the next start, as long as he has the debug menu.
class OnScreenConsoleUtils : public engine::Tracked, public engine::IStartable {
public:
    OnScreenConsoleUtils(ApplicationDataProvider& application, PlayerPrefsUtils& preferences, DebugMenuService& menu);

    void Start() override;
    DebugOutputViewer* OnScreenConsole() const { return m_debugOutputViewer; }
    void SetOnScreenConsoleEnabled(bool isEnabled);
    // For whoever looks for something certain: puts up the log with this filter.
    void ForceOnscreenConsole(const std::string& filter, bool onlyIfInactive, bool clear);

private:
    static constexpr const char* k_preference = "console";

    void SetShown(bool isShown);

    ApplicationDataProvider& m_application;
    PlayerPrefsUtils& m_preferences;
    DebugMenuService& m_menu;
    engine::Ref<DebugOutputViewer> m_debugOutputViewer;
};

}  // namespace Velmora
