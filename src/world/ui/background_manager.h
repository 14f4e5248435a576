#pragma once

#include <map>
#include <string>

#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "core/utils/event_notifier.h"
#include "match3/view/match_background_provider.h"

namespace Velmora {

// Lets the story choose what is seen behind the boards: each task may bring a picture, and the next levels show it,
// also after a restart. Lives as long as the game.
class BackgroundManager final : public MatchThree::IStoryBackgrounds, public engine::Tracked {
public:
    static constexpr const char* k_matchBackgroundPathPrefix = "MATCH/BG";

    BackgroundManager(EventNotifier& eventNotifier, GlobalRemoteSettingsProvider& settings,
                      GameDataModelProvider& gameData);

    // With the player's save.
    void Init();

    // A task has begun.
    void OnBackgroundSet(TaskSourceType source, const std::string& taskID, const std::string& chapterID);

    // An event may bring pictures for the levels that are started from it: one for all, and others from a task on.
    // Nothing is left of them when it ends.
    void SetEventBackgrounds(std::string fallback, engine::OrderedMap<std::string, std::string> byTask);

    std::string GetBackgroundForType(TaskSourceType source) const override;
    // Only events have one.
    std::string GetFallbackBackgroundForType(TaskSourceType source) override;
    std::string GetAndClearTaskSourceTypeLatch() override { return std::exchange(m_taskSourceTypeLatch, {}); }
    void SetTaskSourceTypeLatch(std::string source) { m_taskSourceTypeLatch = std::move(source); }

    static std::string GetFilePath(const std::string& fileName);
    // The episode to which the picture belongs: "01E02_Harbour.png" gives "E02".
    const std::string& GetEpisodePrefix() const { return m_episodePrefix; }

private:
    void OnGameEventReceived(const EventNotifierArgs& args);
    void OnEventBackgroundSet(const std::string& taskID);
    std::string GetFileName(const std::string& chapterID, const std::string& taskID) const;
    static std::string FindEpisodePrefixFromFileName(const std::string& fileName);

    GlobalRemoteSettingsProvider& m_settings;
    GameDataModelProvider& m_gameData;
    std::map<TaskSourceType, std::string> m_backgrounds;
    std::string m_eventFallback;
    engine::OrderedMap<std::string, std::string> m_eventBackgrounds;  // by task
    std::string m_episodePrefix;
    std::string m_taskSourceTypeLatch;
};

}  // namespace Velmora
