#pragma once

#include <optional>
#include <string>

#include "content/asset_resolution.h"
#include "economy/resources/cumulative_resource_controller.h"
#include "match3/levels/level_menu.h"
#include "ui/popups/cross_feature_panel.h"

namespace Velmora {

class KZRPrerequisitesService;
namespace HiddenObject {
class EventBasedHOGReplayDataProvider;
class HOGLevelLibrary;
class HOGManager;
struct HOGLevelDescription;
}  // namespace HiddenObject

// What a player without hearts can do meanwhile, at home as well as in a level: look for hidden things again, if he has
// found such scenes and has the energy for one.
class ReplayPastime {
public:
    ReplayPastime(HiddenObject::HOGLevelLibrary& levels, HiddenObject::HOGManager& replays, EnergyController& energy,
                  const ILevelMenu& matchThree, KZRPrerequisitesService& prerequisites,
                  const Content::ResolvedAssetProvider& assetProvider,
                  const HiddenObject::EventBasedHOGReplayDataProvider& eventScenes)
        : m_levels(levels),
          m_replays(replays),
          m_energy(energy),
          m_matchThree(matchThree),
          m_prerequisites(prerequisites),
          m_assetProvider(assetProvider),
          m_eventScenes(eventScenes) {}

    // What the panel beside the popup says; none when he couldn't do anything there either.
    std::optional<UI::CrossFeaturePanelModel> Find() const;
    // The last scene that he has found and not mastered.
    std::string LastLevelToReplay() const;
    bool HasEnergyToReplay() const;

private:
    // What the cheapest of them costs; none when there is nothing to play again.
    std::optional<int> LowestReplayPrice() const;
    engine::SpriteRef PictureOf(const HiddenObject::HOGLevelDescription& level) const;

    HiddenObject::HOGLevelLibrary& m_levels;
    HiddenObject::HOGManager& m_replays;
    EnergyController& m_energy;
    const ILevelMenu& m_matchThree;
    KZRPrerequisitesService& m_prerequisites;
    const Content::ResolvedAssetProvider& m_assetProvider;
    const HiddenObject::EventBasedHOGReplayDataProvider& m_eventScenes;
};

}  // namespace Velmora
