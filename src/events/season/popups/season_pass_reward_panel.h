#pragma once

#include "engine/ui/scroll_view.h"
#include "events/season/home/season_pass_tasks.h"
#include "events/season/popups/season_pass_reward_entry.h"
#include "events/season/season_pass_rewards.h"
#include "ui/controls/base_text_tooltip.h"
#include "world/ui/gifts/world_object_reward_ceremony.h"
#include "world/ui/progress/progressbar_ui_controller.h"

namespace Velmora {

// The mark of a tier on the track above the gifts.
class SeasonPassTierMarker : public ProgressbarMarkerMono {
protected:
    void OnMarkComplete() override;
    void OnMarkerIndexSet(int markerIndex) override;

private:
    engine::Ref<engine::Object> m_open, m_reached;
    std::vector<engine::Ref<engine::Label>> m_numbers;
    DESCRIBE(SeasonPassTierMarker, (ProgressbarMarkerMono), m_open, m_reached, m_numbers)
};

// All gifts of a season in two rows, tier by tier, under a track that shows how far the player is. It gives him what he
// collects, and shows him that he has it.
class SeasonPassRewardPanel : public engine::Component {
public:
    // While something is celebrated, nothing else is to be touched.
    engine::Event<> OnRewardCeremonyBegins;
    engine::Event<> OnRewardCeremonyEnds;
    // A story comes before this gift.
    engine::Event<const std::string& /* task */> OnTaskRewardEvent;
    engine::Event<const SeasonPassTierReward&> OnPreviewPressedEvent;

    void Init(SeasonPassEventData& season);
    // The track goes on to the tier that the player has reached since he looked last.
    engine::Routine PlayIntro();
    void RefreshDisplay(bool areCollectButtonsDisabled);
    void LockScroll(bool isLocked) { m_scroll->SetScrollable(!isLocked); }
    // The gift behind the story that has just been told. Nothing happens when there is none.
    void CollectRewardFromTask(const std::string& taskId);

private:
    void FillRow(TierRewardType type, const engine::TemplateLink& look, engine::Object& row);
    void FillTrack(float width);
    void ScrollTo(int tier);
    int FocusedTier() const;
    void OnCollectPressed(SeasonPassRewardEntry& entry);
    void ShowInfo(const SeasonPassRewardEntry& entry);
    void Collect(SeasonPassRewardEntry& entry);
    engine::Routine ShowGift(engine::Ref<SeasonPassRewardEntry> entry, std::vector<ItemInformation> granted);

    engine::Ref<engine::ScrollView> m_scroll;
    engine::Ref<engine::Object> m_contentRoot, m_freeRow, m_premiumRow;
    engine::TemplateLink m_freeEntry, m_premiumEntry;
    engine::Ref<ProgressbarUIController> m_track;
    engine::Ref<engine::Object> m_trackFill;
    engine::Ref<UI::BaseTextTooltip> m_toolTip;
    engine::Ref<engine::Object> m_toolTipTail;
    float m_tailMargin = 60;  // from the hint's corners
    float m_tierWidth = 236;
    float m_sideRoom = 34;    // before the first gift and behind the last one, where the view fades
    float m_trackFrame = 28;  // both ends of its frame together

    engine::Ref<SeasonPassEventData> m_season;
    std::vector<engine::Ref<SeasonPassRewardEntry>> m_entries;
    bool m_areCollectButtonsDisabled = false;
    engine::Inject<SeasonPassRewards> m_rewards;
    engine::Inject<SeasonPassTasks> m_tasks;
    engine::Inject<WorldObjectRewardCeremony> m_worldObjects;
    engine::Inject<PopupManager> m_popupManager;
    DESCRIBE(SeasonPassRewardPanel, (engine::Component), m_scroll, m_contentRoot, m_freeRow, m_premiumRow, m_freeEntry,
             m_premiumEntry, m_track, m_trackFill, m_toolTip, m_toolTipTail, m_tailMargin, m_tierWidth, m_sideRoom,
             m_trackFrame)
};

}  // namespace Velmora
