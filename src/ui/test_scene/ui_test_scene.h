#pragma once

#include <string>
#include <vector>

#include "ui/text/language_selection_button.h"

namespace Velmora::UI {

// Lets people and picture tests try every control of the shared interface by hand, in every language:
// ./play --scene UITestScene. Each template in Prefabs/UITest is a page. No player ever comes here.
class UITestScene : public engine::Component {
protected:
    void OnCreated() override;
    void OnStart() override;

private:
    void AddPage(const std::string& path);
    void AddLanguage(const std::string& code);
    void ShowPage(const engine::Object& page);
    void MarkCurrentLanguage();

    engine::Ref<engine::Object> m_pages;
    engine::Ref<engine::Object> m_tabs;
    std::string m_firstPage;
    std::vector<std::pair<std::string, engine::Ref<LanguageSelectionButton>>> m_languages;
    DESCRIBE(UITestScene, (engine::Component), m_pages, m_tabs, m_firstPage)
};

}  // namespace Velmora::UI
