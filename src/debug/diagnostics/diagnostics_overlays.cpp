/*
 * Creates the testers' overlays from their prefabs and destroys them again, keeping them across
 * scenes in between. The reference to an overlay is also its state, so asking for what is already
 * there creates nothing twice. The console follows the debug menu as well, and goes when the menu
 * is hidden.
 */
#include "debug/diagnostics/diagnostics_overlays.h"

#include "debug/framework/debug_menu_service.h"
#include "engine/scene/template.h"

namespace Velmora {

namespace {

void Show(engine::Ref<engine::Object>& overlay, bool isShown, const char* prefab) {
    if (isShown == (overlay != nullptr)) return;
    // The reference is emptied before the object is destroyed, so the overlay counts as hidden at
    // once.
    if (!isShown) return std::exchange(overlay, nullptr)->Destroy();
    overlay = &engine::TemplateLink(prefab).Instantiate();
    overlay->KeepAcrossScenes();
}

}  // namespace

void FPSUtils::SetShown(bool isShown) {
    m_application.SetShowFPS(isShown);
    Show(m_fpsCounter, isShown, "Prefabs/UI/Popups/Debug/FPSCounter");
}

void TextureMemoryUtils::SetShown(bool isShown) {
    Show(m_counter, isShown, "Prefabs/UI/Popups/Debug/TextureMemoryCounter");
}

OnScreenConsoleUtils::OnScreenConsoleUtils(ApplicationDataProvider& application, PlayerPrefsUtils& preferences,
                                           DebugMenuService& menu)
    : m_application(application), m_preferences(preferences), m_menu(menu) {
    menu.OnOpenedEvent.Add(this, [this] {
        const bool wasShown = m_preferences.TryGetPlayerBool(k_preference).value_or(false);
        // Goes through SetShown and not SetOnScreenConsoleEnabled, so a console that the remote
        // settings start is not stored as the player's own wish.
        if (wasShown || m_menu.RemoteSettings().autoStartConsoleOnDevice) SetShown(true);
    });
    // Leaves the preference as it is, so the next opening of the menu can bring the console back.
    menu.OnHiddenEvent.Add(this, [this] { SetShown(false); });
}

void OnScreenConsoleUtils::Start() {
    if (m_application.ShowConsole()) SetShown(true);
}

void OnScreenConsoleUtils::SetOnScreenConsoleEnabled(bool isEnabled) {
    m_preferences.SetPlayerBool(k_preference, isEnabled);
    SetShown(isEnabled);
}

void OnScreenConsoleUtils::ForceOnscreenConsole(const std::string& filter, bool onlyIfInactive, bool clear) {
    if (onlyIfInactive && m_debugOutputViewer) return;
    SetOnScreenConsoleEnabled(true);
    // The prefab may not have yielded a viewer, even though it was just asked for.
    if (!m_debugOutputViewer) return;
    if (clear) m_debugOutputViewer->OnClearPressed();
    m_debugOutputViewer->ChangeFilterValue(filter);
}

void OnScreenConsoleUtils::SetShown(bool isShown) {
    // Stands before the early return, so the application's flag is set even when the viewer is
    // already in the wanted state.
    m_application.SetShowConsole(isShown);
    if (isShown == (m_debugOutputViewer != nullptr)) return;
    if (!isShown) return std::exchange(m_debugOutputViewer, nullptr)->GetObject().Destroy();
    m_debugOutputViewer = engine::Instantiate<DebugOutputViewer>("Prefabs/UI/Popups/Debug/DebugOutputViewer");
    if (m_debugOutputViewer) m_debugOutputViewer->GetObject().KeepAcrossScenes();
}

}  // namespace Velmora
