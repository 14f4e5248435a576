#pragma once

#include <string>

#include "backend/models/social_models.h"
#include "backend/services/session_service.h"

namespace Velmora {

// As the backend calls them: "facebook", "apple", "facebook-limited".
std::string SocialNetworkToString(SocialNetwork network);

// Which social accounts the player can link, and which he has linked, as the backend said last. A list that could not
// be fetched has none.
class SocialLinkRepository {
public:
    void Take(SocialLinksResponse links) { m_socialLinks = std::move(links); }
    bool IsSocialLinkAvailable(SocialNetwork network) const { return Find(network) != nullptr; }
    bool IsSocialNetworkLinked(SocialNetwork network) const {
        const SocialNetworkModel* known = Find(network);
        return known && known->isLinked;
    }

private:
    const SocialNetworkModel* Find(SocialNetwork network) const;

    SocialLinksResponse m_socialLinks;
};

}  // namespace Velmora
