/*
 * Shows one downloadable file as a row and passes a tester's wishes on to it. The row keeps only
 * the file's id and asks the service for the file each time, so it notices when the file is gone.
 */
#include "debug/pages/dlc_file_scroll_element.h"

#include <charconv>

namespace Velmora {

REGISTER_COMPONENT(DLCFileScrollElement);

// Must come before Refresh, ResetErrorState and Uninstall, which use the service pointer without a
// check.
void DLCFileScrollElement::Initialise(std::string dlcFileId, DLCService& dlcService) {
    m_dlcService = &dlcService;
    m_dlcFileId = std::move(dlcFileId);
    m_assetIdText->SetText(m_dlcFileId);
}

bool DLCFileScrollElement::Refresh() {
    const auto file = m_dlcService->GetDLCFile(m_dlcFileId);
    if (!file) return false;
    const DownloadReport::FileRow row = DownloadReport::File(*m_dlcService, *file);
    m_stateText->SetText(fmt::format("{}   {}   {}   {}", row.state, row.error, row.size, row.uninstallRequested));
    m_progressText->SetText(row.Percentage());
    m_progress->SetValue(row.filled);
    // A colour text that cannot be read gives white.
    m_progressImage->SetColor(engine::Color::FromText(row.colour).value_or(engine::Color::k_white));
    m_priorityInput->SetPlaceholder(row.priority);
    m_resetErrorStateButton->SetInteractable(row.canReset);
    m_uninstallButton->SetInteractable(row.canUninstall);
    return true;
}

void DLCFileScrollElement::ResetErrorState() {
    if (const auto file = m_dlcService->GetDLCFile(m_dlcFileId)) file->ResetErrorState();
    m_priorityInput->SetText("");
}

void DLCFileScrollElement::Uninstall() {
    if (const auto file = m_dlcService->GetDLCFile(m_dlcFileId)) file->RequestUninstall();
    m_priorityInput->SetText("");
}

float DLCFileScrollElement::GetDownloadPriorityAndReset() {
    const std::string text = m_priorityInput->Text();
    m_priorityInput->SetText("");
    float priority = 0;
    // On failure from_chars leaves the value alone, so the 0 stays. "2.5" and "2.5x" both give
    // 2.5, "abc" gives 0.
    std::from_chars(text.data(), text.data() + text.size(), priority);
    return priority;
}

}  // namespace Velmora
