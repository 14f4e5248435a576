#pragma once

#include <string>

#include "backend/models/social_models.h"
#include "backend/services/session_service.h"

namespace Velmora {

// As the backend calls them: "facebook", "apple", "facebook-limited".
std::string SocialNetworkToString(SocialNetwork network);

// Which social accounts the player can link, and which he has linked, as the backend said last.
class SocialLinkRepository {
public:
    void Take(std::vector<SocialNetworkModel> networks) { m_networks = std::move(networks); }
    // One that the backend has just made or cut.
    void SetLinked(SocialNetwork network, bool isLinked);
    void ForgetLinked();
    bool IsSocialLinkAvailable(SocialNetwork network) const { return Find(network) != nullptr; }
    bool IsSocialNetworkLinked(SocialNetwork network) const {
        const SocialNetworkModel* known = Find(network);
        return known && known->isLinked;
    }

private:
    const SocialNetworkModel* Find(SocialNetwork network) const;

    std::vector<SocialNetworkModel> m_networks;
};

}  // namespace Velmora
