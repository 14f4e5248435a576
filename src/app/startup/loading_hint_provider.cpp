/*
 * Finds the picture that the curtains show during a scene change. RequestHint picks one rule by
 * the event and the two scenes; the rule reads the transition settings, together with the level
 * index or the player's task progress where it needs them, and answers with an image name. An
 * empty name means no picture throughout, and only RequestHint turns a name into a sprite.
 * ReleaseHint gives the sprite's texture back afterwards.
 */
#include "app/startup/loading_hint_provider.h"

#include <algorithm>

#include "engine/base/random.h"
#include "engine/graphics/picture_library.h"

namespace Velmora {

namespace {

constexpr const char* k_hintFolder = "backgrounds/";

std::string PickOne(const std::vector<std::string>& names) {
    return names.empty() ? std::string()
                         : names[static_cast<std::size_t>(engine::Random::Range(0, static_cast<int>(names.size())))];
}

}  // namespace

engine::SpriteRef LoadingHintProvider::RequestHint(const std::string& currentScene, const std::string& targetScene,
                                                   const std::string& eventOverrideID) {
    std::string name;
    // The first condition that fits decides, and nothing falls through to the next. An event
    // without an entry shows no picture, and a move from the hidden object scene to the match
    // scene uses the match settings.
    if (!eventOverrideID.empty()) {
        name = ChooseForEvent(currentScene, eventOverrideID);
    } else if (targetScene == m_sceneSettings.matchGameScene) {
        name = ChooseForLevel(m_settings.toMatchGameTransitionOverrides, m_settings.toMatchGameTransition);
    } else if (currentScene == m_sceneSettings.matchGameScene) {
        name = ChooseForLevel(m_settings.fromMatchGameTransitionOverrides, m_settings.fromMatchGameTransition);
    } else if (targetScene == m_sceneSettings.hiddenObjectScene) {
        name = ChooseForTasks(m_settings.toHiddenObjectGameTransition);
    } else if (currentScene == m_sceneSettings.hiddenObjectScene) {
        name = ChooseForTasks(m_settings.fromHiddenObjectGameTransition);
    }
    return name.empty() ? nullptr : engine::PictureLibrary::Find(k_hintFolder + name);
}

void LoadingHintProvider::ReleaseHint(const engine::SpriteRef& sprite) {
    if (sprite && sprite->texture) sprite->texture->Release();
}

std::string LoadingHintProvider::ChooseForEvent(const std::string& currentScene, const std::string& eventID) const {
    const bool comesFromGame =
        currentScene == m_sceneSettings.matchGameScene || currentScene == m_sceneSettings.hiddenObjectScene;
    const auto& events = comesFromGame ? m_settings.fromEventGameTransition : m_settings.toEventGameTransition;
    const auto found =
        std::find_if(events.begin(), events.end(), [&](const auto& event) { return event.eventID == eventID; });
    return found == events.end() ? std::string() : PickOne(found->hintImageNames);
}

std::string LoadingHintProvider::ChooseForLevel(const std::vector<Settings::LevelOverride>& overrides,
                                                const std::vector<Settings::LevelRange>& ranges) const {
    const int level = m_levels.LevelIndex();
    // A fixed level beats the ranges: with an override for 20 and a range of 10 to 30, level 20
    // takes the override.
    for (const auto& fixed : overrides) {
        if (fixed.level == level) return fixed.hintImageName;
    }
    std::vector<std::string> fitting;
    for (const auto& range : ranges) {
        // Ranges may overlap: with 1 to 10 and 5 to 20, level 7 has two candidates and level 12
        // has one.
        if (range.minLevel <= level && level <= range.maxLevel) fitting.push_back(range.hintImageName);
    }
    return PickOne(fitting);
}

std::string LoadingHintProvider::ChooseForTasks(
    const std::vector<Settings::HiddenObjectGameTransitionSettings>& hints) const {
    const auto* progress = m_dataModels.TryGetForCurrentPlayer<TaskProgressModel>();
    const auto holds = [progress](const Settings::TaskSettings& wanted) {
        const TaskStateModel* task = progress ? progress->Tasks.TryGet(wanted.taskID) : nullptr;
        return task && task->State == wanted.taskState;
    };
    // all_of is true for an empty task list, so an entry without tasks fits even when there is no
    // progress model, and it hides the entries behind it.
    const auto found =
        std::ranges::find_if(hints, [&](const auto& hint) { return std::ranges::all_of(hint.taskSettings, holds); });
    return found == hints.end() ? std::string() : found->hintImageName;
}

}  // namespace Velmora
