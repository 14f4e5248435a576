/*
 * Records become live conditions in steps: the provider makes an empty object for the type's name,
 * Fill reads the data into it, and OnPopulated follows once that data is in. A RawPrerequisite of
 * unknown type moves on to its fallbacks. A TypedPrerequisite yields null instead, which
 * KZRPrerequisitesService counts as met when all must hold and skips when one is enough.
 */
#include "progression/prerequisite_factory.h"

#include "core/utils/log_utils.h"

namespace Velmora {

namespace {

void Fill(IPrerequisite& prerequisite, const engine::JsonValue& data) {
    // Null data leaves the object just as its constructor made it.
    if (data.is_null()) return;
    engine::JsonReader reader("prerequisite " + prerequisite.PrerequisiteType());
    prerequisite.Populate(data, reader);
    reader.ThrowProblems();
}

}  // namespace

PrerequisitePointer KZRPrerequisiteFactory::CreatePrerequisiteFromRawData(const RawPrerequisite& raw) const {
    auto prerequisite = m_provider.TryGetPrerequisite(raw.type);
    if (prerequisite) {
        Fill(*prerequisite, raw.data);
    } else {
        prerequisite = m_provider.TryGetPrerequisite(raw.fallbackType);
        if (prerequisite) Fill(*prerequisite, raw.fallbackData);
        else prerequisite = m_provider.TryGetPrerequisite(raw.fallbackValue ? "Always" : "Never");
        LogUtils::WarningLog(fmt::format("PrerequisiteType {} does not exist, so fell back to {}", raw.type,
                                         prerequisite->PrerequisiteType()));
    }
    prerequisite->OnPopulated();
    return prerequisite;
}

PrerequisiteList KZRPrerequisiteFactory::CreatePrerequisitesFromRawData(
    const std::vector<RawPrerequisite>& raws) const {
    PrerequisiteList prerequisites;
    for (const auto& raw : raws) prerequisites.push_back(CreatePrerequisiteFromRawData(raw));
    return prerequisites;
}

PrerequisitePointer KZRPrerequisiteFactory::CreatePrerequisiteFromRawData(const TypedPrerequisite& raw) const {
    auto prerequisite = m_provider.TryGetPrerequisite(raw.type);
    if (!prerequisite || raw.data.is_null()) return prerequisite;
    Fill(*prerequisite, raw.data);
    prerequisite->OnPopulated();
    return prerequisite;
}

}  // namespace Velmora
