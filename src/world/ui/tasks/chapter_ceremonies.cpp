/*
 * Credits the rewards for story progress and then plays the ceremonies for them. CreditRewards
 * gives and stores, and keeps what is to be shown in m_rewards; Begin or TryBeginAtOnce then
 * starts Celebrate, which runs ShowCeremonies as a routine of its own and opens the task list when
 * that has ended. Inside it the hub closes first, then come the intro, the rewards and the end of
 * the chapter. The story moves on in ShowEndOfChapter, so whatever needs the finished chapter has
 * to read it before that.
 */
#include "world/ui/tasks/chapter_ceremonies.h"

#include "analytics/signals/event_signals.h"
#include "core/scenes/cut_scene_scene_controller.h"
#include "economy/ui/gifts/gift_award_utils.h"
#include "engine/base/resources.h"
#include "engine/base/storage/joint_write.h"
#include "engine/scene/scene.h"
#include "story/cinematics/cinematic_player.h"
#include "ui/text/localisation_utils.h"
#include "world/scene/held_screen.h"
#include "world/story/story_progression_manager.h"
#include "world/ui/gifts/world_object_reward_ceremony.h"
#include "world/ui/tasks/progress_rewards.h"
#include "world/ui/tasks/story_herald.h"
#include "world/ui/world_builder_actions_player.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

namespace {
constexpr double k_sequenceWaitTime = 2;  // behind the last film of an episode
}

ChapterCeremonies::ChapterCeremonies(StoryProgressionManager& story, WorldBuilderUIController& ui,
                                     IWorldBuilderScene& scene, WorldBuilderActionsPlayer& actionsPlayer,
                                     ProgressRewards& progressRewards, WorldObjectRewardCeremony& worldObjects,
                                     EventNotifier& eventNotifier)
    : m_story(story),
      m_ui(ui),
      m_scene(scene),
      m_actionsPlayer(actionsPlayer),
      m_progressRewards(progressRewards),
      m_worldObjects(worldObjects),
      m_eventNotifier(eventNotifier),
      m_films(engine::Resources::Record<EpisodeCinematics>(EpisodeCinematics::k_path)) {}

// --- what was earned

bool ChapterCeremonies::CreditRewards() {
    const engine::JointWrite together;
    // Asked for before Credit, while the rewards are still uncredited.
    const auto adLocked = m_progressRewards.FindAdLockedRewards();
    const auto given = m_progressRewards.Credit();
    m_worldObjects.Save(given);
    // Rewards pile up over several calls until ShowRewards takes them. The ad-locked ones are
    // replaced only when something new was given, so a second call that gives nothing doesn't wipe
    // them.
    m_rewards.insert(m_rewards.end(), given.begin(), given.end());
    if (!given.empty()) m_adLockedRewards = adLocked;
    return !m_rewards.empty() || m_story.HasChapterToEnd();
}

// --- the order of things

void ChapterCeremonies::Begin(std::optional<engine::Vec3> placeOfGift) {
    m_placeOfGift = placeOfGift;
    engine::RoutineRunner::Start(Celebrate(false), this);
}

bool ChapterCeremonies::TryBeginAtOnce() {
    // Asked as a recap, this needs episode 5 or later unless the testers' flag is set, so a missed
    // introduction of episode 3 isn't made up for here.
    const bool withIntro = EpisodeCeremonyUtils::ShouldShowIntroForCurrentEpisode(m_story, true);
    // The list has shown all of it already, and then the game was closed.
    const bool wasInterrupted = m_story.HasChapterToEnd() && m_story.HasUserSeenProgression();
    if (!withIntro && !wasInterrupted) return false;
    engine::RoutineRunner::Start(Celebrate(withIntro), this);
    return true;
}

engine::Routine ChapterCeremonies::Celebrate(bool withIntro) {
    m_isPlaying = true;
    // The buttons stay away, also between the popups; the purse stays, since rewards fly there.
    const HeldScreen screen(&m_ui, WorldBuilderUIMode::TaskListMode);
    // On its own, so that a broken film or banner doesn't keep the player from his buttons.
    const engine::RoutineHandle ceremonies = engine::RoutineRunner::Start(ShowCeremonies(withIntro), this);
    co_await ceremonies.Ended();
    m_isPlaying = false;
    // Reached however the ceremonies ended. The held screen is still alive here and goes only when
    // this routine does.
    m_ui.PresentTaskList();
}

