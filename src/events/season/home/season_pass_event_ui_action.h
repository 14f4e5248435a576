#pragma once

#include "events/season/home/world_builder_season_pass_ui_controller.h"
#include "events/timed/icons/transient_icon_manager.h"
#include "world/ui/world_builder_scene_controller.h"

namespace Velmora {

// Has an icon beside the world for the player's current season, and opens what fits it when he taps there, or a look
// that only the season gives.
class SeasonPassEventUIAction : public engine::Tracked {
public:
    SeasonPassEventUIAction(SeasonPassEventController& seasons, WorldBuilderSeasonPassUIController& popups,
                            TransientIconManager& icons, SceneEntrySequencer& sequencer,
                            WorldBuilderSceneController& scene);

private:
    void PlanSteps(SceneEntryPlan& plan);
    void ShowIcon();

    SeasonPassEventController& m_seasons;
    TransientIconManager& m_icons;
};

// How the season stands, on its icon: soon, open, for how long, or over. What levels have brought rises from it.
class SeasonPassTransientIcon : public engine::Component {
public:
    // Ends, and says so, also when there is nothing new.
    void ProcessCurrencyCeremony(std::function<void()> onEnd);

protected:
    void OnStart() override;

private:
    void RefreshVisuals();

    engine::Ref<TransientIcon> m_icon;
    engine::Inject<SeasonPassEventController> m_seasons;
    engine::Inject<WorldBuilderSeasonPassUIController> m_popups;
    engine::Inject<UI::ItemIconProvider> m_itemIcons;
    DESCRIBE(SeasonPassTransientIcon, (engine::Component), m_icon)
};

}  // namespace Velmora
