/*
 * Tests which looks a player may choose for the places of the world: what is seen, what is locked,
 * what owning a thing unlocks, what advice a locked look comes with, and how bought looks wait in
 * the save. Most cases put their conditions as JSON into the story files and then build a game,
 * whose services are asked directly. Conditions can hang on a single choice or on a collection,
 * and may name things by patterns with wildcards and a placeholder for the choice. Market stands
 * in for the offers and events that advice can point to.
 */
#include <gmock/gmock.h>

#include "economy/prerequisites/unlockable_prerequisites.h"
#include "economy/unlockables/unlockable_service.h"
#include "engine/base/log.h"
#include "story_game.h"
#include "world/choices/world_builder_choice_data_provider.h"
#include "world/choices/world_builder_pending_choices_provider.h"
#include "world/choices/world_builder_prerequisite_advisor.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Visibility = WorldBuilderChoiceVisibility;
using Pairs = std::vector<NodeGroupChoicePair>;

// One offer, one fair and one season that can unlock something.
struct Market : ISpecialOffers, ITokenAndShopEvents, ISeasonPassEvents {
    std::optional<std::string> GetAdviceLocalisationKey(const std::string& offerID) const override {
        // An empty optional means that there is nothing to advise. LIGHTS gets a value, while
        // LAST_YEAR, used further down, gets none.
        return offerID == "LIGHTS" ? std::optional("") : std::nullopt;
    }
    std::optional<std::string> GetEditModeAdvice(const std::string& instanceID) const override {
        return instanceID == "FAIR" ? std::optional("Buy it at the fair") : std::nullopt;
    }
    // With SUMMER as the one running season, a condition on WINTER leads to no advice.
    bool HasEvent(const std::string& instanceID) const override { return instanceID == "SUMMER"; }
    bool IsTierRewardCollected(const std::string&, int, bool) const override { return false; }
};

class Choices : public StoryTest {
protected:
    WorldBuilderChoiceDataProvider& Of(StoryGame& game) { return game.container.Get<WorldBuilderChoiceDataProvider>(); }
    UnlockableTree& Things(StoryGame& game) { return game.container.Get<UnlockableDataManager>().Tree(); }
    void Own(StoryGame& game, const std::string& id) { game.container.Get<UnlockableService>().AwardUnlockable(id); }
};

