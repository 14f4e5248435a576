/*
 * Visits the match levels one after another, goes home and parses the hidden object levels, then
 * expects that no word in their data went unread. PassedOver gathers the places of such words
 * along the way, and the test looks at them once at the end.
 */
#include "core/scenes/scene_settings.h"
#include "core/scenes/transition_service.h"
#include "engine/base/passed_over.h"
#include "hidden_object/levels/hidden_object_gameplay_data.h"
#include "match3/levels/level_menu.h"
#include "played_game.h"

namespace Velmora {
namespace {

// A word in a file that no class knows is accepted and does nothing.
struct Listening {
    engine::PassedOver passedOver;
};
// Base classes are built in this order, so the listening starts before PlayedGame is constructed
// and reads its first file.
struct WordsInData : Listening, PlayedGame {};

TEST_F(WordsInData, AreKnownToWhoeverReadsThem) {
    StartWithLevel(1);
    auto& levels = project.Get<ILevelMenu>();
    auto& transitions = project.Get<TransitionService>();
    const auto isReady = [&] { return IsIn("MatchGameScene") && transitions.IsAvailableToStartTransition(); };
    ASSERT_TRUE(PlayUntil(isReady));
    for (int level = 2; level <= levels.LevelCount(); ++level) {
        ASSERT_TRUE(levels.Play({.level = level}));
        // The level before is still ready at first, so the test waits for it to go before it waits
        // for the next.
        ASSERT_TRUE(PlayUntil([&] { return !isReady(); }) && PlayUntil(isReady)) << level;
    }
    transitions.StartTransition({.targetScene = project.Get<SceneSettings>().worldBuilderScene});
    ASSERT_TRUE(PlayUntil([] { return IsIn("WorldBuilderScene"); }));
    Wait(3);

    for (const auto& file : engine::Files::ListBelow("assets/content/HiddenObject/LevelData")) {
        if (file.stem() == "HOGLevelLibrary" || file.stem() == "LevelContentPacks") continue;
        const auto text = engine::Files::Read(file);
        const auto level = LevelDataDefs::ParseLevelData(text.value(), file.string());
        // These levels aren't played. The gameplay data is text inside the level file and needs a
        // parse of its own, and the item groups are read from it in a third step.
        for (const auto& [id, task] :
             engine::FromJson<HiddenObject::RawHiddenObjectGameplayData>(level.gameplay.data, file.string()).taskLevels)
            HiddenObject::HiddenObjectGameplayDataLoader::CreateItemGroups(task.findItems);
    }
    auto places = passedOver.Places();
    // The tool that makes the picture sheets notes something for itself.
    std::erase_if(places, [](const std::string& place) { return place.find("/pictures/") != place.npos; });
    EXPECT_THAT(places, testing::IsEmpty()) << testing::PrintToString(places);
}

}  // namespace
}  // namespace Velmora
