/*
 * Tests how items are shown to the player: their icons, their names with amounts, and the view
 * that joins an icon with a number. The services come from the project container that the fixture
 * has filled, while names and numbers depend on the language set with Speak. Unknown items are
 * tried throughout with the made-up ID Kraken.
 */
#include "ui/game_with_player.h"
#include "ui/items/boosts_icon_set.h"
#include "ui/items/item_icon_provider.h"
#include "ui/items/item_information_view.h"
#include "ui/items/reward_names.h"

namespace Velmora::UI {
namespace {

struct Items : GameWithPlayer {
    ItemIconProvider& Icons() { return project.Get<ItemIconProvider>(); }
};

TEST_F(Items, EverythingInTheCatalogHasAnIconAndAName) {
    const auto catalog = engine::Resources::Json("Inventory/catalog", "data");
    // Guards the loop below, which would pass without a single check on an empty list.
    ASSERT_GT(catalog->at("DefinitionList").size(), 10u);
    for (const auto& item : catalog->at("DefinitionList")) {
        EXPECT_TRUE(Icons().HasSprite(item.at("ID").get<std::string>())) << item.at("ID");
        EXPECT_NE(project.Get<RewardNames>().NameOf(item.at("ID").get<std::string>()), "") << item.at("ID");
    }
    EXPECT_EQ(RewardIconProvider::GetRewardSprite(Icons(), "Heart")->name, "icons/infinite_lives");
    const engine::LogCapture log;
    EXPECT_EQ(Icons().GetSprite("Kraken"), nullptr);
    EXPECT_TRUE(log.Has("Couldn't find sprite for - Kraken"));
}

TEST_F(Items, RewardsAreCalledByNameAndNumber) {
    Speak("en");
    const auto& names = project.Get<RewardNames>();
    // An amount is grouped as the language does it. For an unlimited boost it is a time in
    // seconds: 7200 / 3600 gives 2 hours. An unknown item has an empty name, and just the number
    // is left.
    EXPECT_EQ(names.Describe({"Coin", 1500}), "Coins x1,500");
    EXPECT_EQ(names.Describe({"BoostM3PreGameColourBombUnlimited", 7200}), "Rainbow glass 2 hours");
    EXPECT_EQ(names.Describe({"Kraken", 2}), "x2");
}

TEST_F(Items, PicturesCanComeWhileTheGameRuns) {
    const auto shell = engine::PictureLibrary::Find("icons/key"), other = engine::PictureLibrary::Find("icons/lock");
    Icons().RegisterSprite("Shell", shell);
    const engine::LogCapture log;
    // The first picture registered for an ID stays. A second one is refused with a log entry until
    // the ID is unregistered.
    Icons().RegisterSprite("Shell", other);
    EXPECT_TRUE(log.Has("already registered"));
    EXPECT_EQ(Icons().GetSprite("Shell"), shell);
    Icons().UnRegisterSprite("Shell");
    EXPECT_FALSE(Icons().HasSprite("Shell"));
}

TEST_F(Items, ANumberFollowsTheLanguage) {
    for (const auto type : {ItemInformationView::ViewType::Default, ItemInformationView::ViewType::Compact}) {
        Speak("en");
        ItemInformationView* view = ItemInformationView::Create(type, canvas);
        view->Setup({"Coin", 1500});
        Play(k_frame);
        const auto* number = view->GetObject().FindChild("Cost/Number")->Get<engine::Label>();
        EXPECT_EQ(number->Text(), "1,500");
        // No new Setup and no frame follow, so the standing view has to rewrite its number itself
        // when the language changes.
        Speak("de");
        EXPECT_EQ(number->Text(), "1.500");
        EXPECT_EQ(view->GetObject().FindChild("Cost/Icon")->Get<engine::Image>()->GetSprite()->name, "icons/coin");
    }
}

TEST_F(Items, BoostsHaveIconsForBothStates) {
    // Must listen before the record is fetched, because missing icons are reported while it loads.
    const engine::LogCapture log;
    const auto icons = engine::Resources::Record<BoostsIconSet>(BoostsIconSet::k_path);
    EXPECT_FALSE(log.Has("icon not found"));
    EXPECT_NE(icons->GetActiveIcon("BoostM3PreGameColourBomb"), icons->GetDisabledIcon("BoostM3PreGameColourBomb"));
    EXPECT_EQ(icons->GetActiveIcon("Kraken"), nullptr);
}

}  // namespace
}  // namespace Velmora::UI
