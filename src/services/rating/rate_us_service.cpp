/*
 * Asks the player to rate the game, at a good moment and not too often. A newly won standard level
 * may queue the question, if a trigger in the settings names it and the pauses are over. The
 * queued flag lives in the project-wide service, so it outlasts the level and is found when the
 * next world scene plans its entry. There the popup is launched, and its answer is stored and
 * saved for the next decision.
 */
#include "services/rating/rate_us_service.h"

#include <algorithm>

#include "analytics/signals/player_signals.h"
#include "core/services/app_store_utils.h"
#include "engine/scene/scene.h"
#include "match3/game/level_win_account.h"
#include "services/rating/rate_us_popup.h"
#include "world/ui/scene_entry_sequencer.h"

namespace Velmora {

namespace {

void BindRating(engine::Container& container) { container.Single<RateUsService>(); }
REGISTER_INSTALLER(Project, BindRating);

// A won level is a good moment.
struct RateUsAfterLevels : engine::Tracked {
    RateUsAfterLevels(RateUsService& service, MatchThree::LevelWinAccount& wins) {
        wins.BookWinEvent.Add(this, [&service](const MatchThree::LevelWin& win) {
            // The trigger's parameters must match this text exactly: level index 12 needs "12".
            if (win.IsNew && win.Kind == LevelKind::Standard)
                service.TryQueueRateUs(RateUsTriggerType::MatchLevel, std::to_string(win.LevelIndex));
        });
    }
};
void BindRatingInLevels(engine::Container& container) { container.Single<RateUsAfterLevels>().AtStart(); }
REGISTER_INSTALLER(MatchGame, BindRatingInLevels);

// He is asked when he is home again.
struct RateUsAtHome : engine::Tracked {
    RateUsAtHome(RateUsService& service, SceneEntrySequencer& sequencer) {
        sequencer.PlanningEvent.Add(this, [this, &service](SceneEntryPlan& plan) {
            if (!service.ShouldLaunchPopup()) return;
            plan.Add({.type = SequenceTaskType::RateUs,
                      .body =
                          [this, &service](const SceneEntryTask::Pointer& task) {
                              // Whether to ask is checked again here, as this runs later than the
                              // planning. Each way out completes the task, at once or when the
                              // popup closes, or the sequence would be left waiting.
                              if (service.TryLaunchQueuedPopup(*popups, [task] { task->Complete(); }))
                                  task->MarkPopupShown();
                              else task->Complete();
                          },
                      .waitsForTransition = true,
                      .isPopup = true,
                      .canWait = true});
        });
    }
    engine::Inject<PopupManager> popups;
};
void BindRatingAtHome(engine::Container& container) { container.Single<RateUsAtHome>().AtStart(); }
REGISTER_INSTALLER(WorldBuilder, BindRatingAtHome);

}  // namespace

RateUsService::RateUsService(const GlobalRemoteSettingsProvider& settings, GameDataModelProvider& models,
                             engine::SignalBus& signalBus, Tutorial::TutorialController& tutorials)
    : m_settings(settings), m_models(models), m_signalBus(signalBus), m_tutorials(tutorials) {}

bool RateUsService::ShouldTriggerRateUs(RateUsTriggerType fromWhere, const std::string& parameters) const {
    const auto settings = m_settings.TryGetDataModelCopy<RateUsSettingsModel>();
    if (!settings || !AppStoreUtils::HasPage()) return false;
    const RateUsDataModel& answers = Answers();
    const auto& yeses = answers.m_lastTriggerTimes;
    const DateTime now = DateTime::UtcNow();
    // The times are in order and OnYes keeps no more than the limit, so once the list is full the
    // front is the oldest that counts. Were the limit 3, a fourth question would have to wait
    // until a year after the first of the three.
    if (yeses.size() >= k_triggersAllowedPerYear && yeses.front() + TimeSpan(k_year) >= now) return false;
    const RateUsSettingsModel::RateUsGlobalSettings& pauses = settings->globalSettings;
    const auto isTooSoon = [now](const DateTime& last, int pause) { return now - last < std::chrono::seconds(pause); };
    if (!yeses.empty() && isTooSoon(yeses.back(), pauses.postConfirmCooldownInSeconds)) return false;
    if (isTooSoon(answers.m_lastCancelTime, pauses.postCancelCooldownInSeconds)) return false;
    return std::ranges::any_of(settings->triggers, [&](const RateUsSettingsModel::RateUsTrigger& trigger) {
        return trigger.active && trigger.type == fromWhere && trigger.parameters == parameters;
    });
}

bool RateUsService::TryQueueRateUs(RateUsTriggerType fromWhere, const std::string& parameters) {
    if (!ShouldTriggerRateUs(fromWhere, parameters)) return false;
    m_popupQueued = true;
    return true;
}

bool RateUsService::TryLaunchQueuedPopup(PopupManager& popups, std::function<void()> onCloseAction) {
    if (!ShouldLaunchPopup()) return false;
    // Cleared before the popup is made, so one queued question leads to one attempt, even if that
    // fails.
    m_popupQueued = false;
    auto* popup = popups.Make<RateUsPopup>();
    if (!popup) return false;
    // Shared, because both handlers outlive this function: the yes writes it and the closing reads
    // it.
    const auto wasLiked = std::make_shared<bool>(false);
    popup->SetPositiveButtonAction([this, wasLiked] {
        *wasLiked = true;
        OnYes();
    });
    // No lesson begins over the question.
    const bool hadNone = std::exchange(m_tutorials.Disabled, true);
    popup->OnPopupClosed.Add(this, [this, wasLiked, hadNone, onCloseAction = std::move(onCloseAction)] {
        m_tutorials.Disabled = hadNone;
        OnClosed(*wasLiked);
        // Comes last, so the lessons are restored and the answer is stored before the scene goes
        // on.
        if (onCloseAction) onCloseAction();
    });
    // The handlers are in place by now, so neither an answer nor the closing can be missed.
    popups.EnqueuePopup(*popup);
    return true;
}

void RateUsService::Save() const { m_models.RequestWriteProgressSaveDataToExternal("Game Data Model Provider"); }

void RateUsService::OnYes() {
    auto& yeses = Answers().m_lastTriggerTimes;
    yeses.push_back(DateTime::UtcNow());
    // Drops the oldest, which keeps the list at the limit and its front meaningful for
    // ShouldTriggerRateUs.
    if (yeses.size() > k_triggersAllowedPerYear) yeses.erase(yeses.begin());
    // Saving is requested before the store opens, since the player may not come back from there.
    Save();
    AppStoreUtils::OpenAppStore();
}

void RateUsService::OnClosed(bool wasLiked) {
    m_signalBus.Fire(RateUsSignal{.GameLiked = wasLiked, .GameRated = wasLiked});
    Answers().m_lastCancelTime = DateTime::UtcNow();
    Save();
}

}  // namespace Velmora
