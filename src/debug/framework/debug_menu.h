#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/input/keyboard_claim.h"
#include "debug/framework/debug_menu_page.h"
#include "debug/framework/debug_menu_settings.h"

namespace Velmora {

class DebugMenuService;

enum class DebugMenuState { PasswordSection, LandingPage, ViewingPage };

// The window of the debug menu: asks for the password, offers the pages, and shows one at a time. It outlives scenes,
// and opens its page anew when the scene under it changes.
class DebugMenu : public engine::Component {
public:
    static constexpr const char* kDefaultTitle = "Debug Menu";

    // Makes all pages; none of them is open yet.
    void Init(DebugMenuService& service);
    void Show();
    // Puts the window away; it opens again at the same page.
    void Close() { GetObject().SetActive(false); }
    // The password will be asked for again.
    void Hide();
    void SetState(DebugMenuState state);
    DebugMenuState State() const { return m_state; }

    void OpenPage(const std::string& id);
    // To the page above, from there to the first view, and out.
    void Back();
    void SubmitPassword();
    void ResetSearch();
    void OnSearchTermUpdated(const std::string& term);
    // Opens everything for the current scene in a popup of that scene.
    void OpenSceneMenu();

    // None when no page has this name.
    DebugMenuPage* GetPage(const std::string& id) const;
    const std::string& CurrentPageID() const { return m_currentPageID; }
    const std::vector<engine::Ref<DebugMenuPageButton>>& Buttons() const { return m_buttons; }

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void Update() override;
    void OnDisabled() override;

private:
    void CreatePageFromTemplate(const engine::TemplateLink& page, DebugMenuPage* parent);
    void ConstructLandingPage();
    void OnSceneEnded();

    engine::Ref<engine::Object> m_pageRoot;
    engine::Ref<engine::Object> m_landingPageRoot;
    engine::Ref<engine::Object> m_buttonRoot;
    engine::Ref<engine::Object> m_topPanel;
    engine::Ref<engine::Label> m_title;
    engine::Ref<engine::Object> m_closeButton;
    engine::Ref<engine::Object> m_hideButton;
    engine::Ref<engine::Object> m_backButton;
    engine::Ref<engine::Object> m_sceneMenuButton;
    engine::Ref<engine::TextInput> m_searchBar;
    engine::Ref<engine::TextInput> m_passwordField;
    engine::Ref<engine::Object> m_passwordPanel;

    DebugMenuState m_state = DebugMenuState::PasswordSection;
    std::vector<engine::Ref<DebugMenuPage>> m_pages;  // each before those below it
    std::vector<engine::Ref<DebugMenuPageButton>> m_buttons;
    std::string m_currentPageID;
    bool m_hasSceneChanged = false;
    std::optional<KeyboardClaim> m_keyboard;
    engine::Ref<DebugMenuService> m_service;
    DESCRIBE(DebugMenu, (engine::Component), m_pageRoot, m_landingPageRoot, m_buttonRoot, m_topPanel, m_title,
             m_closeButton, m_hideButton, m_backButton, m_sceneMenuButton, m_searchBar, m_passwordField,
             m_passwordPanel, Close, Hide, Back, SubmitPassword, OpenSceneMenu)
};

}  // namespace Velmora
