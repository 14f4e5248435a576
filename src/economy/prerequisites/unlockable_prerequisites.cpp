/*
 * Each condition here fills the parameters into an unlockable's id and then asks a service whether
 * that id is owned or can be achieved. InsertParameters does the filling for all of them, with the
 * values of the ParameterProvider found in the context. When the service asked for is missing, the
 * condition is unmet.
 */
#include "economy/prerequisites/unlockable_prerequisites.h"

#include "economy/unlockables/unlockable_service.h"
#include "progression/parameter_provider.h"

namespace Velmora {

namespace {

std::string InsertParameters(const std::string& id, const PrerequisiteEvaluationService& context) {
    const auto* parameters = context.Resolve<ParameterProvider>();
    // Without a provider the id goes on unchanged, placeholders included.
    return parameters ? parameters->InsertParameters(id) : id;
}

}  // namespace

bool UnlockableIsAchievablePrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* service = context.Resolve<UnlockableAchievabilityService>();
    return service && service->IsAchievable(InsertParameters(UnlockableID, context));
}

bool UnlockableIsObtainedPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* service = context.Resolve<UnlockableService>();
    return service && service->IsOwned(InsertParameters(UnlockableID, context));
}

bool UnlockableIsNotObtainedPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* service = context.Resolve<UnlockableService>();
    // Not the plain opposite of UnlockableIsObtainedPrerequisite: without the service both are
    // unmet.
    return service && !service->IsOwned(InsertParameters(UnlockableID, context));
}

bool TokenAndShopEventPurchasePrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* service = context.Resolve<UnlockableService>();
    // ChoiceID is joined in before the parameters are filled, so it may itself be a placeholder.
    return service && service->IsOwned(InsertParameters("WorldBuilder.Collections.*.*." + ChoiceID, context));
}

}  // namespace Velmora
