#pragma once

#include <string>
#include <vector>

#include "app/startup/storage_messages.h"
#include "engine/base/task.h"
#include "services/localisation/localisation_manager.h"

namespace Velmora {

// Looks for missing and broken files among the game's own while it starts, and names them to the player. Then he may
// play on as far as that goes.
class PackageCheck {
public:
    PackageCheck(StorageMessages& messages, const Core::Localisation::LocalisationManager& localisation);

    // Ends when the player has read what is wrong. `canGoOn`: all is there that nothing can be played without.
    engine::Task<> Finish(bool canGoOn);

private:
    engine::Task<> TellIfNoPopupCan();

    StorageMessages& m_messages;
    const Core::Localisation::LocalisationManager& m_localisation;
    engine::Task<std::vector<std::string>> m_damaged;
    bool m_isTold = false;
};

}  // namespace Velmora
