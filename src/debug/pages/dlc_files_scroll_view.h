#pragma once

#include <map>
#include <string>

#include "debug/pages/dlc_file_scroll_element.h"
#include "engine/scene/template.h"

namespace Velmora {

// A list with a row for each file that the downloads know at the moment.
class DLCFilesScrollView : public engine::Component {
public:
    void Initialise(DLCService& dlcService) { m_dlcService = &dlcService; }

    void UninstallAll();
    // As they are typed into the rows; empty ones mean 0, which downloads nothing.
    void AssignPriorities();

protected:
    void Update() override;

private:
    DLCService* m_dlcService = nullptr;
    engine::TemplateLink m_scrollElementTemplate;
    std::map<std::string, engine::Ref<DLCFileScrollElement>> m_listElements;  // by the files' ids
    DESCRIBE(DLCFilesScrollView, (engine::Component), m_scrollElementTemplate)
};

}  // namespace Velmora
