/*
 * Declares two popups that are filled from outside through Setup, each with the path of its
 * prefab. The mastery popup hands its data on to a list of row views, while the info popup writes
 * a single label.
 */
#pragma once

#include "core/popups/abstract_popup_controller.h"
#include "hidden_object/replay/hog_manager.h"
#include "hidden_object/ui/mastery_progress_view.h"

namespace Velmora::HiddenObject {

// All mastery levels of one scene with their rewards.
class MasteryPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/MasteryPopup";

    void Setup(const HOGSettingsModel& settings, const HiddenObjectLevelProgressModel& progress,
               const HOGLevelDescription& level);

private:
    // The order matters: the view at index 0 shows level 1, the next one level 2.
    std::vector<engine::Ref<MasteryProgressView>> m_progressViews;
    engine::Inject<UI::RewardIconProvider> m_rewardIconProvider;
    DESCRIBE(MasteryPopup, (AbstractPopupController), m_progressViews)
};

// Explains mastery, and tells what a replay costs.
class MasteryInfoPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/HiddenObject/HOGInfoPopup";

    void Setup(const HOGManager& replays);

private:
    // The price shown is always the one for this level, however far the player has come.
    static constexpr int k_firstMasteryLvl = 1;

    engine::Ref<engine::Label> m_energyLabel;
    DESCRIBE(MasteryInfoPopup, (AbstractPopupController), m_energyLabel)
};

}  // namespace Velmora::HiddenObject
