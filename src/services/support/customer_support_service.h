#pragma once

#include <string>

#include "core/persistence/player_prefs_utils.h"
#include "engine/base/task.h"
#include "services/records/customer_support.h"
#include "services/support/support_settings.h"

namespace Velmora {

// Opens the help, and takes the player's letters to the people who make the game. They carry his backend id, so that
// his account can be found.
class CustomerSupportService : public ICustomerSupport {
public:
    enum class Delivery { Sent, KeptOnDevice, Failed };

    CustomerSupportService(const SupportSettings& settings, const IBackendIdentity* player)
        : m_settings(settings), m_player(player) {}

    void ShowFAQs(PopupManager& popups) override;
    void ShowConversation(PopupManager& popups) override;

    const SupportSettings& Settings() const { return m_settings; }
    // The topic is one of the settings'.
    engine::Task<Delivery> Send(std::string topic, std::string text) const;

private:
    engine::JsonValue LetterOf(const std::string& topic, const std::string& text) const;

    const SupportSettings& m_settings;
    const IBackendIdentity* m_player;
};

}  // namespace Velmora
