#pragma once

#include <string>

#include "content/dlc/debug/download_report.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/text_input.h"

namespace Velmora {

// One file in the list of downloads: how far it is, and what a tester can do about it.
class DLCFileScrollElement : public engine::Component {
public:
    void Initialise(std::string dlcFileId, DLCService& dlcService);
    // False when there is no such file any more.
    bool Refresh();

    void ResetErrorState();
    void Uninstall();
    // 0 when no number is typed. The field is empty afterwards.
    float GetDownloadPriorityAndReset();

private:
    DLCService* m_dlcService = nullptr;
    std::string m_dlcFileId;
    engine::Ref<engine::Label> m_assetIdText, m_stateText, m_progressText;
    engine::Ref<engine::ProgressBar> m_progress;
    engine::Ref<engine::Image> m_progressImage;
    engine::Ref<engine::TextInput> m_priorityInput;
    engine::Ref<engine::Button> m_resetErrorStateButton, m_uninstallButton;
    DESCRIBE(DLCFileScrollElement, (engine::Component), m_assetIdText, m_stateText, m_progressText, m_progress,
             m_progressImage, m_priorityInput, m_resetErrorStateButton, m_uninstallButton, ResetErrorState, Uninstall)
};

}  // namespace Velmora
