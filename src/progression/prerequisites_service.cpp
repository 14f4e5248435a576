/*
 * Judges prerequisite lists against a context, stopping at the first entry that settles the
 * answer. The service's overloads first choose or link the context, then hand over to
 * KZRPrerequisiteUtils, which works with any context as given.
 */
#include "progression/prerequisites_service.h"

#include <algorithm>

namespace Velmora {

const PrerequisiteEvaluationService& KZRPrerequisitesService::StackPrerequisiteEvaluationServices(
    PrerequisiteEvaluationService* context) const {
    if (!context) return m_prerequisiteEvaluationService;
    // This changes the caller's object: a fallback set earlier is replaced, and the link remains
    // after the call. The caller's own services are still found first.
    context->SetFallback(&m_prerequisiteEvaluationService);
    return *context;
}

bool KZRPrerequisitesService::AreAllPrerequisitesMet(const PrerequisiteList& list,
                                                     PrerequisiteEvaluationService* context) const {
    return KZRPrerequisiteUtils::AreAllPrerequisitesMet(list, StackPrerequisiteEvaluationServices(context));
}
bool KZRPrerequisitesService::IsAnyPrerequisiteMet(const PrerequisiteList& list,
                                                   PrerequisiteEvaluationService* context) const {
    return KZRPrerequisiteUtils::IsAnyPrerequisiteMet(list, StackPrerequisiteEvaluationServices(context));
}

bool KZRPrerequisiteUtils::AreAllPrerequisitesMet(const PrerequisiteList& list,
                                                  const PrerequisiteEvaluationService& context) {
    // Null entries count as met, and an empty list is met.
    return std::all_of(list.begin(), list.end(), [&](const auto& entry) { return !entry || entry->IsMet(context); });
}
bool KZRPrerequisiteUtils::IsAnyPrerequisiteMet(const PrerequisiteList& list,
                                                const PrerequisiteEvaluationService& context) {
    // Null entries are skipped here, so a list holding only nulls is not met, although an empty
    // one is.
    return list.empty() ||
           std::any_of(list.begin(), list.end(), [&](const auto& entry) { return entry && entry->IsMet(context); });
}

}  // namespace Velmora
