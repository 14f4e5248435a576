/*
 * Describes the records for logging in through a social network and for linking a player to one.
 * Both families have a base with the common fields and derived records that add either an
 * authToken or a jwtToken. For links, SocialLinkModelFactory picks the derived record, and callers
 * handle it through the base and ToJson.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "backend/transport/responses.h"

namespace Velmora {

enum class SocialNetwork { Facebook, AppleID, FacebookLimited };
// Repeats the enumerators by hand, so a new network has to be added here as well as to the enum
// and to the switch in SocialLinkModelFactory::Create.
DESCRIBE_ENUM(SocialNetwork, Facebook, AppleID, FacebookLimited)

// Logs in as the player who is linked to an account of a social network.
struct BaseLoginAsSocialPlayerModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.players.login.v1+json";
    using Naming = HyphenatedNamingStrategy;
    virtual ~BaseLoginAsSocialPlayerModel() = default;

    std::string gameCode, version, platform, socialPlatform;
    DESCRIBE(BaseLoginAsSocialPlayerModel, (), gameCode, version, platform, socialPlatform)
};
struct LoginAsSocialPlayerModel : BaseLoginAsSocialPlayerModel {
    std::string authToken;
    DESCRIBE(LoginAsSocialPlayerModel, (BaseLoginAsSocialPlayerModel), authToken)
};
struct LoginAsFacebookPlayerModel : LoginAsSocialPlayerModel {
    std::string userId;
    DESCRIBE(LoginAsFacebookPlayerModel, (LoginAsSocialPlayerModel), userId)
};
// Derives from the common base and not from LoginAsFacebookPlayerModel, as it carries a jwtToken
// and must not inherit the authToken field.
struct LoginAsFacebookLimitedPlayerModel : BaseLoginAsSocialPlayerModel {
    std::string userId, jwtToken;
    DESCRIBE(LoginAsFacebookLimitedPlayerModel, (BaseLoginAsSocialPlayerModel), userId, jwtToken)
};

// Links the player to an account of a social network.
struct SocialLinkModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.players.social-link.v2+json";
    using Naming = HyphenatedNamingStrategy;
    // Create returns derived records through a pointer to this base, so deleting them needs a
    // virtual destructor.
    virtual ~SocialLinkModel() = default;
    // As the whole record that it is.
    virtual std::string ToJson() const = 0;

    std::string userId;
    DESCRIBE(SocialLinkModel, (), userId)
};
struct AuthSocialLinkModel : SocialLinkModel {
    // Here *this has the derived type, so authToken is included. Serialising through the base's
    // type would see userId alone, which is why each derived record overrides this.
    std::string ToJson() const override { return Json::Serialize(*this); }

    std::string authToken;
    DESCRIBE(AuthSocialLinkModel, (SocialLinkModel), authToken)
};
struct JwtSocialLinkModel : SocialLinkModel {
    std::string ToJson() const override { return Json::Serialize(*this); }

    std::string jwtToken;
    DESCRIBE(JwtSocialLinkModel, (SocialLinkModel), jwtToken)
};

class SocialLinkModelFactory {
public:
    // Throws std::invalid_argument for a network that it doesn't know.
    static std::unique_ptr<SocialLinkModel> Create(SocialNetwork network, std::string id, std::string token);
};

struct SocialNetworkModel {
    using Naming = HyphenatedNamingStrategy;

    std::string id, name;
    bool isLinked = false;
    DESCRIBE(SocialNetworkModel, (), id, name, isLinked)
};
struct SocialLinksResponse : BaseResponse {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.players.social-list.v2+json";
    using Naming = HyphenatedNamingStrategy;

    std::vector<SocialNetworkModel> networks;
    DESCRIBE(SocialLinksResponse, (BaseResponse), networks)
};

}  // namespace Velmora
