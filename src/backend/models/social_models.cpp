/*
 * Builds the record that links a player to a social account, choosing its type by how the network
 * proves identity: with an authorisation token or a JWT.
 */
#include "backend/models/social_models.h"

#include <stdexcept>

#include <fmt/format.h>

namespace Velmora {

std::unique_ptr<SocialLinkModel> SocialLinkModelFactory::Create(SocialNetwork network, std::string id,
                                                                std::string token) {
    switch (network) {
        case SocialNetwork::Facebook:
        case SocialNetwork::AppleID: {
            auto model = std::make_unique<AuthSocialLinkModel>();
            model->userId = std::move(id);
            model->authToken = std::move(token);
            return model;
        }
        case SocialNetwork::FacebookLimited: {
            auto model = std::make_unique<JwtSocialLinkModel>();
            model->userId = std::move(id);
            model->jwtToken = std::move(token);
            return model;
        }
    }
    // The switch has no default, so this is reached by a value outside the enum's three, such as 7
    // cast to SocialNetwork.
    throw std::invalid_argument(
        fmt::format("Attempting to sign in with unknown network: {0}", static_cast<int>(network)));
}

}  // namespace Velmora
