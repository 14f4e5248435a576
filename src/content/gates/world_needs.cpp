/*
 * Translates a visit to the world into requests for packs. AddWorld parses the place, then adds
 * the art, the tasks and cases, and at last what every visit takes. Art means the plots of the map
 * or of the home, the common plots, and the looks that the player owns. A place that can't be
 * parsed widens the requests to everything instead of failing. The needs bound at the end share
 * these steps and differ in whether they ask for the best pictures, LOD0.
 */
#include "content/gates/world_needs.h"

#include <regex>

#include "content/content_needs.h"
#include "content/content_record.h"
#include "content/gates/story_needs.h"
#include "content/kzr_world_builder_lod_resolver.h"
#include "content/packs/content_utils.h"
#include "economy/unlockables/unlockable_service.h"
#include "economy/unlockables/world_builder_unlockable_utils.h"
#include "world/scene/world_builder_launch_parameters.h"

namespace Velmora::Content {

namespace {

using Needs = VirtualContentDependency;

constexpr const char* k_plot = "WORLD_ASSETS_PLOTS_";

// Which parts of the map there are. Each has two packs, and one for each version of their pictures: MIN with what is
// seen of it from the first day on, and FULL with what the player makes of it.
struct PlotPackData {
    static constexpr const char* k_path = "WORLD/PlotPacks.json";
    struct HomeData {
        std::vector<std::string> MinPlots, FullPlots;
        DESCRIBE(HomeData, (), MinPlots, FullPlots)
    };
    std::vector<std::vector<std::string>> EpisodePlots;  // by the episode in which the player comes there
    std::vector<std::string> CommonPlots;
    std::optional<HomeData> Home;  // what a visit without the rest of the map needs
    DESCRIBE(PlotPackData, (), EpisodePlots, CommonPlots, Home)
};

// A visit to the world as its content is asked for: "E1C2", "E1C2_Home", or "E1C2_Full_NIGHT" under another light.
struct Visit {
    int episode = 0, chapter = 0;
    WorldBuilderContentMode mode = WorldBuilderContentMode::Full;
    std::string matte;

