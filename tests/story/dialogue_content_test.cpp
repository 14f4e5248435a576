/*
 * Goes through the dialogue scripts in the game's folder and checks that each can be played to its
 * end without unexpected complaints, and that the spoken texts stay short enough in five
 * languages. The first test lets the director play every script with a player who taps all the
 * time. The second one only parses the scripts and looks up their texts, so nothing appears on the
 * stage.
 */
#include "engine/base/utf8.h"
#include "services/localisation/languages.h"
#include "story/dialogue/commands/speech_commands.h"
#include "story/story_game.h"

namespace Velmora {

using DialogueSystem::CutSceneParser;

// Every dialogue of the game, played from the first line to the last.
struct DialogueContent : StoryGame {
    static std::vector<std::string> Scripts() {
        std::vector<std::string> paths = engine::Resources::List(CutSceneParser::k_folder);
        // The character library lies in the same folder but is no scene that could be played.
        std::erase(paths, DialogueSystem::DialogueCharacterLibrary::k_path);
        return paths;
    }
};

TEST_F(DialogueContent, EveryDialoguePlaysToItsEndWithoutAComplaint) {
    const std::vector<std::string> scripts = Scripts();
    ASSERT_GE(scripts.size(), 16u);
    for (const std::string& path : scripts) {
        SCOPED_TRACE(path);
        const engine::LogCapture log;
        // The fixture counts on from script to script, so each one starts from zero.
        ends = linesRead = 0;
        Start(path);
        TapThrough(120);
        EXPECT_EQ(ends, 1);
        EXPECT_FALSE(wasSkipped);
        EXPECT_GT(linesRead, 0);
        EXPECT_TRUE(IsStageEmpty());
        EXPECT_TRUE(Audio().muted.empty());
        // This player has no save that could keep a name, and a season brings its own music.
        EXPECT_THAT(log.Entries(),
                    testing::Each(testing::AnyOf(testing::HasSubstr("no save was loaded"),
                                                 testing::HasSubstr("BackgroundMusicSet for key Vash"))));
    }
}

TEST_F(DialogueContent, EveryLineFitsItsBubbleInEveryLanguage) {
    constexpr std::size_t longest = 90;
    for (const std::string code : {"en", "de", "fr", "es", "it"}) {
        const auto texts = Core::Localisation::LanguageDefinition("", code, {}).GetLocalisationStrings();
        for (const std::string& path : Scripts()) {
            const DialogueSystem::SceneData scene = project.Get<CutSceneParser>().FetchSceneData(path);
            for (const auto& command : scene.DialogueCommands) {
                const auto* speech = dynamic_cast<const DialogueSystem::ShowSpeechCommand*>(command.get());
                if (!speech) continue;
                // Ends the test at a missing key, because at() would throw on the next line.
                ASSERT_TRUE(texts.contains(speech->BodyTextKey)) << code << " " << speech->BodyTextKey;
                std::string text = texts.at(speech->BodyTextKey);
                for (const std::string name : {"{{PlayerName}}", "{{CatName}}", "{{DogName}}"}) {
                    if (const auto at = text.find(name); at != std::string::npos)
                        text.replace(at, name.size(), "Biscuit");
                }
                // Counted after decoding, so that a letter of several bytes, such as an umlaut, is
                // one and not two. The placeholders have been replaced by a name of seven letters.
                EXPECT_LE(engine::FromUtf8(text).size(), longest) << code << " " << speech->BodyTextKey << ": " << text;
            }
        }
    }
}

}  // namespace Velmora
