/*
 * Fills a page's column when it is opened: first buttons for its subpages, then its contents in
 * their order. DebugMenu supplies the function that the buttons call with a page's name.
 */
#include "debug/framework/debug_menu_page.h"

namespace Velmora {

REGISTER_COMPONENT(DebugMenuPage);
REGISTER_COMPONENT(DebugMenuPageButton);

std::vector<std::string> DebugMenuPage::GetSearchTags() const {
    std::vector<std::string> tags{m_id};
    tags.insert(tags.end(), m_tags.begin(), m_tags.end());
    return tags;
}

void DebugMenuPage::OnPageOpened() {
    // The page may be filled already, as after Close and Show, when OnPageClosed isn't called;
    // without this everything would stand there twice.
    if (m_items) m_items->Clear();
    ConstructSubPageButtons();
    for (const std::string& content : m_contents) m_items->Add(content);
}

void DebugMenuPage::OnPageClosed() {
    if (m_items) m_items->Leave();
}

void DebugMenuPage::Forget() {
    if (m_items) m_items->Clear();
}

void DebugMenuPage::ConstructSubPageButtons() {
    if (m_subPagesTemplates.empty()) return;
    if (!m_items) {
        return engine::Log::Error(
            "Subpages defined for {0}, but no root object defined for instantiton. No sub pages will be added", m_id);
    }
    for (const engine::TemplateLink& subPage : m_subPagesTemplates) {
        // The name is read from the template itself; a subpage without a DebugMenuPage gets no
        // button.
        const auto page = subPage.Get() ? subPage.Get()->Peek<DebugMenuPage>() : nullptr;
        if (page) m_items->AddButton(page->m_id, [this, id = page->m_id] { m_openPageAction(id); });
    }
}

void DebugMenuPageButton::Initialise(const std::string& pageID, DebugMenuPage::OpenPage onButtonPressed) {
    m_pageID = pageID;
    GetObject().SetName(pageID);  // test suites press it by its name
    m_text->SetText(pageID);
    m_button->ClickEvent().Add(this, [this, onButtonPressed = std::move(onButtonPressed)] {
        if (onButtonPressed) onButtonPressed(m_pageID);
    });
}

}  // namespace Velmora
