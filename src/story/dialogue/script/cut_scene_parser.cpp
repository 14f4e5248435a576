/*
 * Turns the JSON text of a script into a SceneData ready to play. FetchSceneData finds the path,
 * reads the text into raw structures, then has the characters looked up in the library and the
 * commands built by the factory. Two readers go over the same JSON: problems in the first stop the
 * load, while those in the strict one are only logged. Problems are gathered and thrown at two
 * points, so a single load can report several of them.
 */
#include "story/dialogue/script/cut_scene_parser.h"

#include <algorithm>

#include "engine/base/resources.h"
#include "story/dialogue/dialogue_scene_info.h"

namespace Velmora::DialogueSystem {

// Holds only the id of a character; ParseRawCharacterData swaps it for the library's full entry.
// The orientation stays Left unless the script gives one.
struct RawCharacterSceneInfo {
    std::string CharacterId;
    std::string StartingPosition;
    Orientation StartingOrientation = Orientation::Left;
    DESCRIBE(RawCharacterSceneInfo, (), CharacterId, StartingPosition, StartingOrientation)
};

// A script as it stands in its file. The lists may be empty, but not missing.
struct RawSceneData {
    std::string SceneName;
    std::string BackgroundPath;
    std::string SceneSetting;
    std::string TintPreset;
    bool RemoveSkipButton = false;
    // The optional tells a missing list from an empty one: without the member it has no value,
    // while [] gives a vector of size 0.
    std::optional<std::vector<RawCharacterSceneInfo>> PresentCharacters;
    std::optional<std::vector<PropInfo>> PropsUsed;
    std::optional<std::vector<std::string>> StartingCharacters;
    std::optional<std::vector<RawDialogueCommand>> RawCommands;
    DESCRIBE(RawSceneData, (), SceneName, BackgroundPath, SceneSetting, TintPreset, RemoveSkipButton, PresentCharacters,
             PropsUsed, StartingCharacters, RawCommands)
};

// The path is normalised first, so the search for a slash sees the final form. A bare "intro" gets
// k_folder in front, while "a/intro" is kept as it is.
std::string CutSceneParser::SanitizePath(std::string path) {
    path = DialogueSceneInfo{std::move(path)}.NormalisedPath();
    // Tasks name their dialogue by their own id alone.
    return path.find('/') == std::string::npos ? k_folder + path : path;
}

SceneData CutSceneParser::FetchSceneData(const std::string& sceneID) {
    const std::string path = SanitizePath(sceneID);
    const auto text = engine::Resources::Text(path);
    if (!text) throw engine::DataError(fmt::format("{}: there is no such script", path));
    const engine::JsonValue json = engine::ParseJson(*text, path);

    engine::JsonReader reader(path);
    RawSceneData raw;
    reader.Read(raw, json);
    const auto require = [&](bool isThere, const char* list) {
        if (!isThere) reader.Problem(fmt::format("the list \"{}\" is missing", list));
    };
    // A missing list is noted rather than thrown at once, so a script lacking two lists has both
    // named in one go.
    require(raw.PresentCharacters.has_value(), "PresentCharacters");
    require(raw.PropsUsed.has_value(), "PropsUsed");
    require(raw.StartingCharacters.has_value(), "StartingCharacters");
    require(raw.RawCommands.has_value(), "RawCommands");
    // This has to come before the parse functions, which dereference the optional lists without
    // testing them.
    reader.ThrowProblems();

    // A misspelt word in a script should not go unnoticed, though it does no harm.
    engine::JsonReader strict(path);
    strict.RefuseUnknownMembers();
    // The values of this second read are thrown away; only the problems it turns up matter.
    RawSceneData unused;
    strict.Read(unused, json);

    SceneData scene;
    // Both parse functions report to the same reader before the next throw. They must also run
    // before the moves below, which take the lists out of raw.
    scene.PresentCharacters = ParseRawCharacterData(raw, reader);
    scene.DialogueCommands = ParseCommands(raw, reader, strict);
    reader.ThrowProblems();
    // Reached only when the script is usable, so a script that fails to load does not have its
    // strict problems logged.
    strict.LogProblems();

    scene.SceneName = std::move(raw.SceneName);
    scene.BackgroundPath = std::move(raw.BackgroundPath);
    scene.SceneSetting = std::move(raw.SceneSetting);
    scene.RemoveSkipButton = raw.RemoveSkipButton;
    scene.TintPreset = std::move(raw.TintPreset);
    scene.PropsUsed = std::move(*raw.PropsUsed);
    scene.StartingCharacters = std::move(*raw.StartingCharacters);
    scene.ScenePath = path;
    return scene;
}

// Keeps the order of PresentCharacters. An unknown id is left out of the result and reported, and
// the caller then throws, so a shortened list is not played.
std::vector<CharacterSceneInfo> CutSceneParser::ParseRawCharacterData(const RawSceneData& raw,
                                                                      engine::JsonReader& reader) {
    std::vector<CharacterSceneInfo> characters;
    for (const RawCharacterSceneInfo& present : *raw.PresentCharacters) {
        const CharacterInfo* info = m_dialogueCharacterLibrary.Find(present.CharacterId);
        if (info) characters.push_back({present.StartingPosition, present.StartingOrientation, *info});
        else
            reader.Problem(fmt::format("PresentCharacters: {} has no character \"{}\"",
                                       DialogueCharacterLibrary::k_path, present.CharacterId));
    }
    for (const std::string& id : *raw.StartingCharacters) {
        // Checked against the raw list, not the characters found. An id that stands in both lists
        // but not in the library is thus reported once, not twice.
        const bool isPresent = std::ranges::any_of(
            *raw.PresentCharacters, [&](const RawCharacterSceneInfo& present) { return present.CharacterId == id; });
        if (!isPresent) reader.Problem(fmt::format("StartingCharacters: \"{}\" is not among PresentCharacters", id));
    }
    return characters;
}

std::vector<std::unique_ptr<IDialogueCommand>> CutSceneParser::ParseCommands(const RawSceneData& raw,
                                                                             engine::JsonReader& reader,
                                                                             engine::JsonReader& strict) {
    std::vector<std::unique_ptr<IDialogueCommand>> commands;
    // Each Step marks where its reader stands for as long as it lives, so it needs a name; an
    // unnamed temporary would end on this line.
    const engine::JsonReader::Step list(reader, "RawCommands"), strictList(strict, "RawCommands");
    for (std::size_t i = 0; i < raw.RawCommands->size(); ++i) {
        const engine::JsonReader::Step entry(reader, i), strictEntry(strict, i);
        auto command = m_dialogueCommandFactory.BuildDialogueCommand((*raw.RawCommands)[i], reader);
        // A command that could not be built is skipped, but i still counts the script's entries,
        // so later problems keep their right index.
        if (!command) continue;
        // Only strict gets this step, as only strict is passed to ReadData. What it finds in the
        // data is therefore logged and does not stop the load.
        const engine::JsonReader::Step data(strict, "data");
        command->ReadData((*raw.RawCommands)[i].data, strict);
        commands.push_back(std::move(command));
    }
    return commands;
}

}  // namespace Velmora::DialogueSystem
