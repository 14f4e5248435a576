/*
 * Parses a single request by stripping its markers before the pack name is read, and expands a
 * line with placeholders into plain requests. The expansion collects one Token for each
 * placeholder that has values, then alternates between WithTokens, which fills in the current
 * values, and Advance, which moves on to the next combination. The counters in the tokens are the
 * only state carried from round to round.
 */
#include "content/packs/request_utils.h"

#include <algorithm>
#include <regex>

#include "content/packs/content_utils.h"

namespace Velmora::Content {

namespace {

// Points into the caller's TokenValues, which must stay unchanged during the expansion. The list
// is never empty and counter stays below its size.
struct Token {
    std::string placeholder;
    const std::vector<std::string>* values;
    std::size_t counter = 0;
};

std::string WithTokens(std::string text, const std::vector<Token>& tokens) {
    for (const auto& token : tokens) {
        const std::string& value = (*token.values)[token.counter];
        // The search goes on behind the inserted value, so a value that contains its own
        // placeholder can't loop forever.
        for (auto at = text.find(token.placeholder); at != text.npos;
             at = text.find(token.placeholder, at + value.size())) {
            text.replace(at, token.placeholder.size(), value);
        }
    }
    return text;
}

// Like an odometer whose first wheel turns fastest; false after the last combination.
bool Advance(std::vector<Token>& tokens) {
    for (auto& token : tokens) {
        if (++token.counter < token.values->size()) return true;
        // This wheel starts over and the next one turns: lists of 2 and 3 values give (0,0),
        // (1,0), (0,1) and so on, six combinations in all.
        token.counter = 0;
    }
    return false;
}

}  // namespace

std::optional<ContentRequest> RequestUtils::ParseContentRequest(std::string_view request) {
    const bool isLocal = !request.starts_with('@');
    if (!isLocal) request.remove_prefix(1);
    const bool isSpeculative = request.ends_with('?');
    if (isSpeculative) request.remove_suffix(1);
    auto parts = PackUtils::GetPermutationsAndDesignationsFromPackName(request, {.localOnly = isLocal});
    if (!parts) return std::nullopt;
    return ContentRequest{std::move(parts->Permutations), std::move(parts->Designations), isSpeculative};
}

std::vector<std::string> RequestUtils::GetAllTokenPermutations(std::string_view line, const TokenValues& tokenValues) {
    static const std::regex k_placeholder("\\{([a-zA-Z0-9_]+)\\}");
    const auto parts = ContentUtils::Split(line, ',');
    const std::string text(line);
    std::sregex_iterator match(text.begin(), text.end(), k_placeholder), end;
    if (tokenValues.empty() || match == end) return parts;

    std::vector<Token> tokens;
    for (; match != end; ++match) {
        const std::string placeholder = match->str();
        const auto* values = tokenValues.Find(match->str(1));
        const bool isKnown = std::any_of(tokens.begin(), tokens.end(),
                                         [&](const auto& token) { return token.placeholder == placeholder; });
        // A placeholder that occurs twice counts once. One without values stays in the text as it
        // stands, provided another one has some.
        if (values && !values->empty() && !isKnown) tokens.push_back({placeholder, values});
    }
    std::vector<std::string> requests;
    // When no placeholder has values, the whole line gives nothing, even its parts without
    // placeholders.
    if (tokens.empty()) return requests;
    do {
        // With 1 and 2 for EPISODE, "X_{EPISODE},Y" gives X_1, Y, X_2, Y: a part without
        // placeholders comes again in each round.
        for (const auto& part : parts) requests.push_back(WithTokens(part, tokens));
    } while (Advance(tokens));
    return requests;
}

}  // namespace Velmora::Content