engine::Routine ChapterCeremonies::ShowCeremonies(bool withIntro) {
    co_await CloseHub();
    if (withIntro) co_await ShowEpisodeIntro();
    // Rewards come before the chapter's end because their text, occasion and box are read from the
    // chapter that is still current.
    co_await ShowRewards();
    if (m_story.HasChapterToEnd()) co_await ShowEndOfChapter();
}

engine::Routine ChapterCeremonies::CloseHub() {
    // Only the current popup is dismissed, but the wait lasts until no popup is active at all.
    if (AbstractPopupController* hub = m_popupManager->CurrentPopup()) hub->Dismiss();
    const auto isClosed = engine::Until([this] { return m_popupManager->HasNoActivePopup(); });
    co_await isClosed;
}

engine::Routine ChapterCeremonies::ShowRewards() {
    if (m_rewards.empty()) co_return;
    m_eventNotifier.NotifyListeners("OnTaskMenuRewardStarted");
    // Taken out of the member, so that a later celebration doesn't show them again. The local copy
    // is needed once more for the world objects, after the gift has been moved away.
    const std::vector<ItemInformation> rewards = std::exchange(m_rewards, {});
    GiftAward gift{.rewards = rewards, .type = FindGiftTypeForProgress(), .isCredited = true};
    gift.startPosition = std::exchange(m_placeOfGift, {});
    gift.textKey = m_story.HasChapterToEnd() ? "T[CHAPTER_GIFT]" : "T[PROGRESS_GIFT]";
    gift.occasion = m_story.HasChapterToEnd() ? ItemReceivedSignal::k_endOfChapter : ItemReceivedSignal::k_midChapter;
    // Emptied even if no unlock button is possible, so that they don't turn up with a later gift.
    const auto adLocked = std::exchange(m_adLockedRewards, {});
    if (!adLocked.empty() && GiftUnlockButton::IsPossible(engine::Scenes::Active().GetContainer()))
        gift.adLockedRewards = adLocked;
    co_await engine::UntilDone([&](auto done) { GiftAwardUtils::Award(std::move(gift), done); });
    co_await m_worldObjects.PerformCeremonies(rewards);
    m_eventNotifier.NotifyListeners("OnTaskMenuRewardEnded");
}

// The box that the last mark on the bar has promised.
GiftAwardPopupType ChapterCeremonies::FindGiftTypeForProgress() const {
    const auto reached = m_story.GetRewardsForCompletionInterval(0, m_story.GetCurrentChapterProgress());
    return GiftThumbnailBinding::GetPopupType(reached.empty() ? std::string() : reached.back().Thumbnail);
}

// --- the end of a chapter

engine::Routine ChapterCeremonies::ShowEndOfChapter() {
    m_eventNotifier.NotifyListeners("OnEndOfChapterCeremonyStarted");
    // Episode, chapter and endsEpisode are kept as locals, because the calls below change the
    // current place and the texts speak of the one just finished.
    const std::string episode = m_story.CurrentEpisode();
    const std::string chapter = std::to_string(m_story.GetCurrentEpisodeInformation().currentChapter);
    const bool endsEpisode = m_story.IsCurrentEpisodeComplete();
    // The story moves on first: who leaves during the ceremony finds the next chapter when he comes back.
    if (endsEpisode) m_story.OnEpisodeCompleteSeenByUser();
    else m_story.OnChapterCompleteSeenByUser();
    m_story.RequestWriteProgressSaveDataToExternal(true);
    if (endsEpisode) {
        co_await ShowEndOfEpisode(episode);
    } else {
        const std::string text =
            LocalisationUtils::GetLocalisedTextFromKey("T[CHAPTER_COMPLETE]", {{{"CHAPTER", chapter}}});
        co_await StoryHerald::Play(StoryHerald::Kind::ChapterComplete, text, {});
        co_await PlayEndOfEpisodeAnimation();
    }
    m_eventNotifier.NotifyListeners("OnEndOfChapterCeremonyEnded");
}

// A moment with the world as it is now, at the end of plain chapters as well.
engine::Routine ChapterCeremonies::PlayEndOfEpisodeAnimation() {
    m_eventNotifier.NotifyListeners("OnEndOfEpisodeCeremonyStarted");
    co_await AnimatedSceneController::PlayAnimatedSceneRoutine({});
    m_eventNotifier.NotifyListeners("OnEndOfEpisodeCeremonyEnded");
}

