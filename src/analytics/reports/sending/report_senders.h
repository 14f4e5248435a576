#pragma once

#include <map>
#include <memory>
#include <string>

#include "analytics/reports/sending/report_sender.h"
#include "backend/client/backend_settings.h"
#include "engine/base/preferences.h"

namespace Velmora {

// One sender for each of the outside services, for as long as the game runs. Sends what waits when the game is closed.
class ReportSenders : public engine::Tracked, public engine::IUpdatable {
public:
    static constexpr const char* k_amplitude = "amplitude";
    static constexpr const char* k_adjust = "adjust";
    static constexpr const char* k_firebase = "firebase";
    static constexpr const char* k_crashes = "crashes";

    ReportSenders(const BackendSettings& settings, engine::Preferences& preferences)
        : m_address(settings.reports), m_preferences(preferences) {}

    ReportSender& Get(const std::string& name);
    // The key by which the service knows the game.
    void SetKey(const std::string& name, const std::string& key);
    void Update() override;

private:
    std::string Device();

    const std::string m_address;
    engine::Preferences& m_preferences;
    std::map<std::string, ReportSender> m_senders;
};

}  // namespace Velmora
