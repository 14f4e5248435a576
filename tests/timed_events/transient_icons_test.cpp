/*
 * Loads the test scene with the icons and checks their order, their queue, the coin count of the
 * vault and the room for texts. Requests go to the manager of the active scene, and Play() lets
 * time pass so that movements and counts can finish before the test looks. What is checked is read
 * from the scene's objects, as a player would see it.
 */
#include <gmock/gmock.h>

#include "events/timed/icons/transient_icon_manager.h"
#include "events/timed/icons/vault_transient_icon.h"
#include "events/timed/test_scene/transient_icons_test_scene.h"
#include "ui/game_with_player.h"

namespace Velmora {
namespace {

using testing::ElementsAre;

// The scene in which everybody can look at the icons.
struct TransientIcons : GameWithPlayer {
    TransientIcons() {
        // The project must have these and be installed before the scene is loaded. Loading takes
        // frames, so the loop plays until it is done, and a further second lets the icons settle.
        project.Instance(UpdateController::Create());
        project.Single<InputService>();
        engine::Scenes::Install("Project", project);
        const auto load = engine::Scenes::Load("Scenes/TransientIconsTestScene");
        while (!load->IsDone()) Play(k_frame);
        Play(1);
    }
    TransientIconManager& Icons() { return engine::Scenes::Active().GetContainer().Get<TransientIconManager>(); }
    // From the top down, as they are seen.
    std::vector<std::string> Left() {
        std::vector<std::pair<float, std::string>> seen;
        for (const engine::Object* root : engine::Scenes::Active().Roots()) {
            for (const TransientIcon* icon : root->GetAll<TransientIcon>()) {
                // Icons left of the middle have a negative x. The height is negated so that an
                // ascending sort puts the topmost first.
                if (icon->GetObject().WorldPosition().x < 0)
                    seen.emplace_back(-icon->GetObject().WorldPosition().y, icon->ID());
            }
        }
        std::ranges::sort(seen);
        std::vector<std::string> ids;
        for (const auto& [y, id] : seen) ids.push_back(id);
        return ids;
    }
    std::string Plate(const std::string& id) {
        return Icons().FindIcon(id)->GetObject().FindChild("Plate/Text")->Get<engine::Label>()->Text();
    }
};

TEST_F(TransientIcons, MoveUpAndLetTheNextOneIn) {
    EXPECT_THAT(Left(), ElementsAre("SeasonPass", "LeagueOfMastery", "TokenAndShopEvent"));
    const float top = Icons().FindIcon("SeasonPass")->GetObject().WorldPosition().y;
    // Three icons stand here and there are four places, so "Summer" gets in while "Autumn" and
    // "Winter" wait.
    Icons().RequestAddIcon(TriggerableType::SeasonPass, "Summer");
    Icons().RequestAddIcon(TriggerableType::SeasonPass, "Autumn");
    Icons().RequestAddIcon(TriggerableType::SeasonPass, "Winter");
    Play(0.5);
    EXPECT_FALSE(Icons().FindIcon("Autumn")) << "there are four places";
    // Removing a waiting icon takes it out of the queue. Asking twice for "SeasonPass" must free
    // one place, not two; "Winter" gets it.
    Icons().RequestRemoveIcon("Autumn");
    Icons().RequestRemoveIcon("SeasonPass");
    Icons().RequestRemoveIcon("SeasonPass");
    Play(1);
    EXPECT_THAT(Left(), ElementsAre("LeagueOfMastery", "TokenAndShopEvent", "Summer", "Winter"));
    // The second icon has moved up to exactly where the first one stood.
    EXPECT_EQ(Icons().FindIcon("LeagueOfMastery")->GetObject().WorldPosition().y, top);
}

TEST_F(TransientIcons, CountTheCoinsThatALevelHasBrought) {
    auto* vault = Icons().FindIcon("Vault")->Get<VaultTransientIcon>();
    // Queued coins are held back from the plate: 1000 less 40 shows 960, which is below both
    // limits, so "New" stays hidden.
    vault->QueueCoins(40);
    vault->Setup({.CurrentCoins = 1000, .MinCoins = 980, .MaxCoins = 1000});
    EXPECT_EQ(Plate("Vault"), "960");
    EXPECT_FALSE(Icons().FindIcon("Vault")->GetObject().FindChild("New")->IsActive());
    bool isCounted = false;
    // Counting takes time and reports its end through the callback. At 1000, the maximum, the
    // plate says "Full" instead of a number.
    vault->CountQueuedCoins([&] { isCounted = true; });
    Play(2);
    EXPECT_TRUE(isCounted);
    EXPECT_EQ(Plate("Vault"), "Full");
    EXPECT_TRUE(Icons().FindIcon("Vault")->GetObject().FindChild("New")->IsActive());
}

TEST_F(TransientIcons, HaveRoomForEveryLanguage) {
    auto* stage = engine::Scenes::Active().FindRoot("Canvas")->Get<TransientIconsTestScene>();
    for (const char* code : {"en", "de", "fr", "it", "es"}) {
        Speak(code);
        // The number only counts the steps; the stage itself knows which state is next. A few
        // frames after each step let the new texts be laid out before they are measured.
        for (int state = 0; state < 3; ++state) {
            stage->ShowNextState();
            Play(3 * k_frame);
            EXPECT_EQ(FindTextsThatDoNotFit(), "") << "in " << code;
        }
    }
}

}  // namespace
}  // namespace Velmora
