/*
 * Keeps one row for each file the service knows, matched by id: every update adds missing rows,
 * then refreshes all and drops those whose file is gone.
 */
#include "debug/pages/dlc_files_scroll_view.h"

namespace Velmora {

REGISTER_COMPONENT(DLCFilesScrollView);

void DLCFilesScrollView::Update() {
    if (!m_dlcService) return;
    for (const auto& file : m_dlcService->GetDLCFiles()) {
        // A new id gets an empty entry here, which is filled before the refresh below dereferences
        // it.
        auto& row = m_listElements[file->Id()];
        if (row) continue;
        engine::Object& made = m_scrollElementTemplate.Instantiate(&GetObject());
        made.SetName("Element " + file->Id());
        row = made.Get<DLCFileScrollElement>();
        row->Initialise(file->Id(), *m_dlcService);
    }
    std::erase_if(m_listElements, [](const auto& element) {
        if (element.second->Refresh()) return false;
        element.second->GetObject().Destroy();
        return true;
    });
}

void DLCFilesScrollView::UninstallAll() {
    for (const auto& [id, row] : m_listElements) row->Uninstall();
}

void DLCFilesScrollView::AssignPriorities() {
    // A row with an empty field sets its file's priority to 0.
    for (const auto& [id, row] : m_listElements)
        m_dlcService->SetDLCFileDownloadPriority(id, row->GetDownloadPriorityAndReset());
}

}  // namespace Velmora
