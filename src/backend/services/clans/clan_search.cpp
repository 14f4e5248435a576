/*
 * Turns search criteria for clans into query parameters and leaves out what was not set. The
 * general search returns a finished query string, while the recommendations return a map that
 * GMClanService encodes later.
 */
#include "backend/services/clans/clan_search.h"

#include "backend/transport/url_utils.h"

namespace Velmora {

std::string ClansSearchParameters::BuildQueryString() const {
    HttpQueryStringCollection query;
    const auto addText = [&query](const char* name, const std::string& value) {
        if (!value.empty()) query.Add(name, value);
    };
    const auto addNumber = [&query](const char* name, std::optional<int> value) {
        if (value) query.Add(name, std::to_string(*value));
    };
    addText("locale", Locale);
    addText("language", Language);
    // Tests the optional itself, so a false still goes out as "0"; note that requires_approval is
    // written as words instead.
    if (Active) query.Add("active", *Active ? "1" : "0");
    addNumber("min_members", MinMembers);
    addNumber("max_members", MaxMembers);
    addText("name", Name);
    addNumber("size", BatchSize);
    if (RequiresApproval) query.Add("requires_approval", *RequiresApproval ? "true" : "false");
    addNumber("player_level", PlayerLevel);
    return query.ToString();
}

RecommendedClansQueryBuilder::Parameters RecommendedClansQueryBuilder::Build() const {
    Parameters parameters;
    const auto add = [&parameters](const char* name, const std::string& value) {
        // Empty text means not set. A player level of 0 is kept, since WithPlayerLevel stores it
        // as "0".
        if (!value.empty()) parameters[name] = value;
    };
    add("language", language);
    add("locale", locale);
    add("player_level", playerLevel);
    add("size", size);
    return parameters;
}

}  // namespace Velmora
