/*
 * Builds a scene of pages with a tab for each, and a row of language buttons. Creation makes the
 * pages and opens the first; the start adds the languages and marks the current one. From then on
 * a tab switches pages, and a language button changes the locale, whose event moves the mark.
 */
#include "ui/test_scene/ui_test_scene.h"

#include "engine/base/resources.h"
#include "engine/scene/template.h"
#include "ui/text/localisation_utils.h"

namespace Velmora::UI {

REGISTER_COMPONENT(UITestScene);

void UITestScene::OnCreated() {
    for (const std::string& path : engine::Resources::List("Prefabs/UITest")) AddPage(path);
    // If no page bears that name, nothing is hidden and the pages stay as they were made.
    if (const engine::Object* first = m_pages->FindChild(m_firstPage)) ShowPage(*first);
}

void UITestScene::OnStart() {
    for (const std::string& code : LocalisationUtils::GetAvailableLanguageOptionCodes()) AddLanguage(code);
    MarkCurrentLanguage();
    LocalisationUtils::SubscribeLocaleChangedEvent(this, &UITestScene::MarkCurrentLanguage);
}

void UITestScene::AddPage(const std::string& path) {
    const engine::Template* page = engine::Template::Load(path);
    auto* tab = engine::Instantiate<engine::Button>("Controls/YellowButton", m_tabs);
    // Checked before the page is made, so there is no page without a tab.
    if (!page || !tab) return;
    engine::Object& made = page->Instantiate(m_pages);
    made.Stretch();
    // As wide as its name needs.
    tab->GetObject().SetSize({102 + 12 * static_cast<float>(made.Name().size()), 86});
    tab->GetObject().GetInChildren<engine::Label>()->SetText(made.Name());
    tab->ClickEvent().Add(this, [this, shown = engine::Ref(&made)] { ShowPage(*shown); });
}

void UITestScene::AddLanguage(const std::string& code) {
    auto* button = engine::Instantiate<LanguageSelectionButton>("Controls/LanguageButton", m_tabs);
    if (!button) return;
    button->GetObject().SetSize({170, 86});
    button->Initialise(LocalisationUtils::LanguageNameKey(code), [code] { LocalisationUtils::ChangeLanguage(code); });
    // Kept with its code, so that the mark can be moved later.
    m_languages.emplace_back(code, button);
}

void UITestScene::ShowPage(const engine::Object& page) {
    // Exactly one child matches by address; the others are switched off in the same pass.
    for (engine::Object* child : m_pages->Children()) child->SetActive(child == &page);
}

void UITestScene::MarkCurrentLanguage() {
    for (const auto& [code, button] : m_languages) {
        if (button) button->SetIsSelected(code == LocalisationUtils::GetCurrentLocaleCode());
    }
}

}  // namespace Velmora::UI
