/*
 * Shows the state of the downloads as live text and puts a list of files below it, whose rows the
 * two buttons act on as a whole.
 */
#include "debug/framework/debug_menu_items.h"
#include "debug/pages/dlc_files_scroll_view.h"

namespace Velmora {

namespace {

// The files that come to the device while the game runs.
class DownloadsPage : public DebugPage {
public:
    explicit DownloadsPage(DLCService& files) : m_files(files) {}

    void Populate(DebugMenuItems& items) override {
        items.AddLongText([this] { return fmt::format("{}", fmt::join(DownloadReport::ServiceStats(m_files), ", ")); });
        items.AddLongText(
            [this] { return fmt::format("{}", fmt::join(DownloadReport::GameContentManifestInfo(m_files), ", ")); });
        items.BeginRow();
        // Both buttons look at m_list when they are pressed, not while the row is built, so they
        // may stand above the list although it is created after them.
        items.AddButton("Set the typed priorities", [this] { m_list->AssignPriorities(); });
        items.AddRiskyButton("Remove all", [this] { m_list->UninstallAll(); });
        m_list = engine::Instantiate<DLCFilesScrollView>("Prefabs/UI/Popups/Debug/DownloadList", &items.GetObject());
        m_list->Initialise(m_files);
    }

private:
    DLCService& m_files;
    engine::Ref<DLCFilesScrollView> m_list;
};
REGISTER_DEBUG_PAGE(DownloadsPage);

}  // namespace

}  // namespace Velmora
