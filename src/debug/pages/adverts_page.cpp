/*
 * Sets how the practice adverts behave, shows for a list of places whether an advert is allowed
 * and available, and hands out advert rewards directly. Fetching and showing go through the advert
 * service and leave their answer in one shared field, which a line of text reads back.
 */
#include "analytics/advertisement_service.h"
#include "analytics/adverts/ad_service.h"
#include "analytics/adverts/practice/practice_adverts.h"
#include "debug/framework/debug_menu_items.h"
#include "economy/rewards/general_reward_handler.h"

namespace Velmora {

namespace {

// How the practice adverts behave, and what there is in each place. Watching one here brings nothing; what they
// bring into the next level has buttons of its own.
class AdvertsPage : public DebugPage {
public:
    AdvertsPage(const IAdvertisementService& adverts, AdService& ads, PracticeAdverts& practice,
                IAdRewardReceiver& rewards)
        : m_adverts(adverts), m_ads(ads), m_practice(practice), m_rewards(rewards) {}

    void Populate(DebugMenuItems& items) override {
        m_ads.EnableDebug = true;  // it tells its reasons then
        using Behaviour = PracticeAdvertsSettings::Behaviour;
        items.BeginGrid();
        for (const Behaviour behaviour : {Behaviour::Usual, Behaviour::Refuses, Behaviour::BreaksOff,
                                          Behaviour::FindsNothing, Behaviour::NeverAnswers, Behaviour::ReportsTwice}) {
            // Together these toggles work as one choice. Each is on only while its own behaviour
            // is the one set, and the new state is ignored, so pressing the one that is on sets
            // the same behaviour again.
            items.AddToggle(
                std::string(engine::EnumName(behaviour)),
                [this, behaviour] { return m_practice.settings.behaviour == behaviour; },
                [this, behaviour](bool) { m_practice.settings.behaviour = behaviour; });
        }
        for (const AdPlacements placement : {AdPlacements::TaskUi, AdPlacements::LevelStart, AdPlacements::LevelRetry,
                                             AdPlacements::Lives, AdPlacements::GiftPost, AdPlacements::TaskBar})
            AddPlace(items, placement);
        items.BeginRow();
        items.AddText([this] { return "Last answer: " + std::string(engine::EnumName(m_lastAnswer)); });
        items.BeginGrid();
        // The second text of each pair is the reward's id, given once per press. The button copies
        // the pointer, because the pair is gone after its turn of the loop while the literal
        // stays.
        for (const auto& [label, boost] :
             {std::pair("Add move", "RewardableExtraMove"), std::pair("Add h-bomb", "RewardableHorizontalLineBomb"),
              std::pair("Add v-bomb", "RewardableVerticalLineBomb"),
              std::pair("Add target bomb", "RewardableTargetBomb")})
            items.AddButton(label, [this, boost = boost] { m_rewards.AddAdReward({boost, 1}); });
    }

private:
    void AddPlace(DebugMenuItems& items, AdPlacements placement) {
        const std::string name(engine::EnumName(placement));
        items.BeginRow();
        // The name is captured by value, since the local ends with this method and the callbacks
        // run later. The two words come from different services: a place can be "open" and still
        // have "none".
        items.AddText([this, placement, name] {
            return fmt::format("{}: {}, {}", name, m_adverts.IsAdEnabled(placement) ? "open" : "closed",
                               m_ads.IsAvailable(name) ? "there" : "none");
        });
        items.AddButton("Fetch", [this, name] { m_lastAnswer = m_ads.TryRequest(name); });
        items.AddButton("Show", [this, name] { m_lastAnswer = m_ads.TryShow(name); });
    }

    const IAdvertisementService& m_adverts;
    AdService& m_ads;
    PracticeAdverts& m_practice;
    IAdRewardReceiver& m_rewards;
    // Written by the buttons of all places, so it tells of the latest press and not of a certain
    // place.
    AdFailure m_lastAnswer = AdFailure::None;
};
REGISTER_DEBUG_PAGE(AdvertsPage);

}  // namespace

}  // namespace Velmora
