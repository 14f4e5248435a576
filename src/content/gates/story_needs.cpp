/*
 * Translates what a feature asks for into requests for packs. Each generator gets one string and
 * only adds to the needs it is handed; BindStoryNeeds registers them by kind, and those that read
 * records or scripts also get the container. Dialogues and films are put together from the smaller
 * generators for characters, props and backgrounds. When something can't be told exactly, levels
 * and hidden-object pictures ask for their whole group rather than for nothing.
 */
#include "content/gates/story_needs.h"

#include <algorithm>
#include <set>

#include "content/content_needs.h"
#include "content/content_record.h"
#include "content/packs/content_utils.h"
#include "core/utils/log_utils.h"
#include "story/dialogue/script/cut_scene_parser.h"

namespace Velmora::Content {

namespace {

using Needs = VirtualContentDependency;

// --- the whole game

void NeedRoot(const std::string&, Needs& needs) {
    // The same list whatever is asked for, which is why the string has no name here.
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

void NeedCharacter(const std::string& id, Needs& needs) { needs.AddRequest("DIALOGUES_CHARACTERS_" + InPackName(id)); }

// Those without a folder of their own lie in the pack that all dialogues ask for.
void NeedProp(const std::string& id, Needs& needs) {
    // Only the part before the first slash counts: "Garden/Old_Rake" asks for
    // DIALOGUES_PROPS_*_*_GARDEN.
    const std::size_t folder = id.find('/');
    if (folder != std::string::npos) needs.AddRequest("DIALOGUES_PROPS_*_*_" + InPackName(id.substr(0, folder)));
}

// "Episode2_Jetty" has the pack E2_JETTY, and other places are called after their occasion.
void NeedBackground(const std::string& background, Needs& needs) {
    constexpr std::string_view k_episode = "Episode";
    // Without an underscore this is npos and the occasion becomes the whole text; the check below
    // turns that away.
    const std::size_t end = background.find('_');
    std::string occasion = background.substr(0, end);
    const bool isOfEpisode = occasion.starts_with(k_episode);
    // "Episode2" leaves "2" to parse. "EpisodeX" leaves no number and is refused below, rather
    // than taken for a special occasion.
    const auto episode = isOfEpisode ? ContentUtils::ParseInt(occasion.substr(k_episode.size())) : std::nullopt;
    // Refuses a missing underscore, an empty part on either side of it, and an episode without a
    // number. Only this one request is dropped then; whatever else the dialogue needs is still
    // asked for.
    if (occasion.empty() || end == std::string::npos || end + 1 == background.size() || (isOfEpisode && !episode))
        return LogUtils::ErrorLog(fmt::format(
            "Can't parse dialogue background path {} into pack - expecting format EpisodeN_BackgroundName (where N is "
            "episode number) or Special_BackgroundName (where Special is the name of special content)",
            background));
    // Built from the parsed number, so "Episode2_Old_Pier" ends as
    // DIALOGUES_BACKGROUNDS_LOD0_*_E2_OLDPIER: only the first underscore divides, and later ones
    // vanish in InPackName.
    if (episode) occasion = fmt::format("E{}", *episode);
    needs.AddRequest(
        fmt::format("DIALOGUES_BACKGROUNDS_LOD0_*_{}_{}", occasion, InPackName(background.substr(end + 1))));
}

void NeedDialogue(engine::Container& container, const std::string& script, Needs& needs) {
    // No script means any dialogue, so all their packs are asked for instead of those of one
    // scene.
    if (script.empty()) {
        needs.AddRequest("DIALOGUES_**");
    } else {
        const auto scene = container.Get<DialogueSystem::CutSceneParser>().FetchSceneData(script);
        for (const auto& character : scene.PresentCharacters) NeedCharacter(character.Info.CharacterId, needs);
        for (const auto& prop : scene.PropsUsed) NeedProp(prop.PropId, needs);
        // A scene may do without a background. NeedBackground would log an empty path as an error.
        if (!scene.BackgroundPath.empty()) NeedBackground(scene.BackgroundPath, needs);
    }
    // Needed in both cases; props without a folder of their own count on these.
    needs.AddRequest("DIALOGUES_PROPS_FRAMES");
    needs.AddRequest("DIALOGUES_PROPS_LOD0");
}

// Who plays in which film: nobody else can tell from outside.
struct CinematicsDependencyInfo {
    struct CinematicDependencyInfo {
        std::vector<std::string> CharacterIDs;
        DESCRIBE(CinematicDependencyInfo, (), CharacterIDs)
    };
    engine::OrderedMap<std::string, CinematicDependencyInfo> Cinematics;
    DESCRIBE(CinematicsDependencyInfo, (), Cinematics)
};

void NeedCinematic(engine::Container& container, const std::string& film, Needs& needs) {
    // Unlike a dialogue or a level, a film without a name asks for nothing.
    if (film.empty()) return;
    const auto info = LoadRecord<CinematicsDependencyInfo>(container.Get<ContentAbstractionSystem>(),
                                                           "DATA/CinematicDependencyInfo.json");
    // The film is looked up exactly as it was asked for; only the name of its pack is put in
    // capitals.
    const auto* cast = info ? info->Cinematics.Find(film) : nullptr;
    // If the record or the film's entry is missing, the cast is empty and the film's own pack is
    // still asked for below.
    for (const std::string& character : cast ? cast->CharacterIDs : std::vector<std::string>())
        NeedCharacter(character, needs);
    needs.AddRequest("CINEMATICS_LOD0_" + ContentUtils::ToUpper(film));
}

// --- levels

void NeedMatchGame(const std::string& level, Needs& needs) {
    constexpr std::string_view k_index = "LevelIndex";
    // "LevelIndex12" becomes MATCH_LEVELS_#12. Any other text, the empty one included, asks for
    // all levels.
    needs.AddRequest(level.starts_with(k_index) ? "MATCH_LEVELS_#" + level.substr(k_index.size()) : "MATCH_LEVELS_**");
    // No level waits for a picture behind it: there are others. They are fetched while the player is at home.
    if (level.empty()) needs.AddRequest("MATCH_BG_**");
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
        // Pictures may borrow from each other in a circle, and without this the recursion wouldn't
        // end. One that was met before counts as known, since its turn has already come.
        if (!visited.insert(picture).second) return true;
        const std::string* name = Names.Find(picture);
        // A name "attic" gives HOG_LEVELS_LOD0_ATTICSCENE, but an entry in Packs for the same
        // picture takes its place.
        std::string pack = name ? fmt::format("HOG_LEVELS_LOD0_{}SCENE", ContentUtils::ToUpper(*name)) : "";
        if (const std::string* listed = Packs.Find(picture)) pack = *listed;
        // Leaves before the dependencies, so a picture without a pack adds no requests at all.
        if (pack.empty()) return false;
        needs.AddRequest(pack);
        if (const auto* others = Dependencies.Find(picture)) {
            // The answer is passed over on purpose of the result: a borrowed picture without a
            // pack doesn't make this one unknown.
            for (const std::string& other : *others) Collect(other, visited, needs);
        }
        return true;
    }
};

void NeedHiddenObject(engine::Container& container, const std::string& picture, Needs& needs) {
    std::set<std::string> visited;
    // The record isn't loaded for an empty picture, which ends in the request for all levels just
    // like an unknown one.
    const auto packs = picture.empty() ? std::nullopt
                                       : LoadRecord<HiddenObjectPacks>(container.Get<ContentAbstractionSystem>(),
                                                                       HiddenObjectPacks::k_path);
    const bool isKnown = packs && packs->Collect(picture, visited, needs);
    if (!isKnown) needs.AddRequest("HOG_LEVELS_**");
    // An empty picture is a plain wish for all of them, so only a named one is worth a warning.
    if (!isKnown && !picture.empty())
        LogUtils::WarningLog(fmt::format("{} doesn't tell the pack of {}", HiddenObjectPacks::k_path, picture));
    needs.AddRequest("HOG_COMMON");
    needs.AddRequest("HOG_LEVELDATA");
}

}  // namespace

std::string InPackName(std::string id) {
    // Underscores divide the parts of a pack's name, so one left inside an id would read as
    // another part.
    std::erase(id, '_');
    return ContentUtils::ToUpper(id);
}

void BindStoryNeeds(engine::Container& container) {
    auto& needs = container.Get<ContentNeeds>();
    // Gives a generator that needs the container the same shape as the others. The container is
    // held by reference and has to outlive the registered needs.
    const auto with = [&container](auto generator) {
        return [&container, generator](const std::string& what, Needs& asked) { generator(container, what, asked); };
    };
    needs.Add("Root", &NeedRoot);
    needs.Add("MatchGame", &NeedMatchGame);
    needs.Add("HiddenObject", with(&NeedHiddenObject));
    needs.Add("Dialogue", with(&NeedDialogue));
    needs.Add("DialogueCharacter", &NeedCharacter);
    needs.Add("DialogueProp", &NeedProp);
    needs.Add("DialogueBackground", &NeedBackground);
    needs.Add("Cinematic", with(&NeedCinematic));
}

}  // namespace Velmora::Content
