#pragma once

#include <string>
#include <utility>
#include <vector>

#include "content/dlc/debug/download_report.h"
#include "debug/framework/debug_menu_items.h"

namespace Velmora {

// Lists names in groups, and shows what lies behind the chosen one.
class EntriesPage : public DebugPage {
public:
    void Populate(DebugMenuItems& items) override;

protected:
    using Groups = std::vector<std::pair<std::string, DownloadReport::Entries>>;  // by their headings
    virtual Groups Read() const = 0;

private:
    std::string TextOf(const std::string& chosen) const;

    std::string m_text;  // of the chosen one, as it was then
};

}  // namespace Velmora
