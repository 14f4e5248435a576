#pragma once

#include <string>
#include <vector>

#include "content/content_gate.h"
#include "core/popups/popup_manager.h"
#include "core/utils/event_notifier.h"
#include "economy/ui/gifts/gift_award_controller.h"
#include "world/scene/world_builder_scene.h"

namespace Velmora {

class ProgressRewards;
class StoryProgressionManager;
class WorldBuilderActionsPlayer;
class WorldBuilderUIController;
class WorldObjectRewardCeremony;

// Films that begin and end episodes, by the episode's id ("Settings/EpisodeCinematics"). Most episodes have none.
struct EpisodeCinematics {
    static constexpr const char* k_path = "Settings/EpisodeCinematics";

    engine::OrderedMap<std::string, std::string> IntroClips;
    engine::OrderedMap<std::string, std::string> OutroClips;
    DESCRIBE(EpisodeCinematics, (), IntroClips, OutroClips)
};

// Celebrates what the player has reached in the story: rewards on the way through a chapter, its end, the end of an
// episode and the beginning of the next. Everything is given and saved before it is shown, so that a game which ends in
// the middle has lost the show and nothing else.
class ChapterCeremonies : public engine::Tracked {
public:
    ChapterCeremonies(StoryProgressionManager& story, WorldBuilderUIController& ui, IWorldBuilderScene& scene,
                      WorldBuilderActionsPlayer& actionsPlayer, ProgressRewards& progressRewards,
                      WorldObjectRewardCeremony& worldObjects, EventNotifier& eventNotifier);

    // Gives what the progress has earned. True when there is something to celebrate.
    bool CreditRewards();
    // Puts the task list away, celebrates, and opens it again. Gifts come from where they were reached, if that is
    // known.
    void Begin(std::optional<engine::Vec3> placeOfGift = {});
    // For what comes before the task list: an episode whose introduction the player has missed, or the end of a chapter
    // that he didn't stay to see. False when there is neither.
    bool TryBeginAtOnce();
    bool IsPlaying() const { return m_isPlaying; }

private:
    engine::Routine Celebrate(bool withIntro);
    engine::Routine ShowCeremonies(bool withIntro);
    engine::Routine CloseHub();
    engine::Routine ShowRewards();
    GiftAwardPopupType FindGiftTypeForProgress() const;
    engine::Routine ShowEndOfChapter();
    engine::Routine PlayEndOfEpisodeAnimation();
    engine::Routine ShowEndOfEpisode(std::string episode);
    engine::Routine ShowEpisodeIntro();
    engine::Routine PlayFilm(const engine::OrderedMap<std::string, std::string>& films, std::string episode,
                             std::string phase);
    engine::Routine PlayActions(std::string phase);
    std::string NumberOf(const std::string& episode) const;
    std::string TitleOf(const std::string& episode) const;

    StoryProgressionManager& m_story;
    WorldBuilderUIController& m_ui;
    IWorldBuilderScene& m_scene;
    WorldBuilderActionsPlayer& m_actionsPlayer;
    ProgressRewards& m_progressRewards;
    WorldObjectRewardCeremony& m_worldObjects;
    EventNotifier& m_eventNotifier;
    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<Content::IContentGate> m_contentGate;
    std::shared_ptr<const EpisodeCinematics> m_films;
    std::vector<ItemInformation> m_rewards;  // given, and not shown yet
    std::vector<ItemInformation> m_adLockedRewards;
    std::optional<engine::Vec3> m_placeOfGift;
    bool m_isPlaying = false;
};

// Which episodes are introduced. The first begins with the game itself.
class EpisodeCeremonyUtils {
public:
    static constexpr int k_minimumEpisodeIndexWithIntro = 2;
    static constexpr int k_minimumEpisodeIndexForIntroRecap = 5;

    // For testers: the next opening of the task list shows the recap, from the second episode on.
    static inline bool TestIntroRecapOnTaskListOpen = false;

    // At the change of episode, or, as a recap, when the player opens the task list.
    static bool ShouldShowIntroForEpisodeIndex(int index, bool isRecap) {
        return index >= (isRecap ? k_minimumEpisodeIndexForIntroRecap : k_minimumEpisodeIndexWithIntro);
    }
    static bool ShouldShowIntroForCurrentEpisode(const StoryProgressionManager& story, bool isRecap);
};

}  // namespace Velmora
