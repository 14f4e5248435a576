/*
 * Turns a change of scene into a wait for content. The scene's name becomes a node, the node and
 * the player's present position become an entry name, and that name looks up what has to be there,
 * joined with what the root needs. Pass opens a gate for it and waits. Once the player is through,
 * the former entry is let go and the neighbouring scenes are asked for. The node and the entry
 * name change only after a passed gate, so giving up leaves both as they were.
 */
#include "content/gates/content_navigation_service.h"

#include "hidden_object/levels/hidden_object_gameplay_data.h"

namespace Velmora::Content {

using Outcome = ContentGatingSystem::Outcome;

namespace {

// Ends with the game, whatever scenes come and go.
engine::Task<> Finish(engine::Routine routine) {
    const engine::RoutineHandle running = engine::RoutineRunner::Start(std::move(routine));
    co_await running.Ended();
}

}  // namespace

engine::Task<> ContentNavigationService::EnterRoot() {
    return Finish(m_gates.Open(m_needs.Find(k_root), ContentGatingSystem::Presentation::Background));
}

std::string ContentNavigationService::GetNodeForScene(const std::string& scene) const {
    if (scene == m_scenes.worldBuilderScene) return k_worldBuilder;
    if (scene == m_scenes.matchGameScene) return k_matchGame;
    if (scene == m_scenes.hiddenObjectScene) return k_hiddenObject;
    return {};
}

std::string ContentNavigationService::GetEntryName(const std::string& node,
                                                   const GenericSceneParameters* parameters) const {
    if (node == k_matchGame) return fmt::format("{}_LevelIndex{}", node, m_levels.LevelIndex());
    if (node == k_worldBuilder) {
        // Episode 1, chapter 2, a mode named Full and an empty matte give
        // "WorldBuilder_E1C2_Full"; a matte would follow after one more underscore.
        const StoryProgress& progress = m_story.GetProgress();
        const WorldBuilderLaunchParameters launch = m_launch.GetActiveParameters();
        return fmt::format("{}_E{}C{}_{}{}{}", node, progress.EpisodeIndex, progress.ChapterIndex,
                           engine::EnumName(launch.ContentMode), launch.Theme.Matte.empty() ? "" : "_",
                           launch.Theme.Matte);
    }
    using Loader = HiddenObject::HiddenObjectGameplayDataLoader;
    const auto picture = parameters ? parameters->TryGetParameterOfType<std::string>(Loader::k_sceneID) : std::nullopt;
    return picture ? fmt::format("{}_{}", node, *picture) : node;
}

VirtualContentDependency ContentNavigationService::GetEntryDependencies(const std::string& name) const {
    VirtualContentDependency needs = m_needs.Find(name);
    m_needs.AddRequests(k_root, needs);
    return needs;
}

engine::Task<bool> ContentNavigationService::Pass(std::string targetScene,
                                                  std::shared_ptr<GenericSceneParameters> parameters, bool canStay) {
    const std::string node = GetNodeForScene(targetScene);
    if (node.empty()) co_return true;
    const std::string entry = GetEntryName(node, parameters.get());
    // Without an outcome the check below can't refuse, and Pass can then only end in true.
    const auto outcome = canStay ? std::make_shared<Outcome>(Outcome::Passed) : nullptr;
    const engine::Task<> passing =
        Finish(m_gates.Open(GetEntryDependencies(entry), ContentGatingSystem::Presentation::Information, outcome));
    co_await passing;
    if (outcome && *outcome == Outcome::Cancelled) {
        m_gates.Leave(entry);
        co_return false;
    }
    // Entering under the same name again must not leave it, or the dependency that still counts
    // would be dropped.
    if (entry != m_entryName) m_gates.Leave(std::exchange(m_entryName, entry));
    // Has to be set before the neighbours are picked, which go by it.
    m_currentNode = node;
    PrioritizeNeighbours();
    co_return true;
}

void ContentNavigationService::PrioritizeNeighbours() {
    const bool isAtHome = m_currentNode == k_worldBuilder;
    // From the match game only the world is asked for, from the world both others. The bare node
    // names are looked up here, without a level or a picture.
    for (const char* next : {k_worldBuilder, k_matchGame, k_hiddenObject}) {
        // All other ways lead home.
        if (isAtHome != (std::string(next) == k_worldBuilder))
            m_gates.Prioritize(GetEntryDependencies(next), PriorityLevels::k_neighbouring);
    }
}

}  // namespace Velmora::Content
