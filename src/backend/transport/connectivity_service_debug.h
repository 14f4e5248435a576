#pragma once

#include "backend/transport/connectivity_service.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/label.h"
#include "engine/ui/text_input.h"
#include "engine/ui/toggle.h"

namespace Velmora {

// Shows testers how well the backend can be reached, and lets them pretend otherwise. A page of the debug menu.
class ConnectivityServiceDebug : public engine::Component {
public:
    // The round-trip times in order, each with its retries.
    static std::string FormatEndpointTimes(const QoS& qos);

protected:
    void OnStart() override;
    void Update() override;

private:
    void OnErrorShelfLifeSubmitted(const std::string& text);

    engine::Ref<engine::Label> m_connectionStatusText, m_lastEndpointResultText, m_networkTypeText;
    engine::Ref<engine::Label> m_endPointTime, m_endPointTimes, m_errorShelfLifeMillisecondsText;
    engine::Ref<engine::TextInput> m_refreshRateInput;
    engine::Ref<engine::DropDown> m_connectivityStateDropdown;
    engine::Ref<engine::Toggle> m_overrideNextSessionToggle;
    engine::Inject<ConnectivityService> m_service;
    DESCRIBE(ConnectivityServiceDebug, (engine::Component), m_connectionStatusText, m_lastEndpointResultText,
             m_networkTypeText, m_endPointTime, m_endPointTimes, m_errorShelfLifeMillisecondsText, m_refreshRateInput,
             m_connectivityStateDropdown, m_overrideNextSessionToggle)
};

}  // namespace Velmora
