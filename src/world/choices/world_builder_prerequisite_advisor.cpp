/*
 * Turns prerequisites of four types into advice on how to meet them. The constructor hands the
 * base class one delegate for each type, and a delegate casts the prerequisite to its concrete
 * type before reading it. Offers, shop choices and season pass tiers give at most one piece of
 * advice. An unlockable gives none of its own: its unlock prerequisites go back through the base
 * class and may reach any of the delegates again. An empty list stands for having nothing to
 * advise.
 */
#include "world/choices/world_builder_prerequisite_advisor.h"

#include "economy/prerequisites/offer_prerequisites.h"
#include "economy/prerequisites/unlockable_prerequisites.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

WorldBuilderPrerequisiteAdvisor::WorldBuilderPrerequisiteAdvisor(const UnlockableDataManager& unlockables,
                                                                 const ISpecialOffers* specialOffers,
                                                                 const ITokenAndShopEvents* shopEvents,
                                                                 const ISeasonPassEvents* seasonPassEvents)
    : m_unlockableDataManager(unlockables),
      m_specialOffers(specialOffers),
      m_shopEvents(shopEvents),
      m_seasonPassEvents(seasonPassEvents) {
    using enum PrerequisiteType;
    // The delegates hold the address of this object, so the advisor has to stay where it was built
    // for as long as they can be called.
    SetAdviceDelegate(UnlockableIsObtained, [this](const auto& prerequisite, const auto* parameters) {
        return CreateUnlockableObtainAdvice(prerequisite, parameters);
    });
    SetAdviceDelegate(SpecialOfferIsPurchased, [this](const auto& prerequisite, const auto*) {
        return CreateSpecialOfferPurchaseAdvice(prerequisite);
    });
    SetAdviceDelegate(TokenAndShopEventPurchase, [this](const auto& prerequisite, const auto* parameters) {
        return CreateTokenAndShopEventPurchaseAdvice(prerequisite, parameters);
    });
    SetAdviceDelegate(SeasonPassTierRewardCollected, [this](const auto& prerequisite, const auto*) {
        return CreateSeasonPassTierRewardCollectedAdvice(prerequisite);
    });
}

PrerequisiteAdviceList WorldBuilderPrerequisiteAdvisor::CreateUnlockableObtainAdvice(
    const PrerequisitePointer& prerequisite, const ParameterProvider* parameters) const {
    const auto* owning = dynamic_cast<const UnlockableIsObtainedPrerequisite*>(prerequisite.get());
    if (!owning) return {};
    // An ID may hold placeholders, which are filled from the parameters before the lookup; without
    // parameters it is used as written.
    const std::string id = parameters ? parameters->InsertParameters(owning->UnlockableID) : owning->UnlockableID;
    const auto unlockable = m_unlockableDataManager.TryGetBestMatchingUnlockable(id);
    if (!unlockable || !unlockable->UnlockPrerequisites) return {};
    // Two things that unlock each other would lead in a circle.
    if (!m_inQuestion.insert(unlockable->ID).second) return {};
    // With A unlocked by B and B by A, the calls insert A, then B, and stop with an empty list
    // when A comes up again.
    auto advice = GetAdviceForPrerequisites(*unlockable->UnlockPrerequisites, parameters);
    // Taken out again so that a later question, or another branch of the same one, can still get
    // advice on this unlockable.
    m_inQuestion.erase(unlockable->ID);
    return advice;
}

PrerequisiteAdviceList WorldBuilderPrerequisiteAdvisor::CreateSpecialOfferPurchaseAdvice(
    const PrerequisitePointer& prerequisite) const {
    const auto* offer = dynamic_cast<const SpecialOfferIsPurchasedPrerequisite*>(prerequisite.get());
    // No key means no advice, while an empty key still gives advice, only with an empty message
    // and no text lookup.
    const auto key =
        offer && m_specialOffers ? m_specialOffers->GetAdviceLocalisationKey(offer->OfferID) : std::nullopt;
    if (!key) return {};
    return {std::make_shared<WorldBuilderSpecialOfferPurchasePrerequisiteAdvice>(
        prerequisite, key->empty() ? "" : LocalisationUtils::GetLocalisedTextFromKey(*key), offer->OfferID)};
}

PrerequisiteAdviceList WorldBuilderPrerequisiteAdvisor::CreateTokenAndShopEventPurchaseAdvice(
    const PrerequisitePointer& prerequisite, const ParameterProvider* parameters) const {
    const auto* purchase = dynamic_cast<const TokenAndShopEventPurchasePrerequisite*>(prerequisite.get());
    // A message can only come from a successful cast, so past the next check the purchase pointer
    // is known to be set.
    auto message = purchase && m_shopEvents ? m_shopEvents->GetEditModeAdvice(purchase->InstanceID) : std::nullopt;
    if (!message) return {};
    const std::string choiceID = parameters ? parameters->InsertParameters(purchase->ChoiceID) : purchase->ChoiceID;
    return {std::make_shared<WorldBuilderTokenAndShopEventPurchasePrerequisiteAdvice>(prerequisite, std::move(*message),
                                                                                      purchase->InstanceID, choiceID)};
}

PrerequisiteAdviceList WorldBuilderPrerequisiteAdvisor::CreateSeasonPassTierRewardCollectedAdvice(
    const PrerequisitePointer& prerequisite) const {
    const auto* reward = dynamic_cast<const SeasonPassTierRewardCollectedPrerequisite*>(prerequisite.get());
    // Advice needs the event to be known to the service; the text is the same for all tiers, and
    // the tier index is passed on unchanged.
    if (!reward || !m_seasonPassEvents || !m_seasonPassEvents->HasEvent(reward->InstanceID)) return {};
    return {std::make_shared<WorldBuilderSeasonPassTierRewardCollectedPrerequisiteAdvice>(
        prerequisite, LocalisationUtils::GetLocalisedTextFromKey("L[VASH_EDIT_MODE_ADVICE]"), reward->InstanceID,
        reward->TierIndex)};
}

}  // namespace Velmora
