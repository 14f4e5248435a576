/*
 * Sweeps over the game's real interface templates and its test scene to find broken ones. The
 * first test instantiates each control for a few frames and expects an empty log. The second loads
 * the scene, goes through its pages in five languages and looks for texts that overflow.
 */
#include "core/input/input_service.h"
#include "ui/game_with_player.h"

namespace Velmora::UI {
namespace {

struct WholeInterface : GameWithPlayer {};

TEST_F(WholeInterface, StandsWithoutAComplaint) {
    const std::vector<std::string> templates = engine::Resources::List("Controls");
    // Without this, an empty listing would let the loop below pass without having checked
    // anything.
    EXPECT_GT(templates.size(), 20u);
    const engine::LogCapture log;
    for (const std::string& path : templates) {
        const engine::Template* block = engine::Template::Load(path);
        ASSERT_TRUE(block) << path;
        engine::Object& made = block->Instantiate(canvas);
        Play(3 * k_frame);
        made.Destroy();
        // Looking after Destroy also catches complaints made while the object is taken down, and
        // the path tells which template caused them.
        ASSERT_TRUE(log.Entries().empty()) << path << ": " << log.Entries().front();
    }
}

TEST_F(WholeInterface, HasRoomForEveryLanguage) {
    project.Instance(UpdateController::Create());
    project.Single<InputService>();
    const engine::LogCapture log;
    const auto load = engine::Scenes::Load("Scenes/UITestScene");
    while (!load->IsDone()) Play(k_frame);
    engine::Object* pages = engine::Scenes::Active().FindRoot("Canvas")->FindChild("Pages");
    ASSERT_FALSE(pages->Children().empty());
    for (const char* code : {"en", "de", "fr", "it", "es"}) {
        Speak(code);
        for (engine::Object* page : pages->Children()) {
            // One page at a time is active, so a text that does not fit belongs to the page named
            // in the message.
            for (engine::Object* other : pages->Children()) other->SetActive(other == page);
            Play(1);
            EXPECT_EQ(FindTextsThatDoNotFit(), "") << page->Name() << " in " << code;
        }
    }
    EXPECT_FALSE(log.Has("expected")) << "a template is broken";
}

}  // namespace
}  // namespace Velmora::UI
