/*
 * Fills the season's small messages from its data and closes them again. The hype popup chooses
 * its look by the season's state, the ending-soon popup by the player's tier and whether he has
 * the pass. Where a countdown is set up, its end dismisses the popup; otherwise the main button
 * raises an event for whoever listens and then dismisses it.
 */
#include "events/season/popups/season_pass_messages.h"

#include <algorithm>

#include "core/utils/log_utils.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

REGISTER_COMPONENT(SeasonPassHypePopup);
REGISTER_COMPONENT(SeasonPassEndingSoonMessageContainer);
REGISTER_COMPONENT(SeasonPassEndingSoonPopup);
REGISTER_COMPONENT(SeasonPassEventOverPopup);
REGISTER_COMPONENT(SeasonPassInfoPopup);

namespace {

// Says what a season asks before the player may take part: "{LEVEL_NUMBER}" and "{TASK_TITLE}" stand for it. Nothing
// without a key.
void ShowUnlockRequirement(UI::LocalisedText& text, const SeasonPassEventData& season, const std::string& key) {
    // Both inserts are handed over whichever of them the text uses. A season without a task gives
    // an empty title, so no empty key is looked up.
    const std::string& task = season.Terms.MinimumParticipationTask;
    const std::string level = LocalisationUtils::GetLocalisedDouble(season.Terms.MinimumParticipationLevel);
    const std::string taskTitle = task.empty() ? std::string() : LocalisationUtils::GetLocalisedTextFromKey(task);
    if (key.empty()) return text.SetText({});
    text.Populate(
        key, {{{LocalisationUtils::k_levelNumberInsert, level}, {LocalisationUtils::k_taskTitleInsert, taskTitle}}});
}

}  // namespace

void SeasonPassHypePopup::Init(const SeasonPassEventData& season) {
    m_title->SetKey(season.View.EventTitleLocaleKey);
    const bool isLocked = season.EventState == SeasonPassEventState::Locked;
    // A wrong state is only logged: the popup still opens, with the look of a started season.
    if (!isLocked && season.EventState != SeasonPassEventState::LockedPending)
        LogUtils::ErrorLog("Opened season pass hype popup with a season not in a valid state for hype");
    if (isLocked) ShowUnlockRequirement(*m_message, season, season.View.HypeLockedInformationLocaleKey);
    else m_message->SetKey(season.View.HypeUnlockedInformationLocaleKey);
    m_lockedView->SetActive(isLocked);
    m_startedView->SetActive(!isLocked);
    // A locked season stops here, so its timer is neither set up nor listened to.
    if (isLocked) return;
    // An end in the last day before the largest DateTime counts as no end: the timer is hidden and
    // time never closes the popup.
    const bool hasEnd = season.GlobalEndTime < DateTime::k_max - std::chrono::days(1);
    m_timer->GetObject().SetActive(hasEnd);
    if (!hasEnd) return;
    m_timer->TimerExpiredEvent.Add(this, [this] { Dismiss(); });
    m_timer->Setup(season.GlobalEndTime, "L[ENDED]");
}

void SeasonPassHypePopup::OnPrimaryPressed() {
    // A second press while the popup is closing must not raise the event again.
    if (IsDismissing()) return;
    StartPressedEvent.Raise();
    Dismiss();
}

void SeasonPassEndingSoonMessageContainer::Show(const std::vector<std::string>& keys) {
    const std::array texts{BodyText1, BodyText2};
    for (std::size_t i = 0; i < texts.size(); ++i) {
        // A missing or empty key hides its text, and keys after the second are ignored. With {"",
        // "B"} the first text is hidden and the second shows B.
        const bool isShown = i < keys.size() && !keys[i].empty();
        texts[i]->GetObject().SetActive(isShown);
        if (isShown) texts[i]->SetKey(keys[i]);
    }
}

void SeasonPassEndingSoonPopup::Init(const SeasonPassEventData& season) {
    m_timer->TimerExpiredEvent.Add(this, [this] { Dismiss(); });
    m_timer->Setup(season.EndTime(), "L[ENDED]");
    const int tier = season.CurrentTier();
    const auto& variants = season.View.EndingSoonPopupViewConfigs;
    // Both bounds are inclusive and the first match wins, so the order of the configs matters
    // where ranges overlap. With 0 to 4 and 4 to 9 for the same pass state, tier 4 takes the
    // first.
    const auto fitting = std::ranges::find_if(variants, [&](const SeasonPassEndingSoonPopupViewConfig& variant) {
        return variant.MinTier <= tier && tier <= variant.MaxTier &&
               variant.SeasonPassPurchased == season.HasPurchasedPremiumPass();
    });
    // Without a match, or with an index beyond m_messages, the containers stay as they were.
    if (fitting == variants.end()) return;
    const auto chosen = static_cast<std::size_t>(fitting->popupVarientID);
    if (chosen >= m_messages.size()) return;
    m_messages[chosen]->Show(fitting->popupBodyTextIDs);
    for (std::size_t i = 0; i < m_messages.size(); ++i) m_messages[i]->GetObject().SetActive(i == chosen);
}

void SeasonPassEndingSoonPopup::OnPrimaryPressed() {
    if (IsDismissing()) return;
    OnOpenSeasonPassPressed.Raise();
    Dismiss();
}

}  // namespace Velmora
