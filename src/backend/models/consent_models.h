/*
 * Describes the JSON for a player's consents: the list of those required, the body that records a
 * decision, and the player's secret. They have hyphenated names in the JSON. The same facts have
 * different types depending on the direction, so values can't simply be copied from one struct to
 * another.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "backend/transport/responses.h"

namespace Velmora {

struct ConsentModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.player-summary.consent.v1+json";
    using Naming = HyphenatedNamingStrategy;

    std::string consent_url, consent_timestamp;
    DESCRIBE(ConsentModel, (), consent_url, consent_timestamp)
};

// Has the content type of ConsentModel but other fields, so the type alone doesn't tell the two
// apart. The time is a number here and text in ConsentListItem.
struct ConsentPutModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.player-summary.consent.v1+json";
    using Naming = HyphenatedNamingStrategy;

    std::string consentVersion;
    std::uint64_t consentTimestamp = 0;
    bool consentGiven = false;
    DESCRIBE(ConsentPutModel, (), consentVersion, consentTimestamp, consentGiven)
};

struct ConsentListItem {
    using Naming = HyphenatedNamingStrategy;

    std::string timestamp, consentVersion;
    std::vector<GenericLink> links;
    // consentGiven is text here, but a bool in ConsentPutModel; it has to be compared as a string.
    std::string service, consentGiven;
    DESCRIBE(ConsentListItem, (), timestamp, consentVersion, links, service, consentGiven)
};
struct ConsentsListModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.player-summary.consent-list.v2+json";
    using Naming = HyphenatedNamingStrategy;

    std::vector<ConsentListItem> requiredConsents;
    DESCRIBE(ConsentsListModel, (), requiredConsents)
};

struct GetPlayerSecretModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.player-summary.secret.v1+json";
    using Naming = HyphenatedNamingStrategy;

    std::string secret;
    std::vector<GenericLink> links;
    DESCRIBE(GetPlayerSecretModel, (), secret, links)
};

}  // namespace Velmora