TEST_F(Choices, AreSeenAndTakenAsTheirConditionsSay) {
    // The libraries go into the files before the game is built from them.
    files.texts["WORLD/ChoiceCollectionLibrary.json"] = R"({"entries": [
        {"ID": "Collection_Sea", "Members": [{"ChoiceID": "SIGN_FISH"}, {"ChoiceID": "SIGN_TERN"}]}]})";
    // A failed visibility condition hides a choice only when the choice is locked as well.
    // STOVE_TILED fails that one alone and stays visible and unlocked, STOVE_BRICK fails the
    // unlock alone and is shown locked, and STOVE_IRON fails both and disappears. SIGN_TERN has an
    // entry without conditions, which is enough to set aside those of its collection.
    files.texts["WORLD/ChoiceRawPrerequisiteLibrary.json"] = R"({"entries": [
        {"ID": "STOVE_TILED", "VisbilityPrerequisites": [{"type": "Never"}]},
        {"ID": "STOVE_BRICK", "UnlockPrerequisites": [{"type": "Never"}]},
        {"ID": "STOVE_IRON", "VisbilityPrerequisites": [{"type": "Never"}], "UnlockPrerequisites": [{"type": "Never"}]},
        {"ID": "Collection_Sea", "UnlockPrerequisites": [{"type": "Never"}]}, {"ID": "SIGN_TERN"}]})";
    StoryGame game(files);
    const auto& choices = Of(game);
    for (const auto& [choice, visibility] : {std::pair{"STOVE_TILED", Visibility::VisibleUnlocked},
                                             {"STOVE_BRICK", Visibility::VisibleLocked},
                                             {"STOVE_IRON", Visibility::NotVisible},
                                             {"SIGN_LANTERN", Visibility::VisibleUnlocked},
                                             {"SIGN_FISH", Visibility::VisibleLocked},     // by its collection
                                             {"SIGN_TERN", Visibility::VisibleUnlocked}})  // its own entry wins
    {
        EXPECT_EQ(choices.GetChoiceVisibility(choice), visibility) << choice;
    }
    // With the second argument set, the failed unlock condition of the same choice no longer
    // counts.
    EXPECT_EQ(choices.GetChoiceVisibility("STOVE_BRICK", true), Visibility::VisibleUnlocked);
    // The hidden STOVE_IRON is left out of the options, so two remain.
    EXPECT_EQ(choices.GetOptionsForNode("STOVE").size(), 2u);
    // A hidden choice has no resource unless the last argument asks for it all the same.
    EXPECT_EQ(choices.GetResourceIDForChoice("STOVE", "STOVE_IRON", false), std::nullopt);
    EXPECT_EQ(choices.GetResourceIDForChoice("STOVE", "STOVE_IRON", true), "STOVE_IRON");
    // An unknown choice falls back to one that its node does have, but an unknown node leaves
    // nothing to fall back to and gives null.
    EXPECT_EQ(choices.TryGetChoiceSetChoice("UNKNOWN", "STOVE")->ChoiceID, "STOVE_TILED");
    EXPECT_EQ(choices.TryGetChoiceSetChoice("STOVE_TILED", "UNKNOWN"), nullptr);

    EXPECT_FALSE(choices.IsNodeAvailableForEditing("STOVE"));
    // A place can be edited once the save holds a selection for it. KITCHEN has none, so it stays
    // closed below.
    game.Saved<WorldBuilderProgressModel>().CurrentSelected["STOVE"] = {"STOVE_TILED", "STOVE", "STOVE_TILED"};
    EXPECT_TRUE(choices.IsNodeAvailableForEditing("STOVE"));
    EXPECT_TRUE(choices.DoesNodeHaveAvailableChoiceForEditing("STOVE"));
    EXPECT_FALSE(choices.DoesNodeHaveAvailableChoiceForEditing("KITCHEN"));
}