engine::Routine ChapterCeremonies::ShowEndOfEpisode(std::string episode) {
    co_await PlayEndOfEpisodeAnimation();
    co_await PlayFilm(m_films->OutroClips, episode, "cinematics");
    if (m_films->OutroClips.contains(episode)) co_await engine::Seconds(k_sequenceWaitTime);
    const std::string text =
        LocalisationUtils::GetLocalisedTextFromKey("T[EPISODE_COMPLETE]", {{{"EPISODE", NumberOf(episode)}}});
    co_await StoryHerald::Play(StoryHerald::Kind::EpisodeComplete, text, TitleOf(episode));
    // The current episode is the next one by now. It is asked for as a change of episode, so
    // introductions begin at index 2 instead of 5.
    if (!m_story.OutOfContent() && EpisodeCeremonyUtils::ShouldShowIntroForCurrentEpisode(m_story, false))
        co_await ShowEpisodeIntro();
}

engine::Routine ChapterCeremonies::ShowEpisodeIntro() {
    // Flag, mark and write request all come before the first wait: the testers' flag works once,
    // and an introduction that is broken off already counts as shown.
    EpisodeCeremonyUtils::TestIntroRecapOnTaskListOpen = false;
    m_story.SetIntroShownForCurrentEpisode();
    m_story.RequestWriteProgressSaveDataToExternal(false);
    const std::string episode = m_story.CurrentEpisode();
    const EpisodeInformation place = m_story.GetCurrentEpisodeInformation();
    // Episode 2, chapter 1 gives WorldBuilderNewChapter_E2C1. The stay is held until the title has
    // been played.
    const Content::GatedStay chapter(
        m_contentGate.Find(), fmt::format("WorldBuilderNewChapter_E{}C{}", place.currentEpisode, place.currentChapter));
    // Who would rather not wait sees what is there.
    co_await chapter.TryBegin();
    co_await PlayActions({});
    co_await PlayFilm(m_films->IntroClips, episode, "introCinematics");
    const std::string text =
        LocalisationUtils::GetLocalisedTextFromKey("T[EPISODE_NUMBER]", {{{"EPISODE", NumberOf(episode)}}});
    co_await StoryHerald::Play(StoryHerald::Kind::EpisodeIntro, text, TitleOf(episode));
}

// --- films

engine::Routine ChapterCeremonies::PlayFilm(const engine::OrderedMap<std::string, std::string>& films,
                                            std::string episode, std::string phase) {
    const std::string* film = films.Find(episode);
    // Without a film the method ends here, so the world's actions for this phase are left out too.
    if (!film) co_return;
    const Content::GatedStay stay(m_contentGate.Find(), CinematicEngine::ContentDependencyOf(*film));
    // It comes only once, so it is worth waiting for.
    co_await stay.Begin();
    co_await engine::AllOf(m_scene.PlayCinematic(*film), PlayActions(phase));
}

// The world's own part in it: "E02C01_1_cinematics".
engine::Routine ChapterCeremonies::PlayActions(std::string phase) {
    // After an episode has ended, the story is already in the next one: the outro of episode 1
    // runs with chapter E02C01 and 2 - 1 = 1, hence E02C01_1_cinematics. The lower bound keeps
    // episode 0 at 0 rather than -1.
    const int episode = std::max(m_story.GetCurrentEpisodeInformation().currentEpisode - 1, 0);
    m_actionsPlayer.PreloadActions(m_story.CurrentChapter() + "_" + std::to_string(episode) +
                                   (phase.empty() ? "" : "_" + phase));
    co_await m_actionsPlayer.PlayActions();
    m_actionsPlayer.ReleaseActions();
}

std::string ChapterCeremonies::NumberOf(const std::string& episode) const {
    // The library counts from 0, so index 1 becomes "2".
    return std::to_string(m_story.EpisodeManager().Library().GetIndexOfEpisode(episode) + 1);
}

std::string ChapterCeremonies::TitleOf(const std::string& episode) const {
    return LocalisationUtils::GetLocalisedTextFromKey(m_story.EpisodeManager().GetEpisodeTitle(episode));
}

bool EpisodeCeremonyUtils::ShouldShowIntroForCurrentEpisode(const StoryProgressionManager& story, bool isRecap) {
    const int episode = story.GetCurrentEpisodeInformation().currentEpisode;
    // The testers' flag passes over both the recap's higher limit and the check for introductions
    // already shown.
    if (TestIntroRecapOnTaskListOpen) return episode >= k_minimumEpisodeIndexWithIntro;
    // Episode 3, not introduced yet, gives true at a change of episode, since 3 >= 2, and false as
    // a recap, since 3 < 5.
    return ShouldShowIntroForEpisodeIndex(episode, isRecap) && !story.IntroShownForCurrentEpisode();
}

}  // namespace Velmora
