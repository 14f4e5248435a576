#pragma once

#include "services/accounts/linking/social_linking_results.h"
#include "services/accounts/multiple_device_conflict_resolution_popup.h"

namespace Velmora {

// The same choice for a player whose account knows another progress already. He may also leave the account alone.
class LinkedAccountConflictResolutionPopup : public MultipleDeviceConflictResolutionPopup {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/SettingsPopUps/LinkedAccountConflictResolutionPopup";

    void Setup(const SaveConflict& conflict);
    RelinkingResult Result() const { return m_result; }

    bool IsClosableByUser() const override { return true; }

private:
    RelinkingResult m_result = RelinkingResult::Unknown;
    DESCRIBE(LinkedAccountConflictResolutionPopup, (MultipleDeviceConflictResolutionPopup))
};

}  // namespace Velmora
