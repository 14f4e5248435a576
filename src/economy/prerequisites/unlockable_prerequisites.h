#pragma once

#include <string>

#include "progression/prerequisite.h"

// What the player owns, or can come to own. Ids may hold parameters of the thing that is judged, such as "{ChoiceID}".

namespace Velmora {

struct UnlockableIsAchievablePrerequisite
    : PrerequisiteOf<UnlockableIsAchievablePrerequisite, PrerequisiteType::UnlockableIsAchievable> {
    std::string UnlockableID;

    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(UnlockableIsAchievablePrerequisite, (), UnlockableID)
};

struct UnlockableIsObtainedPrerequisite
    : PrerequisiteOf<UnlockableIsObtainedPrerequisite, PrerequisiteType::UnlockableIsObtained> {
    std::string UnlockableID;

    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(UnlockableIsObtainedPrerequisite, (), UnlockableID)
};

struct UnlockableIsNotObtainedPrerequisite
    : PrerequisiteOf<UnlockableIsNotObtainedPrerequisite, PrerequisiteType::UnlockableIsNotObtained> {
    std::string UnlockableID;

    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(UnlockableIsNotObtainedPrerequisite, (), UnlockableID)
};

// A choice of the world that an event sold. Which event it was takes part only in the advice.
struct TokenAndShopEventPurchasePrerequisite
    : PrerequisiteOf<TokenAndShopEventPurchasePrerequisite, PrerequisiteType::TokenAndShopEventPurchase> {
    std::string InstanceID;
    std::string ChoiceID;

    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(TokenAndShopEventPurchasePrerequisite, (), InstanceID, ChoiceID)
};

}  // namespace Velmora
