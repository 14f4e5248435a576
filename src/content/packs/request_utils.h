#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "content/packs/pack_utils.h"

namespace Velmora::Content {

// What some feature asks to have installed: "MATCH_LEVELS_**", or "@V1_ALL_ANY_UNI_EVENTS" for exactly one pack.
struct ContentRequest {
    PermutationSet Permutations;
    DesignationList Designations;
    bool IsSpeculative = false;  // "?" at the end: nobody minds when there is no such pack
};

// Reads the requests for content that stand in the game's data.
class RequestUtils {
public:
    static std::optional<ContentRequest> ParseContentRequest(std::string_view request);

    // Token names and the values that stand in for them.
    using TokenValues = engine::OrderedMap<std::string, std::vector<std::string>>;
    // "X_{EPISODE},Y" as one list of requests for every combination of the values.
    static std::vector<std::string> GetAllTokenPermutations(std::string_view line, const TokenValues& tokenValues);
};

}  // namespace Velmora::Content
