/*
 * Shows testers the state of the connectivity service and lets them override it. OnStart fills the
 * controls from the service before it listens to them; from then on the drop-down changes the
 * override at once, while the toggle decides whether it is stored for the next session as well.
 * Update writes the texts anew from the service each time.
 */
#include "backend/transport/connectivity_service_debug.h"

#include <charconv>

namespace Velmora {

REGISTER_COMPONENT(ConnectivityServiceDebug);

void ConnectivityServiceDebug::OnStart() {
    using enum ConnectivityOverrideStates;
    std::vector<std::string> options;
    // The order must match the enum's values, since the drop-down's index is cast straight to the
    // enum and back.
    for (const auto state : {NoOverride, OverrideToConnected, OverrideToUnconnected})
        options.push_back(fmt::format("Connection Override - {0}", engine::EnumName(state)));
    m_connectivityStateDropdown->SetOptions(std::move(options));
    m_connectivityStateDropdown->SelectSilently(static_cast<int>(m_service->ConnectivityOverrideState));
    m_overrideNextSessionToggle->SetOnSilently(false);
    // Clears the stored override so that it agrees with the toggle, which starts off.
    m_service->ResetOverrideNextSession();

    m_connectivityStateDropdown->ChangeEvent().Add(this, [this](int index) {
        m_service->ConnectivityOverrideState = static_cast<ConnectivityOverrideStates>(index);
        // With the toggle on, a later choice replaces the stored one too, so the two don't drift
        // apart.
        if (m_overrideNextSessionToggle->IsOn())
            m_service->SetOverrideNextSession(m_service->ConnectivityOverrideState);
    });
    m_overrideNextSessionToggle->ChangeEvent().Add(this, [this](bool isOn) {
        if (isOn) m_service->SetOverrideNextSession(m_service->ConnectivityOverrideState);
        else m_service->ResetOverrideNextSession();
    });
    m_refreshRateInput->SubmitEvent().Add(this, &ConnectivityServiceDebug::OnErrorShelfLifeSubmitted);
}

void ConnectivityServiceDebug::OnErrorShelfLifeSubmitted(const std::string& text) {
    int milliseconds = 0;
    // Text that doesn't start with a number, or one too large for int, leaves zero and is ignored
    // below; "250ms" gives 250.
    std::from_chars(text.data(), text.data() + text.size(), milliseconds);
    // The field is emptied whether or not the number is accepted.
    m_refreshRateInput->SetTextSilently("");
    if (milliseconds > 0) m_service->SetErrorShelfLifeInMilliseconds(milliseconds);
}

void ConnectivityServiceDebug::Update() {
    const QoS& qos = m_service->ConnectivityQoS();
    const auto average = qos.AverageMilliseconds();
    m_connectionStatusText->SetText(fmt::format("Connection Status: {0}", m_service->HasConnectivity()));
    m_lastEndpointResultText->SetText(fmt::format("Last Endpoint Result: {0}", m_service->LastResponseResult()));
    m_networkTypeText->SetText(fmt::format("Network Type: {0}", engine::EnumName(m_service->NetworkType())));
    m_errorShelfLifeMillisecondsText->SetText(
        fmt::format("Error Shelflife Time: {0}mS", m_service->ErrorShelfLifeInMilliseconds()));
    m_endPointTime->SetText("Average Endpoint Response Time: " + (average ? fmt::format("{0}mS", *average) : "N/A"));
    m_endPointTimes->SetText("Endpoint Response Times: " + FormatEndpointTimes(qos));
}

// Pairs times and retries by index, relying on QoS to keep both lists equally long. Two readings
// give "120mS (0 retries), 340mS (2 retries)".
std::string ConnectivityServiceDebug::FormatEndpointTimes(const QoS& qos) {
    std::string text;
    for (std::size_t i = 0; i < qos.TimerMillisecondsValues().size(); ++i) {
        text += fmt::format("{}{}mS ({} retries)", i > 0 ? ", " : "", qos.TimerMillisecondsValues()[i],
                            qos.RetryCounts()[i]);
    }
    return text.empty() ? "N/A" : text;
}

}  // namespace Velmora
