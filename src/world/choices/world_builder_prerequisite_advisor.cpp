#include "world/choices/world_builder_prerequisite_advisor.h"

#include "economy/prerequisites/unlockable_prerequisites.h"

namespace Velmora {

WorldBuilderPrerequisiteAdvisor::WorldBuilderPrerequisiteAdvisor(const UnlockableDataManager& unlockableDataManager)
    : m_unlockableDataManager(unlockableDataManager) {
    SetAdviceDelegate(PrerequisiteType::UnlockableIsObtained, [this](const auto& prerequisite, const auto* parameters) {
        return CreateUnlockableObtainAdvice(*prerequisite, parameters);
    });
}

PrerequisiteAdviceList WorldBuilderPrerequisiteAdvisor::CreateUnlockableObtainAdvice(
    const IPrerequisite& prerequisite, const ParameterProvider* parameters) const {
    const auto* owning = dynamic_cast<const UnlockableIsObtainedPrerequisite*>(&prerequisite);
    if (!owning) return {};
    const std::string id = parameters ? parameters->InsertParameters(owning->UnlockableID) : owning->UnlockableID;
    const auto unlockable = m_unlockableDataManager.TryGetBestMatchingUnlockable(id);
    if (!unlockable || !unlockable->UnlockPrerequisites) return {};
    // Two things that unlock each other would lead in a circle.
    if (!m_inQuestion.insert(unlockable->ID).second) return {};
    auto advice = GetAdviceForPrerequisites(*unlockable->UnlockPrerequisites, parameters);
    m_inQuestion.erase(unlockable->ID);
    return advice;
}

}  // namespace Velmora