TEST_F(Choices, AreUnlockedByThingsThatThePlayerOwns) {
    // The placeholder is replaced by the choice being asked about, so one entry serves the whole
    // collection: for STOVE_IRON it looks for WorldBuilder.Collections.*.*.STOVE_IRON. The
    // conditions of an entry must all hold, so Never keeps SIGN_FISH locked whatever the player
    // owns.
    files.texts["WORLD/ChoiceRawPrerequisiteLibrary.json"] = R"({"entries": [
        {"ID": "Collection_Harbour", "UnlockPrerequisites": [
            {"type": "UnlockableIsObtained", "data": {"UnlockableID": "WorldBuilder.Collections.*.*.{ChoiceID}"}}]},
        {"ID": "SIGN_TERN", "UnlockPrerequisites": [
            {"type": "UnlockableIsObtained", "data": {"UnlockableID": "WorldBuilder.Collections.Birds.**"}}, {"type": "Always"}]},
        {"ID": "SIGN_FISH", "UnlockPrerequisites": [
            {"type": "Never"}, {"type": "UnlockableIsObtained", "data": {"UnlockableID": "WorldBuilder.Collections.Birds.**"}}]}]})";
    StoryGame game(files);
    const auto& choices = Of(game);
    const std::string stove = "WorldBuilder.Collections.Harbour.Inn.STOVE_IRON",
                      birds = "WorldBuilder.Collections.Birds.Inn.ANY";
    // The tree holds one unlockable with wildcards, which covers the concrete ids that are awarded
    // and asked about below.
    Things(game).BuildFromLibrary({std::make_shared<Unlockable>(Unlockable{"WorldBuilder.Collections.*.*.*"})});
    EXPECT_FALSE(choices.AreAllChoiceUnlockPrerequisitesMet("STOVE_IRON"));
    Own(game, stove);
    EXPECT_TRUE(choices.AreAllChoiceUnlockPrerequisitesMet("STOVE_IRON"));
    // The thing owned ends in STOVE_IRON and so does not match the pattern once DESK_BOAT is
    // filled in.
    EXPECT_FALSE(choices.AreAllChoiceUnlockPrerequisitesMet("DESK_BOAT"));

    EXPECT_EQ(choices.DetermineAllWorldItemsUnlockedByUnlockable(stove), (Pairs{{"STOVE", "STOVE_IRON"}}));
    // The last part, ANY, is no choice, but the ** in the condition accepts it. SIGN_TERN follows,
    // and SIGN_FISH is held back by its Never.
    EXPECT_EQ(choices.DetermineAllWorldItemsUnlockedByUnlockable(birds), (Pairs{{"SIGN", "SIGN_TERN"}}));
    // SIGN_TERN has its own entry that asks for something under Birds, so an id under Harbour does
    // not unlock it even though it ends in its name.
    EXPECT_THAT(choices.DetermineAllWorldItemsUnlockedByUnlockable("WorldBuilder.Collections.Harbour.Inn.SIGN_TERN"),
                IsEmpty());

    // An entry for SIGN in the save, even an empty one, makes the place available, while STOVE has
    // no entry.
    game.Saved<WorldBuilderProgressModel>().CurrentSelected["SIGN"] = {};
    // The stove's id is passed twice. The full list keeps the repeat and has three pairs, but the
    // unavailable list names the stove once.
    const auto items = choices.RetrieveWorldBuilderChoicesFromUnlockables({stove, birds, stove});
    EXPECT_EQ(items.all.size(), 3u);
    EXPECT_EQ(items.available, (Pairs{{"SIGN", "SIGN_TERN"}}));
    EXPECT_EQ(items.unavailable, (Pairs{{"STOVE", "STOVE_IRON"}}));
    // The id of a collection stands for its members, here four pairs of place and choice.
    EXPECT_EQ(choices.GetNodeGroupChoicePairsFromChoiceIDs({"Collection_Harbour"}).size(), 4u);
}

