/*
 * Keeps the season's icon beside the world in step with the current season. The action asks for
 * the icon or its removal at each state change, and plans a step on coming home when new tokens
 * wait. That step finds the icon by the season's ID and lets its component play the tokens. The
 * component draws itself from the season's state, and draws again when that state changes or the
 * season popup closes.
 */
#include "events/season/home/season_pass_event_ui_action.h"

namespace Velmora {

REGISTER_COMPONENT(SeasonPassTransientIcon);

SeasonPassEventUIAction::SeasonPassEventUIAction(SeasonPassEventController& seasons,
                                                 WorldBuilderSeasonPassUIController& popups,
                                                 TransientIconManager& icons, SceneEntrySequencer& sequencer,
                                                 WorldBuilderSceneController& scene)
    : m_seasons(seasons), m_icons(icons) {
    seasons.StateChangedEvent.Add(this, [this](const SeasonPassEventData&) { ShowIcon(); });
    sequencer.PlanningEvent.Add(this, &SeasonPassEventUIAction::PlanSteps);
    // A look opens the popup only if its instance ID is the active season's theme. The result
    // tells whether there was something to present.
    scene.OnPresentSeasonPassEvent = [this, &popups](const std::string& instanceID, int) {
        const SeasonPassEventData* active = m_seasons.GetActiveEvent();
        return active && active->Theme == instanceID && popups.TryPresentRelevantPopup();
    };
    // Not only when steps are planned: who comes home in the middle of a task has none.
    ShowIcon();
}

// When one season is put away, it may be the next one's turn.
void SeasonPassEventUIAction::ShowIcon() {
    const SeasonPassEventData* current = m_seasons.Current();
    // Goes through all seasons, so that an icon left from an earlier one is taken away in the same
    // pass that asks for the new one.
    for (const SeasonPassEventData* season : m_seasons.GetEvents()) {
        if (season == current && season->EventState != SeasonPassEventState::NotVisible)
            m_icons.RequestAddIcon(TriggerableType::SeasonPass, season->ID);
        else m_icons.RequestRemoveIcon(season->ID);
    }
}

void SeasonPassEventUIAction::PlanSteps(SceneEntryPlan& plan) {
    const SeasonPassEventData* active = m_seasons.GetActiveEvent();
    if (!active || active->SaveData().NewTokens == 0) return;
    // The task keeps the ID, not the season or the icon, and looks the icon up when it runs.
    // Without an icon it completes at once, so the step can't hang.
    plan.Add({.type = SequenceTaskType::SeasonPassTransientIconCeremony,
              .body =
                  [this, id = active->ID](const SceneEntryTask::Pointer& task) {
                      const TransientIcon* icon = m_icons.FindIcon(id);
                      auto* view = icon ? icon->Get<SeasonPassTransientIcon>() : nullptr;
                      if (view) view->ProcessCurrencyCeremony([task] { task->Complete(); });
                      else task->Complete();
                  },
              .waitsForTransition = true,
              .waitsForEndOfFrame = true});
}

void SeasonPassTransientIcon::OnStart() {
    m_icon->OnElementSelectedEvent.Add(this, [this] { m_popups->TryPresentRelevantPopup(); });
    if (auto* popups = m_popups.Find())  // only home has them
        popups->OnSeasonPassPopupClosedEvent.Add(this, &SeasonPassTransientIcon::RefreshVisuals);
    m_seasons->StateChangedEvent.Add(this, [this](const SeasonPassEventData&) { RefreshVisuals(); });
    // The events only tell of later changes, so the first drawing is done by hand.
    RefreshVisuals();
}

void SeasonPassTransientIcon::RefreshVisuals() {
    const SeasonPassEventData* season = m_seasons->TryGetEventData(m_icon->ID());
    if (!season) return;
    using enum SeasonPassEventState;
    m_icon->ShowPicture(m_itemIcons->FindSprite(season->ID));
    // An active season calls only while a gift can be collected; otherwise it just shows the time
    // left.
    m_icon->ShowCallToAction(season->EventState == LockedPending || season->EventState == Ended ||
                             (season->EventState == Active && season->HasCollectableReward()));
    switch (season->EventState) {
        case Locked: return m_icon->ShowText("L[COMING_SOON]");
        case LockedPending: return m_icon->ShowText("L[JOIN_NOW]");
        case Active: return m_icon->ShowTimeUntil(season->EndTime());
        case Ended: return m_icon->ShowText("L[ENDED]");
        default: return m_icon->HidePlate();
    }
}

void SeasonPassTransientIcon::ProcessCurrencyCeremony(std::function<void()> onEnd) {
    const SeasonPassEventData* season = m_seasons->TryGetEventData(m_icon->ID());
    // The count is taken and set to zero before the tokens fly, so a second call finds 0 and ends
    // at once instead of playing them again.
    const int tokens = season ? std::exchange(season->SaveData().NewTokens, 0) : 0;
    if (tokens <= 0) return onEnd();
    RefreshVisuals();
    m_icon->PlayIncrease(m_itemIcons->FindSprite(season->ID), tokens, std::move(onEnd));
}

}  // namespace Velmora
