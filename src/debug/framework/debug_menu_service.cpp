/*
 * Decides whether this run has a debug menu, builds it once, and leads the key, the gesture and
 * the access button to the same DebugMenu::Show. Settings from the operators arrive through
 * OnRemoteSettingsUpdated, which can also shut a menu that is already there. The stored mark of a
 * debug player decides whether a required password is still asked for; OnHideDebug removes it.
 */
#include "debug/framework/debug_menu_service.h"

#include "debug/framework/debug_texts.h"
#include "engine/base/resources.h"
#include "engine/input/input.h"
#include "engine/input/touch_router.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

REGISTER_COMPONENT(DebugMenuAccessButton);

// --- who has given the password

bool DebugMenuStorage::IsDebugPlayer() const { return DebugTexts::Lower(m_preferences.GetText(KStorageKey)) == "true"; }

void DebugMenuStorage::SetIsDebugPlayer(bool isDebugPlayer) {
    // Leaves early to spare a save when nothing changes. Reading ignores case, so the "True"
    // written below counts as "true".
    if (IsDebugPlayer() == isDebugPlayer) return;
    m_preferences.SetText(KStorageKey, isDebugPlayer ? "True" : "False");
    m_preferences.Save();
}

// --- the service

DebugMenuService::DebugMenuService(GlobalRemoteSettingsProvider& settings, engine::Preferences& preferences,
                                   GestureService& gestures)
    : m_provider(settings), m_storage(preferences), m_gestures(gestures) {
    m_provider.OnRemoteSettingsUpdated.Add(this, &DebugMenuService::OnRemoteSettingsUpdated);
}

DebugMenuService::~DebugMenuService() = default;

void DebugMenuService::OpenForThisRun() {
    // Must be set before Open, which reads the settings and applies this flag to them.
    m_isOpenForThisRun = true;
    Open();
}

void DebugMenuService::OpenWhenEnabled() {
    OnRemoteSettingsUpdated();
    if (m_remoteSettings.enabled) Open();
}

void DebugMenuService::Open() {
    // A second call, say OpenWhenEnabled after OpenForThisRun, keeps the window that is there.
    if (m_debugMenu) return;
    OnRemoteSettingsUpdated();
    m_settings = engine::Resources::Record<DebugMenuSettings>(DebugMenuSettings::k_path);
    engine::Object& window = m_settings->debugMenuTemplate.Instantiate();
    window.KeepAcrossScenes();
    m_debugMenu = window.Get<DebugMenu>();
    if (!m_debugMenu) return;
    m_debugMenu->Init(*this);
    m_debugMenu->Close();
    m_accessButton = &m_settings->accessButtonTemplate.Instantiate();
    m_accessButton->KeepAcrossScenes();
    if (auto* button = m_accessButton->GetInChildren<DebugMenuAccessButton>()) button->Initialise(*this);
    m_gesture = std::make_unique<SecretGestureRecognizer>(m_gestures);
    m_gesture->OnGesture.Add(this, &DebugMenuService::OnShowDebugMenu);
    // Last, so that listeners find the window, the button and the gesture in place.
    OnOpenedEvent();
}

void DebugMenuService::OnRemoteSettingsUpdated() {
    // Without data the last known settings stay.
    if (const auto settings = m_provider.TryGetDataModelCopy<DebugMenuOTASettings>()) m_remoteSettings = *settings;
    // Done at every update, as the copy above would bring the operators' values back.
    if (m_isOpenForThisRun) {
        m_remoteSettings.enabled = true;
        m_remoteSettings.passwordRequired = false;
    }
    if (!m_debugMenu) return;
    if (!m_remoteSettings.enabled) OnHideDebug();
    m_accessButton->SetActive(m_remoteSettings.enabled);
}

void DebugMenuService::Update() {
    if (!m_debugMenu) return;
    const bool isOpen = m_debugMenu->GetObject().IsActive();
    // This key comes before HearsKeys, so a tester who still has to give the password can open the
    // window.
    if (engine::Input::WasKeyPressed(m_settings->key)) return isOpen ? CloseDebugMenu() : OnShowDebugMenu();
    if (isOpen || !HearsKeys()) return;
    // Who types means letters.
    const engine::Object* selected = engine::TouchRouter::Selected();
    if (selected && selected->Get<engine::TextInput>()) return;
    for (const std::string& key : engine::Input::PressedKeys()) {
        if (const std::string* language = m_settings->languageKeys.Find(key))
            LocalisationUtils::ChangeLanguage(*language);
    }
}

void DebugMenuService::OnShowDebugMenu() {
    if (m_debugMenu) m_debugMenu->Show();
}

void DebugMenuService::CloseDebugMenu() {
    if (m_debugMenu) m_debugMenu->Close();
}

void DebugMenuService::OnHideDebug() {
    m_storage.SetIsDebugPlayer(false);
    CloseDebugMenu();
    OnHiddenEvent();
}

// --- its button

void DebugMenuAccessButton::ShowDebugMenu() {
    const DebugMenuOTASettings& settings = m_service->RemoteSettings();
    if (!settings.enabled) return;
    // With 5 taps asked for, the fifth opens the menu and the count starts over; a known debug
    // player gets in with the first.
    const bool isEnough = ++m_numClicks >= settings.numClicksToOpen;
    if (isEnough) m_numClicks = 0;
    if (isEnough || m_service->Storage().IsDebugPlayer()) m_service->OnShowDebugMenu();
}

}  // namespace Velmora
