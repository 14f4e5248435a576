/*
 * Finds social networks in the backend's list by the names it uses for them. Setting a link
 * changes only an entry that is there already: a network that the list lacks is not added.
 */
#include "backend/social/social_link_repository.h"

#include <algorithm>
#include <stdexcept>

namespace Velmora {

std::string SocialNetworkToString(SocialNetwork network) {
    switch (network) {
        case SocialNetwork::Facebook: return "facebook";
        case SocialNetwork::AppleID: return "apple";
        case SocialNetwork::FacebookLimited: return "facebook-limited";
    }
    throw std::out_of_range("network");
}

void SocialLinkRepository::SetLinked(SocialNetwork network, bool isLinked) {
    for (SocialNetworkModel& known : m_networks) {
        if (known.name == SocialNetworkToString(network)) known.isLinked = isLinked;
    }
}

void SocialLinkRepository::ForgetLinked() {
    for (SocialNetworkModel& known : m_networks) known.isLinked = false;
}

// The pointer leads into m_networks and is good only until Take replaces the list.
const SocialNetworkModel* SocialLinkRepository::Find(SocialNetwork network) const {
    const auto found = std::ranges::find(m_networks, SocialNetworkToString(network), &SocialNetworkModel::name);
    return found == m_networks.end() ? nullptr : &*found;
}

}  // namespace Velmora
