#pragma once

#include <set>
#include <string>
#include <vector>

#include "core/utils/weighted_random_item_provider.h"
#include "engine/base/describe.h"

namespace Velmora {

// What the names of opponents are put together from. The last two may be keys of texts, so that everybody reads them in
// his own language.
struct BotNames {
    static constexpr const char* k_path = "Data/FakeLeaderboard/BotNames";

    std::vector<std::string> FirstNames;
    std::vector<std::string> LastNames;
    std::vector<std::string> NounsAndNicknames;
    DESCRIBE(BotNames, (), FirstNames, LastNames, NounsAndNicknames)
};

// How: {0} is a first name, {1} a last name, {2} a nickname.
struct BotNameFormatters {
    static constexpr const char* k_path = "Data/FakeLeaderboard/BotNameFormatters";
    struct Formatter {
        int Chance = 0;  // compared with that of the others
        std::string FormatString;
        DESCRIBE(Formatter, (), Chance, FormatString)
    };

    std::vector<Formatter> BotFormatters;
    DESCRIBE(BotNameFormatters, (), BotFormatters)
};

// Names the opponents of a leaderboard, each differently. The names are the same in every language; what is shown of
// them isn't.
class RandomBotNameProvider {
public:
    explicit RandomBotNameProvider(RandomNumberProvider& random);

    std::string Next();

    // "Marit L[OF_GREY_SKERRY]" as the player reads it.
    static std::string Localised(const std::string& name);

private:
    std::string Draw();

    RandomNumberProvider& m_random;
    std::shared_ptr<const BotNames> m_names;
    WeightedRandomItemProvider<std::string> m_formats;
    std::set<std::string> m_usedNames;
};

}  // namespace Velmora
