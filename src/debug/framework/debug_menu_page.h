#pragma once

#include <functional>
#include <string>
#include <vector>

#include "debug/framework/debug_menu_items.h"
#include "engine/scene/template.h"

namespace Velmora {

// One page in the window of the debug menu, as its template describes it: its name, words to find it by, the pages
// below it, and what it shows (see DebugPage). A template may hold parts of its own, too.
class DebugMenuPage : public engine::Component {
public:
    using OpenPage = std::function<void(const std::string& id)>;

    void Initialise(OpenPage openPageAction) { m_openPageAction = std::move(openPageAction); }
    void SetParentPage(DebugMenuPage* parent) { m_parentPage = parent; }
    bool IsRootPage() const { return !m_parentPage; }

    const std::string& GetID() const { return m_id; }
    // Empty for a root page.
    std::string GetParentID() const { return m_parentPage ? m_parentPage->m_id : std::string(); }
    const std::vector<engine::TemplateLink>& GetSubPageTemplates() const { return m_subPagesTemplates; }
    // Its name, and what else leads to it.
    std::vector<std::string> GetSearchTags() const;
    void AddTags(const std::vector<std::string>& tags) { m_tags.insert(m_tags.end(), tags.begin(), tags.end()); }

    void OnPageOpened();
    void OnPageClosed();
    // The scene that it spoke of has ended.
    void Forget();

private:
    void ConstructSubPageButtons();

    std::string m_id;
    std::vector<std::string> m_tags;
    std::vector<engine::TemplateLink> m_subPagesTemplates;
    std::vector<std::string> m_contents;  // the classes of what it shows, from the top
    engine::Ref<DebugMenuItems> m_items;
    OpenPage m_openPageAction;
    engine::Ref<DebugMenuPage> m_parentPage;
    DESCRIBE(DebugMenuPage, (engine::Component), m_id, m_tags, m_subPagesTemplates, m_contents, m_items)
};

// Leads to a page; its label is the page's name.
class DebugMenuPageButton : public engine::Component {
public:
    void Initialise(const std::string& pageID, DebugMenuPage::OpenPage onButtonPressed);
    const std::string& PageId() const { return m_pageID; }

private:
    engine::Ref<engine::Button> m_button;
    engine::Ref<engine::Label> m_text;
    std::string m_pageID;
    DESCRIBE(DebugMenuPageButton, (engine::Component), m_button, m_text)
};

}  // namespace Velmora
