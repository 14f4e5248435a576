#pragma once

#include <optional>

#include "match3/levels/level_menu.h"
#include "ui/popups/cross_feature_panel.h"

namespace Velmora {

class CaseDataService;
class EpisodeLibrary;
class ReplayPastime;
class StoryProgressionDataStore;
struct EpisodeDescription;

// What a player without energy can do meanwhile, at home as well as in a hidden-object scene: go on with the story, if
// he has hearts to win stars with.
class StoryPastime {
public:
    StoryPastime(const StoryProgressionDataStore& dataStore, const EpisodeLibrary& episodes,
                 const CaseDataService& cases, const ReplayPastime& replays, const ILevelMenu& levels)
        : m_dataStore(dataStore), m_episodes(episodes), m_cases(cases), m_replays(replays), m_levels(levels) {}

    // What the panel beside the popup says; none when he couldn't do anything there either.
    std::optional<UI::CrossFeaturePanelModel> Find() const;

private:
    const EpisodeDescription* EpisodeUnderWay() const;

    const StoryProgressionDataStore& m_dataStore;
    const EpisodeLibrary& m_episodes;
    const CaseDataService& m_cases;
    const ReplayPastime& m_replays;
    const ILevelMenu& m_levels;
};

}  // namespace Velmora
