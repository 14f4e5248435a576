/*
 * Rewards linked accounts as a step of entering a scene. PlanStep adds the step when a reward is
 * due; the step checks again, queues the thanks, then credits the reward, marks the account and
 * queues the gift popup, whose end completes the task. EnqueueRewardsPopup checks nothing itself,
 * so ShouldGiveRewards has to be true before it is called.
 */
#include "services/accounts/reward/social_log_in_reward_controller.h"

#include "economy/ui/gifts/gift_award_placeholder_popup.h"
#include "engine/base/storage/joint_write.h"
#include "services/accounts/linking/sign_in_news_popup.h"

namespace Velmora {

SocialLogInRewardController::SocialLogInRewardController(SceneEntrySequencer& sequencer,
                                                         GlobalRemoteSettingsProvider& settings,
                                                         KZRPrerequisitesService& prerequisites,
                                                         GameDataModelProvider& models, PlayerProvider& playerProvider,
                                                         GameManagerBridge& gmBridge, EventNotifier& notifier)
    : m_settings(settings),
      m_prerequisites(prerequisites),
      m_models(models),
      m_playerProvider(playerProvider),
      m_gmBridge(gmBridge),
      m_notifier(notifier) {
    sequencer.PlanningEvent.Add(this, &SocialLogInRewardController::PlanStep);
}

bool SocialLogInRewardController::ShouldGiveRewards(bool ignoreMatchLevel) const {
    const auto settings = m_settings.TryGetDataModelCopy<SocialLinkingSettingsModel>();
    // Whatever the rules say, no account is rewarded twice.
    if (!settings || settings->rewards.empty() || !LinkRewardsDue(m_models, m_gmBridge).IsAny()) return false;
    // The rules are alternatives: one whose conditions all hold is enough, and with no rules
    // nothing is given.
    for (const SocialLoginEligibility& rule : settings->rewardPrerequisites) {
        if (!rule.m_rawPrerequisites) return false;
        // A copy, so that erasing a condition leaves the settings' own rule whole.
        auto conditions = *rule.m_rawPrerequisites;
        const auto level =
            std::ranges::find(conditions, NameOf(PrerequisiteType::MatchGameLevelIndex), &TypedPrerequisite::type);
        // Only the first level condition is dropped; the others of the rule must still be met.
        if (ignoreMatchLevel && level != conditions.end()) conditions.erase(level);
        if (m_prerequisites.AreAllPrerequisitesMet(conditions)) return true;
    }
    return false;
}

void SocialLogInRewardController::PlanStep(SceneEntryPlan& plan) {
    if (!ShouldGiveRewards(false)) return;
    plan.Add({.type = SequenceTaskType::SignInRewards,
              .body =
                  [this](const SceneEntryTask::Pointer& task) {
                      // Other popups came first, and the operators may have changed their mind meanwhile.
                      if (!ShouldGiveRewards(false)) return task->Complete();
                      task->MarkPopupShown();
                      // Read before the reward is given, since marking changes the answer. With
                      // both accounts due this is Apple, and after the marking it would be
                      // Facebook; that one stays due for a later time.
                      const SocialNetwork network = LinkRewardsDue(m_models, m_gmBridge).Network();
                      m_popupManager->Enqueue<SignInNewsPopup>([network](SignInNewsPopup& popup) {
                          popup.Populate(network, "T[SIGN_IN_REWARD]", SignInNewsPopup::ThanksTextFor(network));
                      });
                      EnqueueRewardsPopup([task] { task->Complete(); });
                  },
              .waitsForTransition = true,
              .isPopup = true});
}

void SocialLogInRewardController::EnqueueRewardsPopup(std::function<void()> onComplete) {
    const auto settings = m_settings.GetDataModelCopy<SocialLinkingSettingsModel>();
    // Needs a list that isn't empty, which ShouldGiveRewards has checked. Only the first entry is
    // given. The reference lives as long as the local settings do.
    const SocialRewards& reward = settings->rewards.front();
    std::vector<ItemInformation> given;
    {
        // Spans the crediting and the claimed flag, so that the two belong to one write.
        const engine::JointWrite together;
        given = m_playerProvider.Player().AddRewards({{reward.type, reward.quantity}}, false);
        // When nothing was credited, the account stays unmarked and its reward remains due.
        if (!given.empty()) MarkRewardClaimed(LinkRewardsDue(m_models, m_gmBridge).Network());
    }
    // The player owns the reward by now, so the popup is told that it is credited already.
    GiftAwardPlaceholderPopup::EnqueueGift(*m_popupManager,
                                           {.rewards = std::move(given),
                                            .textKey = "T[SIGN_IN_REWARD]",
                                            .type = GiftAwardPopupType::Coins,
                                            .isCredited = true},
                                           std::move(onComplete));
}

void SocialLogInRewardController::MarkRewardClaimed(SocialNetwork network) {
    auto& given = m_models.GetOrRegisterForCurrentPlayer<SocialLoginModel>();
    (network == SocialNetwork::AppleID ? given.HasAlreadyLinkedWithApple : given.HasAlreadyLinkedWithFacebook) = true;
    // Comes after the flag is set, so that the requested save contains it.
    m_models.RequestWriteProgressSaveDataToExternal("SignInBonus", true);
    m_notifier.NotifyListeners("SignInRewardsTutorialComplete");
}

}  // namespace Velmora
