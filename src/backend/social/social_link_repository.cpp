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

const SocialNetworkModel* SocialLinkRepository::Find(SocialNetwork network) const {
    const auto& networks = m_socialLinks.networks;
    const auto found = std::ranges::find(networks, SocialNetworkToString(network), &SocialNetworkModel::name);
    return found == networks.end() ? nullptr : &*found;
}

}  // namespace Velmora
