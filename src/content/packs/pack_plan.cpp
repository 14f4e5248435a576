/*
 * Reads the list of packs from a JSON file and then answers by pattern which pack a file belongs
 * to and whether a picture can wait. The constructor either leaves at least one pack in the list
 * or throws, and the later lookups build on that. The order of the list matters, for the first
 * match wins and the last pack is the fallback.
 */
#include "content/packs/pack_plan.h"

#include <algorithm>

#include "content/packs/content_utils.h"
#include "content/packs/pack_utils.h"

namespace Velmora::Content {

namespace {

bool MatchesAny(const std::string& file, const std::vector<std::string>& patterns) {
    return std::ranges::any_of(
        patterns, [&file](const std::string& pattern) { return ContentUtils::MatchesPattern(file, pattern); });
}

}  // namespace

std::string PackPlan::Pack::FullName() const { return PackUtils::GetPackName(PermutationSet(), name); }
bool PackPlan::Pack::HasPicture(const std::string& file) const { return MatchesAny(file, pictures); }

PackPlan::PackPlan(const engine::Path& file) {
    const auto text = engine::Files::Read(file);
    if (!text) throw engine::DataError(file.string() + " is missing");
    engine::JsonReader reader(file.string());
    reader.RefuseUnknownMembers().Read(m_packs, engine::ParseJson(*text, file.string())).ThrowProblems();
    if (m_packs.empty()) throw engine::DataError(file.string() + ": expected a list of packs");
}

const PackPlan::Pack& PackPlan::PackOf(const std::string& contentFile) const {
    const auto found =
        std::ranges::find_if(m_packs, [&](const Pack& pack) { return MatchesAny(contentFile, pack.content); });
    // back() needs a list that isn't empty, which the constructor ensures.
    return found == m_packs.end() ? m_packs.back() : *found;
}

bool PackPlan::ComesLater(const std::string& picture) const {
    const auto hasIt = [&picture](const Pack& pack) { return pack.HasPicture(picture); };
    // Without this test a picture that no pack has would pass, since all_of would find nothing
    // against it. One pack that has it and doesn't come later is enough for false.
    return std::ranges::any_of(m_packs, hasIt) &&
           std::ranges::all_of(m_packs, [&](const Pack& pack) { return pack.comesLater || !hasIt(pack); });
}

}  // namespace Velmora::Content
