#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/ordered_map.h"

namespace Velmora {

// What a clan must be like to be found; members that are not set don't matter.
struct ClansSearchParameters {
    std::string BuildQueryString() const;

    std::string Language, Locale;
    std::optional<int> MinMembers, MaxMembers;
    std::string Name;
    std::optional<bool> RequiresApproval, Active;
    std::optional<int> BatchSize = 25;
    std::optional<int> PlayerLevel;
};

// What the backend should know of the player before it recommends clans.
class RecommendedClansQueryBuilder {
public:
    using Parameters = engine::OrderedMap<std::string, std::string>;

    RecommendedClansQueryBuilder& WithLanguage(std::string code) { return Set(language, std::move(code)); }
    RecommendedClansQueryBuilder& WithLocale(std::string code) { return Set(locale, std::move(code)); }
    RecommendedClansQueryBuilder& WithPlayerLevel(std::uint32_t level) {
        return Set(playerLevel, std::to_string(level));
    }
    RecommendedClansQueryBuilder& WithSize(std::uint32_t count) { return Set(size, std::to_string(count)); }
    Parameters Build() const;

private:
    RecommendedClansQueryBuilder& Set(std::string& field, std::string value) {
        field = std::move(value);
        return *this;
    }
    std::string language, locale, playerLevel, size;
};

}  // namespace Velmora