    static std::optional<Visit> Parse(const std::string& text) {
        // Static, so that the pattern is compiled only once. The mode and the matte are both
        // optional.
        static const std::regex k_form(R"(E(\d+)C(\d+)(?:_([A-Za-z]+))?(?:_(\w+))?)");
        std::smatch parts;
        // The whole text has to fit; a place with anything before or after the form is no visit.
        if (!std::regex_match(text, parts, k_form)) return std::nullopt;
        const auto mode = engine::EnumFromName<WorldBuilderContentMode>(parts.str(3));
        // "E1C2_Full_NIGHT" gives episode 1, chapter 2, Full and NIGHT. A mode that is missing or
        // unknown counts as Full, and a missing matte is an empty string.
        return Visit{ContentUtils::ParseInt(parts.str(1)).value_or(0), ContentUtils::ParseInt(parts.str(2)).value_or(0),
                     mode.value_or(WorldBuilderContentMode::Full), parts.str(4)};
    }
};

using Details = std::vector<std::string>;

Details GetDetails(engine::Container& container, bool withBest) {
    Details names;
    for (const int detail : container.Get<KZRWorldBuilderLODResolver>().GetActiveContentLODsAndLOD0()) {
        // The resolver's list includes 0, which is dropped here unless the best is wanted: 0 and 2
        // give only "_LOD2", or "_LOD0" as well with withBest.
        if (detail > 0 || withBest) names.push_back(fmt::format("_LOD{}", detail));
    }
    return names;
}

void AddWithDetails(const std::string& pack, const Details& details, Needs& needs) {
    // The pack without a suffix is needed along with its pictures: X with "_LOD1" and "_LOD2" asks
    // for X, X_LOD1 and X_LOD2.
    needs.AddRequest(pack);
    for (const std::string& detail : details) needs.AddRequest(pack + detail);
}

// --- looks that aren't the story's: "WorldBuilder.Collections.Shells.HAMMOCK.HAMMOCK"

void AddLook(const std::string& unlockable, const Details& details, Needs& needs) {
    const auto look = WorldBuilderUnlockableUtils::TryParseWBCollectionFromID(unlockable);
    // An unlockable that isn't a look of the world adds nothing.
    if (!look) return;
    const std::string collection = InPackName(look->collection);
    needs.AddRequest("WORLD_ASSETS_COLLECTIONS_" + collection);
    // A plot "Old_Pier" and a collection "Shells" give WORLD_ASSETS_PLOTS_OLDPIERPLOT_COLL_SHELLS.
    // Only this pack comes in versions of detail; the collection, its thumbnails and its images
    // are asked for once.
    AddWithDetails(fmt::format("{}{}PLOT_COLL_{}", k_plot, InPackName(look->plot), collection), details, needs);
    needs.AddRequest("WORLD_ASSETS_THUMBNAILS_COLLECTIONS_" + collection);
    needs.AddRequest("WORLD_ASSETS_IMAGES_COLLECTIONS_" + collection);
}

// --- the map

// What the player has reached comes whole, and of the rest only what is seen from afar.
void AddMap(const PlotPackData& plots, int episode, const Details& details, Needs& needs) {
    for (std::size_t i = 0; i < plots.EpisodePlots.size(); ++i) {
        // The list starts at 0 and episodes at 1. In episode 2 the entries 0 and 1 are reached,
        // and from entry 2 on only MIN is asked for.
        const bool isReached = static_cast<int>(i) < episode;
        for (const std::string& plot : plots.EpisodePlots[i]) {
            const std::string name = ContentUtils::ToUpper(plot);
            AddWithDetails(fmt::format("{}{}_{}", k_plot, name, isReached ? "*" : "MIN"), details, needs);
            if (isReached) needs.AddRequest("WORLD_ASSETS_THUMBNAILS_COLLECTIONS_" + name);
        }
    }
}

void AddHome(const PlotPackData::HomeData& home, const Details& details, Needs& needs) {
    // Takes no heed of the episode: the record alone says which plots a home shows, and how much
    // of them.
    for (const std::string& plot : home.MinPlots)
        AddWithDetails(k_plot + ContentUtils::ToUpper(plot) + "_MIN", details, needs);
    for (const std::string& plot : home.FullPlots)
        AddWithDetails(k_plot + ContentUtils::ToUpper(plot) + "_FULL", details, needs);
}

void AddArt(engine::Container& container, const std::optional<Visit>& visit, const Details& details, Needs& needs) {
    // The record is of use only for a known visit, so it isn't loaded without one.
    const auto plots = visit ? LoadRecord<PlotPackData>(container.Get<ContentAbstractionSystem>(), PlotPackData::k_path)
                             : std::nullopt;
    // Without a visit or the record nobody can name the plots, so one pattern stands for them, and
    // the steps below are skipped.
    if (!plots) return AddWithDetails(std::string(k_plot) + "*", details, needs);
    // A visit to the home falls back to the map if the record has no list for it.
    if (visit->mode == WorldBuilderContentMode::Home && plots->Home) AddHome(*plots->Home, details, needs);
    else AddMap(*plots, visit->episode, details, needs);
    for (const std::string& plot : plots->CommonPlots)
        AddWithDetails(k_plot + ContentUtils::ToUpper(plot), details, needs);
    const std::string all = WorldBuilderUnlockableUtils::UnlockableQueryForAllChoicesInAllCollections();
    // Only what is owned at the time of asking is included. A look that comes later can be asked
    // for by itself as "WorldLook".
    for (const auto& owned : container.Get<UnlockableService>().GetMatchingOwnedUnlockables(all))
        AddLook(owned->ID, details, needs);
}

// --- what happens there

void AddTasksAndCases(const Visit& visit, Needs& needs) {
    const int episode = visit.episode, chapter = visit.chapter;
    // For E3C2 these ask for ONLY_E3, ONLY_E3_C2, FROM_E#1TO3, FROM_E#1TO2_** and FROM_E3_C#1TO2:
    // what belongs to this episode or chapter alone, and what began earlier or in it.
    needs.AddRequest(fmt::format("TASK_IMAGES_*_ONLY_E{}", episode));
    needs.AddRequest(fmt::format("TASK_IMAGES_*_ONLY_E{}_C{}", episode, chapter));
    needs.AddRequest(fmt::format("TASK_IMAGES_*_FROM_E#1TO{}", episode));
    // In the first episode there is no earlier one, and the range would run from 1 to 0.
    if (episode > 1) needs.AddRequest(fmt::format("TASK_IMAGES_*_FROM_E#1TO{}_**", episode - 1));
    needs.AddRequest(fmt::format("TASK_IMAGES_*_FROM_E{}_C#1TO{}", episode, chapter));
    // Cases are asked for in Full only, while the task images above and the matte below go with
    // any mode.
    if (visit.mode == WorldBuilderContentMode::Full) {
        needs.AddRequest(fmt::format("CASE_CLUES_#1TO{}", episode));
        needs.AddRequest(fmt::format("CASE_HOG_#1TO{}", episode));
        needs.AddRequest("CASE_HOG_COMMON");
        needs.AddRequest("CASE_IMAGES_*");
    }
    if (!visit.matte.empty()) needs.AddRequest("WORLD_ASSETS_MATTES_" + ContentUtils::ToUpper(visit.matte));
}

void AddWorld(engine::Container& container, const std::string& place, bool withBest, Needs& needs) {
    const auto visit = Visit::Parse(place);
    // Headless leaves out the art but still gets the tasks and the list at the end. A place that
    // isn't a visit goes to AddArt too, which then asks for all plots.
    if (!visit || visit->mode != WorldBuilderContentMode::Headless)
        AddArt(container, visit, GetDetails(container, withBest), needs);
    // Without an episode and a chapter there is nothing to narrow the tasks and cases by, so whole
    // groups are asked for, every matte included.
    if (visit) AddTasksAndCases(*visit, needs);
    else
        for (const char* request :
             {"TASK_**", "CASE_**", "WORLD_ASSETS_THUMBNAILS_**", "WORLD_ASSETS_IMAGES_**", "WORLD_ASSETS_MATTES_**"})
            needs.AddRequest(request);
    // Goes with each visit, whatever its mode and whether or not it could be parsed.
    for (const char* request :
         {"WORLD_ASSETS_PLOTS_CORE", "WORLD_ASSETS_COMMON", "WORLD_DATA", "WORLD_ASSETS_COLLECTIONS_**"})
        needs.AddRequest(request);
}

}  // namespace

void BindWorldNeeds(engine::Container& container) {
    // The functions registered below keep a reference to the container, which has to outlive them.
    auto& needs = container.Get<ContentNeeds>();
    // Everybody may come home, also without a net: the cheaper versions are in the package.
    needs.Add("WorldBuilder",
              [&container](const std::string& place, Needs& asked) { AddWorld(container, place, false, asked); });
    // The same as above but with LOD0, so a new chapter asks for the best pictures too.
    needs.Add("WorldBuilderNewChapter",
              [&container](const std::string& place, Needs& asked) { AddWorld(container, place, true, asked); });
    // A single look, with its best pictures and nothing of the map around it.
    needs.Add("WorldLook", [&container](const std::string& unlockable, Needs& asked) {
        AddLook(unlockable, GetDetails(container, true), asked);
    });
}

}  // namespace Velmora::Content
