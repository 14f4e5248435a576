/*
 * Builds the pages of the debug window once, then switches between a password view, a landing view
 * with buttons for the root pages, and one open page. SetState decides which panels are shown, and
 * OpenPage goes through it first. The name in m_currentPageID links the views: it outlasts Close,
 * so Show can return to the page, and the landing view clears it. Init must come before Show,
 * which needs the service and the pages that are set there.
 */
#include "debug/framework/debug_menu.h"

#include <algorithm>

#include "debug/framework/debug_menu_service.h"
#include "debug/framework/debug_popup.h"
#include "debug/framework/debug_texts.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"

namespace Velmora {

REGISTER_COMPONENT(DebugMenu);

// --- the pages

void DebugMenu::Init(DebugMenuService& service) {
    m_service = &service;
    for (const engine::TemplateLink& page : service.Settings().rootPageTemplates) CreatePageFromTemplate(page, nullptr);
    m_pageRoot->SetActive(false);
    ConstructLandingPage();
}

// Each page can be found by whatever leads to a page below it.
void DebugMenu::CreatePageFromTemplate(const engine::TemplateLink& page, DebugMenuPage* parent) {
    engine::Object& made = page.Instantiate(m_pageRoot);
    made.Stretch();
    made.SetActive(false);
    auto* created = made.Get<DebugMenuPage>();
    if (!created) return engine::Log::Error("{}: the page has no DebugMenuPage", page.Path());
    created->Initialise([this](const std::string& id) { OpenPage(id); });
    created->SetParentPage(parent);
    m_pages.emplace_back(created);
    for (const engine::TemplateLink& subPage : created->GetSubPageTemplates()) {
        // The index tells whether the call below made a page, and which one, as pages of lower
        // levels land behind it. By then that page has gathered the tags from below itself: with A
        // over B over C, C's tags reach B first and then A, so a search for C shows A's button.
        const std::size_t index = m_pages.size();
        CreatePageFromTemplate(subPage, created);
        if (index < m_pages.size()) created->AddTags(m_pages[index]->GetSearchTags());
    }
}

void DebugMenu::ConstructLandingPage() {
    for (const auto& page : m_pages) {
        if (!page->IsRootPage()) continue;
        auto* button = m_service->Settings().buttonTemplate.Instantiate(m_buttonRoot).Get<DebugMenuPageButton>();
        if (!button) continue;
        button->Initialise(page->GetID(), [this](const std::string& id) { OpenPage(id); });
        m_buttons.emplace_back(button);
    }
}

// Page names must be unique: this takes the first match, while OpenPage opens whatever page has
// the name.
DebugMenuPage* DebugMenu::GetPage(const std::string& id) const {
    const auto found = std::ranges::find_if(m_pages, [&id](const auto& page) { return page->GetID() == id; });
    return found == m_pages.end() ? nullptr : found->Get();
}

// --- opening and closing

void DebugMenu::OnCreated() {
    m_searchBar->ChangeEvent().Add(this, &DebugMenu::OnSearchTermUpdated);
    m_passwordField->SubmitEvent().Add(this, [this](const std::string&) { SubmitPassword(); });
    engine::Scenes::UnloadedEvent().Add(this, [this](const std::string&) { OnSceneEnded(); });
}

void DebugMenu::OnEnabled() { m_keyboard.emplace(); }
void DebugMenu::OnDisabled() { m_keyboard.reset(); }

void DebugMenu::Show() {
    if (!m_service->RemoteSettings().enabled) return Close();
    GetObject().SetActive(true);
    if (!m_service->IsTrusted()) return SetState(DebugMenuState::PasswordSection);
    // What was put away comes back, with what holds by now.
    if (DebugMenuPage* page = GetPage(m_currentPageID)) OpenPage(page->GetID());
    else SetState(DebugMenuState::LandingPage);
}

void DebugMenu::Hide() {
    Close();
    m_service->OnHideDebug();
}

void DebugMenu::SetState(DebugMenuState state) {
    m_state = state;
    const bool isLanding = state == DebugMenuState::LandingPage, isPage = state == DebugMenuState::ViewingPage;
    m_passwordPanel->SetActive(state == DebugMenuState::PasswordSection);
    m_topPanel->SetActive(isLanding || isPage);
    m_landingPageRoot->SetActive(isLanding);
    m_pageRoot->SetActive(isPage);
    m_hideButton->SetActive(isLanding);
    m_sceneMenuButton->SetActive(isLanding);
    m_backButton->SetActive(isPage);
    if (!isLanding) return;
    m_currentPageID.clear();
    m_title->SetText(kDefaultTitle);
    // Pages are closed here for the landing view only; OpenPage does it itself when it changes
    // pages, and the password view leaves the page as it is.
    for (const auto& page : m_pages) {
        if (!page->GetObject().IsActive()) continue;
        page->OnPageClosed();
        page->GetObject().SetActive(false);
    }
}

// An unknown name closes the open page and leaves an empty view with that name as its title; Back
// then leads to the landing view.
void DebugMenu::OpenPage(const std::string& id) {
    SetState(DebugMenuState::ViewingPage);
    m_currentPageID = id;
    m_title->SetText(id);
    for (const auto& page : m_pages) {
        const bool isOpen = page->GetID() == id;
        if (!isOpen && page->GetObject().IsActive()) page->OnPageClosed();
        page->GetObject().SetActive(isOpen);
        // Also for a page that was open already, so that Show and Update can use this to fill it
        // anew.
        if (isOpen) page->OnPageOpened();
    }
}

void DebugMenu::Back() {
    if (m_state != DebugMenuState::ViewingPage) return Close();
    const DebugMenuPage* page = GetPage(m_currentPageID);
    if (page && !page->IsRootPage()) OpenPage(page->GetParentID());
    else SetState(DebugMenuState::LandingPage);
}

void DebugMenu::SubmitPassword() {
    const std::string& password = m_service->RemoteSettings().password;
    // An empty password in the settings matches nothing, not even an empty field.
    const bool isRight = !password.empty() && m_passwordField->Text() == password;
    m_passwordField->SetTextSilently("");
    if (!isRight) return Hide();
    m_service->Storage().SetIsDebugPlayer(true);
    SetState(DebugMenuState::LandingPage);
}

void DebugMenu::Update() {
    if (engine::Input::WasKeyPressed("Escape")) return Back();
    // The exchange comes first so that the flag is used up in any view; only an open page needs
    // filling again. After Escape it waits for the next frame.
    if (!std::exchange(m_hasSceneChanged, false) || m_state != DebugMenuState::ViewingPage) return;
    OpenPage(std::string(m_currentPageID));
}

// Its services are gone, and with them what the open page was made of.
void DebugMenu::OnSceneEnded() {
    // Forget drops the contents without calling OnClosed on them. Filling waits for Update, since
    // the contents take their services from the active scene.
    if (DebugMenuPage* page = GetPage(m_currentPageID)) page->Forget();
    m_hasSceneChanged = true;
}

void DebugMenu::OpenSceneMenu() {
    if (DebugPopup::OpenFor(engine::Scenes::Active())) Close();
    else m_title->SetText("There is no menu for " + engine::Scenes::Active().Name());
}

// --- finding a page

void DebugMenu::ResetSearch() {
    for (const auto& button : m_buttons) button->GetObject().SetActive(true);
}

void DebugMenu::OnSearchTermUpdated(const std::string& term) {
    for (const auto& button : m_buttons) {
        // Tags of the pages below count too, so a root page stays visible when only one of its
        // subpages matches.
        const auto tags = GetPage(button->PageId())->GetSearchTags();
        const bool isFound =
            std::ranges::any_of(tags, [&term](const std::string& tag) { return DebugTexts::Holds(tag, term); });
        button->GetObject().SetActive(isFound);
    }
}

}  // namespace Velmora