TEST_F(Choices, ThatAreLockedComeWithAdvice) {
    StoryGame game(files);
    auto& advisor = game.container.Get<WorldBuilderPrerequisiteAdvisor>();
    const auto& factory = game.container.Get<KZRPrerequisitesService>().Factory();
    // Builds conditions with the game's own factory, so the types in the JSON are resolved as they
    // are for the real libraries.
    const auto conditions = [&factory](const char* json) {
        return factory.CreatePrerequisitesFromRawData(
            engine::FromJson<std::vector<RawPrerequisite>>(engine::ParseJson(json, "test")));
    };
    const auto owning =
        conditions(R"([{"type": "UnlockableIsObtained", "data": {"UnlockableID": "Fair.{ChoiceID}"}}])");
    const auto thing = [&](const char* id, const char* json) {
        return std::make_shared<Unlockable>(
            Unlockable{id, nullptr, std::make_shared<const PrerequisiteList>(conditions(json))});
    };
    // LAMP needs SHADE and SHADE needs LAMP, so a search that did not remember what it had asked
    // would never end. The remaining conditions of SHADE mix offers and events that Market knows
    // with ones that it does not.
    Things(game).BuildFromLibrary(
        {thing("Fair.LAMP",
               R"([{"type": "Always"}, {"type": "UnlockableIsObtained", "data": {"UnlockableID": "Fair.SHADE"}}])"),
         thing("Fair.SHADE", R"([{"type": "UnlockableIsObtained", "data": {"UnlockableID": "Fair.LAMP"}},
            {"type": "SpecialOfferIsPurchased", "data": {"OfferID": "LIGHTS"}},
            {"type": "SpecialOfferIsPurchased", "data": {"OfferID": "LAST_YEAR"}},
            {"type": "TokenAndShopEventPurchase", "data": {"InstanceID": "FAIR", "ChoiceID": "{ChoiceID}"}},
            {"type": "SeasonPassTierRewardCollected", "data": {"InstanceID": "SUMMER", "TierIndex": 3}},
            {"type": "SeasonPassTierRewardCollected", "data": {"InstanceID": "WINTER", "TierIndex": 3}}])")});

    ParameterProvider parameters;
    // Turns Fair.{ChoiceID} into Fair.LAMP, where the search for advice begins.
    parameters.TryAddStringParameter(ParameterProvider::k_choiceID, "LAMP");
    EXPECT_THAT(advisor.GetAdviceForPrerequisites(owning, &parameters), IsEmpty()) << "nothing is on offer";

    const Market market;
    // The same Market fills all three roles. It is declared first and so outlives the advisor that
    // gets its address.
    const WorldBuilderPrerequisiteAdvisor onMarketDay(game.container.Get<UnlockableDataManager>(), &market, &market,
                                                      &market);
    const auto advice = onMarketDay.GetAdviceForPrerequisites(owning, &parameters);
    // From LAMP the search goes to SHADE, where LAMP is not asked again. LIGHTS, FAIR and SUMMER
    // give one piece of advice each, LAST_YEAR and WINTER give none, and the order is that of the
    // conditions.
    ASSERT_EQ(advice.size(), 3u) << "two things that unlock each other are asked once, and old offers give none";
    EXPECT_EQ(advice[0]->ActionKey(), "ViewSpecialOffer");
    EXPECT_EQ(dynamic_cast<const IViewSpecialOfferProgressionActionParameters&>(*advice[0]).OfferID(), "LIGHTS");
    EXPECT_EQ(advice[1]->Message(), "Buy it at the fair");
    // The placeholder in the fair's condition was also filled in, so the parameters are carried
    // along through the nested unlockables. A cast to a reference throws if the advice is of
    // another kind.
    EXPECT_EQ(dynamic_cast<const IViewTokenAndShopEventProgressionActionParameters&>(*advice[1]).ChoiceID(), "LAMP");
    EXPECT_EQ(dynamic_cast<const IViewSeasonPassEventProgressionActionParameters&>(*advice[2]).Tier(), 3);
}

TEST_F(Choices, BoughtElsewhereWaitInTheSave) {
    {
        StoryGame game(files);
        auto& waiting = game.container.Get<WorldBuilderPendingChoicesProvider>();
        // Loading a save replaces its models.
        game.container.Get<GameDataModelProvider>().SetDataModel(Player::k_playerIdentifier,
                                                                 std::make_shared<WorldBuilderPendingChoicesModel>());
        // The first list holds pairs whose place is available and the second those whose place is
        // not. The camera position is optional, and the next set goes without one.
        waiting.QueueSetToBeApplied({{"STOVE", "STOVE_IRON"}}, {}, CameraPosition{engine::Vec3{1, 2, 3}, 4});
        waiting.QueueSetToBeApplied({}, {{"SIGN", "SIGN_TERN"}});
        game.Save();
    }
    StoryGame game(files);
    auto& waiting = game.container.Get<WorldBuilderPendingChoicesProvider>();
    ASSERT_TRUE(waiting.AnyQueuedItemsToApply());
    EXPECT_EQ(waiting.CurrentSet()->AvaiableItems, (Pairs{{"STOVE", "STOVE_IRON"}}));
    EXPECT_EQ(waiting.CurrentSet()->DesiredCameraPosition, (CameraPosition{engine::Vec3{1, 2, 3}, 4}));
    // The result tells whether there was a set to leave behind: with two sets queued, the calls
    // give true, true and then false.
    EXPECT_TRUE(waiting.SaveAndMoveToNextSet());
    // The second set is now the current one, and its missing camera position came back from the
    // save as missing.
    EXPECT_FALSE(waiting.CurrentSet()->DesiredCameraPosition);
    EXPECT_TRUE(waiting.SaveAndMoveToNextSet());
    EXPECT_FALSE(waiting.SaveAndMoveToNextSet());
}

}  // namespace
}  // namespace Velmora
