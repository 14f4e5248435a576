/*
 * Maps what locks a world choice to advice that a screen can act on. The advisor plugs its private
 * methods into the base class, which calls them by prerequisite type. Each advice object keeps the
 * prerequisite it came from, a message and an action to take. The details of that action, such as
 * an offer or a tier, are read through the second interface that the advice class implements.
 * Ownership of an unlockable has no advice class here, since it is answered with the advice for
 * its own prerequisites.
 */
#pragma once

#include <set>
#include <string>

#include "economy/unlockables/unlockable_data_manager.h"
#include "progression/prerequisite_advice.h"
#include "progression/unlock_sources.h"

namespace Velmora {

// Advises on what locks a choice of the world: an offer to buy, a choice in an event's shop, a tier of a season pass.
// For a thing that must be owned it advises on what unlocks that thing.
class WorldBuilderPrerequisiteAdvisor : public KZRPrerequisiteAdvisor {
public:
    // Nothing passed in is owned, so the data manager and the services must outlive the advisor.
    WorldBuilderPrerequisiteAdvisor(const UnlockableDataManager& unlockables, const ISpecialOffers* specialOffers,
                                    const ITokenAndShopEvents* shopEvents, const ISeasonPassEvents* seasonPassEvents);

private:
    // Nothing that is on offer now, no advice.
    PrerequisiteAdviceList CreateUnlockableObtainAdvice(const PrerequisitePointer& prerequisite,
                                                        const ParameterProvider* parameters) const;
    PrerequisiteAdviceList CreateSpecialOfferPurchaseAdvice(const PrerequisitePointer& prerequisite) const;
    PrerequisiteAdviceList CreateTokenAndShopEventPurchaseAdvice(const PrerequisitePointer& prerequisite,
                                                                 const ParameterProvider* parameters) const;
    PrerequisiteAdviceList CreateSeasonPassTierRewardCollectedAdvice(const PrerequisitePointer& prerequisite) const;

    const UnlockableDataManager& m_unlockableDataManager;
    // This and the next two services may be null; prerequisites that need a missing one then get
    // no advice.
    const ISpecialOffers* m_specialOffers;
    const ITokenAndShopEvents* m_shopEvents;
    const ISeasonPassEvents* m_seasonPassEvents;
    // Filled and emptied within nested calls of CreateUnlockableObtainAdvice, and empty again when
    // the outermost returns. It is mutable because those calls are const, so even const use
    // changes shared state and must not overlap between threads.
    mutable std::set<std::string> m_inQuestion;  // things that are being advised on
};

// Buy this offer.
class WorldBuilderSpecialOfferPurchasePrerequisiteAdvice : public KZRPrerequisiteAdvice,
                                                           public IViewSpecialOfferProgressionActionParameters {
public:
    WorldBuilderSpecialOfferPurchasePrerequisiteAdvice(PrerequisitePointer source, std::string message,
                                                       std::string offerID)
        : KZRPrerequisiteAdvice(std::move(source), std::move(message)), m_offerID(std::move(offerID)) {}
    KZRPrerequisiteProgressionActions ProgressionAction() const override {
        return KZRPrerequisiteProgressionActions::ViewSpecialOffer;
    }
    // The reference points into this advice, so copy the string if it has to live longer.
    const std::string& OfferID() const override { return m_offerID; }

private:
    std::string m_offerID;
};

// Buy this choice in an event's shop.
class WorldBuilderTokenAndShopEventPurchasePrerequisiteAdvice
    : public KZRPrerequisiteAdvice,
      public IViewTokenAndShopEventProgressionActionParameters {
public:
    // The choice ID arrives with its parameters already inserted; the instance ID is the one
    // written in the prerequisite.
    WorldBuilderTokenAndShopEventPurchasePrerequisiteAdvice(PrerequisitePointer source, std::string message,
                                                            std::string instanceID, std::string choiceID)
        : KZRPrerequisiteAdvice(std::move(source), std::move(message)),
          m_instanceID(std::move(instanceID)),
          m_choiceID(std::move(choiceID)) {}
    KZRPrerequisiteProgressionActions ProgressionAction() const override {
        return KZRPrerequisiteProgressionActions::ViewTokenAndShopEvent;
    }
    const std::string& InstanceID() const override { return m_instanceID; }
    const std::string& ChoiceID() const override { return m_choiceID; }

private:
    std::string m_instanceID;
    std::string m_choiceID;
};

// Reach this tier of a season pass.
class WorldBuilderSeasonPassTierRewardCollectedPrerequisiteAdvice
    : public KZRPrerequisiteAdvice,
      public IViewSeasonPassEventProgressionActionParameters {
public:
    WorldBuilderSeasonPassTierRewardCollectedPrerequisiteAdvice(PrerequisitePointer source, std::string message,
                                                                std::string instanceID, int tier)
        : KZRPrerequisiteAdvice(std::move(source), std::move(message)),
          m_instanceID(std::move(instanceID)),
          m_tier(tier) {}
    // Shared with the shop events.
    KZRPrerequisiteProgressionActions ProgressionAction() const override {
        // The action alone doesn't tell a tier from a shop choice; the parameter interface that
        // the advice implements does.
        return KZRPrerequisiteProgressionActions::ViewTokenAndShopEvent;
    }
    const std::string& InstanceID() const override { return m_instanceID; }
    // The prerequisite's TierIndex as it stands, with no shift for display.
    int Tier() const override { return m_tier; }

private:
    std::string m_instanceID;
    int m_tier;
};

}  // namespace Velmora
