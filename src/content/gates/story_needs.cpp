#include "content/gates/story_needs.h"

#include <algorithm>
#include <set>

#include "content/content_abstraction_system.h"
#include "content/content_needs.h"
#include "content/packs/content_utils.h"
#include "core/utils/log_utils.h"
#include "story/dialogue/script/cut_scene_parser.h"
#include "world/ui/background_manager.h"

namespace Velmora::Content {

namespace {

using Needs = VirtualContentDependency;

// --- the whole game

void NeedRoot(const std::string&, Needs& needs) {
    for (const char* request : {"CONSOLIDATEDRESOURCES",
                                "DATA",
                                "TASK_DATA_*",
                                "CASE_DATA_*",
                                "CASE_REWARDS_*",
                                "WORLD_DATA",
                                "WORLD_ASSETS_COMMON",
                                "MATCH_LEVELS_LEVELLIST",
                                "MATCH_LEVELS_**",
                                "MATCH_BG",
                                "HOG_LEVELDATA",
                                "HOG_COMMON",
                                "UI_COMMON",
                                "UI_REWARDS",
                                "UI_STORE",
                                "UI_LOADING_*",
                                "STORE",
                                "DIALOGUES_BACKGROUNDS",
                                "DIALOGUES_CHARACTERS",
                                "EVENTS",
                                "TUTORIALS"})
        needs.AddRequest(request);
}

// --- stories

// "Old_Tom" has the pack OLDTOM.
std::string InPackName(std::string id) {
    std::erase(id, '_');
    return ContentUtils::ToUpper(id);
}

// "Episode2_Jetty" has the pack E2_JETTY, and other places are called after their occasion.
std::string PackOfBackground(const std::string& background) {
    constexpr std::string_view k_episode = "Episode";
    const std::size_t end = std::min(background.find('_'), background.size());
    const std::string occasion = background.substr(0, end);
    const auto episode =
        occasion.starts_with(k_episode) ? ContentUtils::ParseInt(occasion.substr(k_episode.size())) : std::nullopt;
    return fmt::format("DIALOGUES_BACKGROUNDS_LOD0_*_{}_{}", episode ? fmt::format("E{}", *episode) : occasion,
                       InPackName(background.substr(std::min(end + 1, background.size()))));
}

void NeedDialogue(engine::Container& container, const std::string& script, Needs& needs) {
    if (script.empty()) {
        needs.AddRequest("DIALOGUES_**");
    } else {
        const auto scene = container.Get<DialogueSystem::CutSceneParser>().FetchSceneData(script);
        for (const auto& character : scene.PresentCharacters)
            needs.AddRequest("DIALOGUES_CHARACTERS_" + InPackName(character.Info.CharacterId));
        if (!scene.BackgroundPath.empty()) needs.AddRequest(PackOfBackground(scene.BackgroundPath));
    }
    needs.AddRequest("DIALOGUES_PROPS_FRAMES");
    needs.AddRequest("DIALOGUES_PROPS_LOD0");
}

void NeedCinematic(const std::string& film, Needs& needs) {
    if (!film.empty()) needs.AddRequest("CINEMATICS_LOD0_" + ContentUtils::ToUpper(film));
}

// --- levels

void NeedMatchGame(engine::Container& container, const std::string& level, Needs& needs) {
    constexpr std::string_view k_index = "LevelIndex";
    needs.AddRequest(level.starts_with(k_index) ? "MATCH_LEVELS_#" + level.substr(k_index.size()) : "MATCH_LEVELS_**");
    // "E02"; the story brings a picture for the boards with its first task.
    const std::string& episode = container.Get<BackgroundManager>().GetEpisodePrefix();
    const auto number = episode.empty() ? std::nullopt : ContentUtils::ParseInt(episode.substr(1));
    needs.AddRequest(number && !level.empty() ? fmt::format("MATCH_BG_EP#{}", *number) : "MATCH_BG_**");
    needs.AddRequest("MATCH_LEVELS_LEVELLIST");
    needs.AddRequest("MATCH_BG");
}

// Which pack holds a hidden-object picture: the one of its name, or another one that is listed.
struct HiddenObjectPacks {
    static constexpr const char* k_path = "HiddenObject/LevelData/LevelContentPacks.json";
    engine::OrderedMap<std::string, std::string> Names, Packs;
    engine::OrderedMap<std::string, std::vector<std::string>> Dependencies;  // pictures that it borrows from
    DESCRIBE(HiddenObjectPacks, (), Names, Packs, Dependencies)

    // False when nobody knows its pack.
    bool Collect(const std::string& picture, std::set<std::string>& visited, Needs& needs) const {
        if (!visited.insert(picture).second) return true;
        const std::string* pack = Packs.Find(picture);
        const std::string* name = Names.Find(picture);
        if (!pack && !name) return false;
        needs.AddRequest(pack ? *pack : fmt::format("HOG_LEVELS_LOD0_{}SCENE", ContentUtils::ToUpper(*name)));
        if (const auto* others = Dependencies.Find(picture)) {
            for (const std::string& other : *others) Collect(other, visited, needs);
        }
        return true;
    }
};

void NeedHiddenObject(engine::Container& container, const std::string& picture, Needs& needs) {
    std::set<std::string> visited;
    const auto text = picture.empty()
                          ? std::nullopt
                          : container.Get<ContentAbstractionSystem>().LoadAllText(HiddenObjectPacks::k_path);
    const bool isKnown = text && engine::FromJson<HiddenObjectPacks>(
                                     engine::ParseJson(*text, HiddenObjectPacks::k_path), HiddenObjectPacks::k_path)
                                     .Collect(picture, visited, needs);
    if (!isKnown) needs.AddRequest("HOG_LEVELS_**");
    if (!isKnown && !picture.empty())
        LogUtils::WarningLog(fmt::format("{} doesn't tell the pack of {}", HiddenObjectPacks::k_path, picture));
    needs.AddRequest("HOG_COMMON");
    needs.AddRequest("HOG_LEVELDATA");
}

// --- home

void NeedWorld(const std::string&, Needs& needs) {
    for (const char* request : {"TASK_**", "CASE_**", "WORLD_ASSETS_PLOTS_CORE", "WORLD_ASSETS_COMMON", "WORLD_DATA"})
        needs.AddRequest(request);
}

}  // namespace

void BindStoryNeeds(engine::Container& container) {
    auto& needs = container.Get<ContentNeeds>();
    const auto with = [&container](auto generator) {
        return [&container, generator](const std::string& what, Needs& asked) { generator(container, what, asked); };
    };
    needs.Add("Root", &NeedRoot);
    needs.Add("WorldBuilder", &NeedWorld);
    needs.Add("WorldBuilderNewChapter", &NeedWorld);
    needs.Add("MatchGame", with(&NeedMatchGame));
    needs.Add("HiddenObject", with(&NeedHiddenObject));
    needs.Add("Dialogue", with(&NeedDialogue));
    needs.Add("Cinematic", &NeedCinematic);
}

}  // namespace Velmora::Content
