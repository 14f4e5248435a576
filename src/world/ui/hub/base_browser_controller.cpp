/*
 * Runs a row of cards from its entrance to its exit. ShowView builds and measures the row, hides
 * the cards and starts PlayIntro, which sets changed cards back to their old look, brings all
 * cards in, plays the changes and only then gives input back. Cards with an id can change; those
 * without one just join the entrance and the exit.
 */
#include "world/ui/hub/base_browser_controller.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/layout.h"

namespace Velmora {

REGISTER_COMPONENT(BrowserEntryView);

// --- a card

void BrowserEntryView::Show() {
    GetObject().SetActive(true);
    // Animators begin anew with their objects.
    if (m_animatedComponent && !m_state.empty()) m_animatedComponent->SetAnimationState(m_state);
}

// Without a container animator it completes at once, so that whoever counts completions is not
// left waiting. onComplete must hold a function here.
void BrowserEntryView::Play(const std::string& trigger, std::function<void()> onComplete) {
    if (m_containerAnimatedComponent) m_containerAnimatedComponent->TriggerAnimation(trigger, std::move(onComplete));
    else onComplete();
}

void BrowserEntryView::ToState(const std::string& state, bool skipIntro, std::function<void()> onComplete) {
    // Kept even when nothing is animated, because PlayIntro sets looks on hidden cards and Show
    // has to bring them back.
    m_state = state;
    if (!m_animatedComponent) {
        if (onComplete) onComplete();
        return;
    }
    if (!skipIntro) return m_animatedComponent->TriggerAnimation(state, std::move(onComplete));
    m_animatedComponent->SetAnimationState(state);
    if (onComplete) onComplete();
}

// --- coming and going

void BaseBrowserController::ShowView(std::function<void()> onViewShown, const TabLaunchParameters& parameters) {
    m_focusedItem = parameters.focusedItem;
    m_audioDispatcher->Play(m_entrySound);
    if (m_animatedComponent) m_animatedComponent->TriggerAnimation("Intro");
    ConstructViews();
    CorrectLayout();
    for (const auto& [id, entry] : m_entries) entry->Hide();
    for (const Entry& entry : m_others) entry->Hide();
    StartRoutine(PlayIntro(std::move(onViewShown)));
}

engine::Routine BaseBrowserController::PlayIntro(std::function<void()> onViewShown) {
    SetIsInteractive(false);
    m_unseenStates = CacheUnseenProgress();
    std::string firstChanged;
    // With changes A to B and B to C the card by default starts at A, and ShowUnseenProgress later
    // plays B, then C. A card's list needs at least one change, since front() is read.
    for (const auto& [id, changes] : m_unseenStates) {
        const Entry* entry = m_entries.Find(id);
        if (!entry) continue;
        if (firstChanged.empty()) firstChanged = id;
        (*entry)->ToState(StateBefore(changes.front()), true);
    }
    if (!firstChanged.empty()) {
        // The changes count as seen already, so leaving before they have been played would lose
        // them.
        SetIsDismissable(false);
        m_focusedItem = firstChanged;
    }
    // A changed card comes before the item asked for, and that before the default.
    if (m_focusedItem.empty()) m_focusedItem = DefaultFocus();
    if (m_scrollable && m_entries.contains(m_focusedItem))
        m_scroll->SetNormalizedPosition({ScrollPositionOf(m_focusedItem), 0});
    co_await AnimateEntries(true);
    co_await ShowUnseenProgress();
    SetIsInteractive(true);
    SetIsDismissable(true);
    if (onViewShown) onViewShown();
}

void BaseBrowserController::DismissView(bool instant, std::function<void()> onViewDismissed) {
    if (!IsDismissable()) return;
    m_audioDispatcher->Play(m_exitSound);
    if (!instant) return StartRoutine(PlayOutro(std::move(onViewDismissed))), void();
    SetIsInteractive(false);
    GetObject().Destroy();
    if (onViewDismissed) onViewDismissed();
}

engine::Routine BaseBrowserController::PlayOutro(std::function<void()> onViewDismissed) {
    SetIsInteractive(false);
    co_await AnimateEntries(false);
    if (m_animatedComponent) co_await m_animatedComponent->TriggerAndWaitForAnimation("Exit");
    GetObject().Destroy();
    if (onViewDismissed) onViewDismissed();
}

void BaseBrowserController::SetInputEnabled(bool isEnabled) {
    if (m_scroll) m_scroll->SetScrollable(isEnabled && m_scrollable);
}

// All together.
engine::Routine BaseBrowserController::AnimateEntries(bool isEntering) {
    std::vector<Entry> all = m_others;
    for (const auto& [id, entry] : m_entries) all.push_back(entry);
    // Shared with the callbacks, which may come during the loop or frames later. It starts at the
    // full number, so a card that completes at once can't end the wait early: three cards count 3,
    // 2, 1, 0. An empty row is done at once.
    const auto left = std::make_shared<std::size_t>(all.size());
    for (const Entry& entry : all) {
        if (isEntering) entry->Show();
        std::function<void()> onComplete = [left] { --*left; };
        if (isEntering) entry->PlayEnterAnimation(std::move(onComplete));
        else entry->PlayExitAnimation(std::move(onComplete));
    }
    const auto untilAllAre = engine::Until([left] { return *left == 0; });
    co_await untilAllAre;
}

// --- what has changed

engine::Routine BaseBrowserController::ShowUnseenProgress() {
    const auto unseen = m_unseenStates;
    for (const auto& [id, changes] : unseen) {
        if (!m_entries.contains(id)) continue;
        co_await ScrollTo(id);
        co_await engine::Seconds(m_delayBeforeUnseenProgress);
        m_focusedItem = id;
        for (const BrowserDelta& change : changes) {
            co_await engine::UntilDone([&](auto done) { m_entries.at(id)->ToState(change.toState, false, done); });
        }
    }
}

// --- the row

void BaseBrowserController::AddEntry(const std::string& id, BrowserEntryView& entry) {
    if (id.empty()) m_others.emplace_back(&entry);
    else m_entries[id] = &entry;
}

void BaseBrowserController::ClearEntries() {
    for (const auto& [id, entry] : m_entries) entry->GetObject().Destroy();
    for (const Entry& entry : m_others) entry->GetObject().Destroy();
    m_entries.clear();
    m_others.clear();
}

void BaseBrowserController::CorrectLayout() {
    if (!m_scroll || !m_contentRoot) return;
    engine::Layouts::ArrangeNow(GetObject());
    const float room = m_scroll->GetObject().Size().x, needed = m_contentRoot->Size().x;
    m_scrollable = needed > room;
    m_scroll->SetScrollable(m_scrollable);
    // A short row rests where its pivot says.
    const float left = m_scrollable ? 0 : (room - needed) / 2;
    // A room of 1000 and a row of 600 with pivot 0.5 give left = 200 and x = 200 + 300 = 500.
    m_contentRoot->SetAnchoredPosition(
        {left + m_contentRoot->Place().pivot.x * needed, m_contentRoot->AnchoredPosition().y});
}

// Brings the card's middle to the middle of the room: with room 1000, width 3000 and a card at
// 1500 it is (1500 - 500) / 2000 = 0.5, and a card at 200 is clamped to 0. It needs a scrollable
// row, where width - room is above zero.
float BaseBrowserController::ScrollPositionOf(const std::string& id) const {
    const float room = m_scroll->GetObject().Size().x, width = m_contentRoot->Size().x;
    const float middle = m_entries.at(id)->GetObject().AnchoredPosition().x;
    return std::clamp((middle - room / 2) / (width - room), 0.0f, 1.0f);
}

engine::Routine BaseBrowserController::ScrollTo(std::string id) {
    if (!m_scrollable) co_return;
    const float target = ScrollPositionOf(id), way = m_scroll->NormalizedPosition().x - target;
    // left falls from 1 to 0 and scales what remains of the way. From 0.2 to 0.8 way is -0.6, so
    // where the curve gives 0.5 the row stands at 0.8 - 0.3 = 0.5.
    for (float left = 1; left > 0 && std::abs(way) > 0.001f; left -= engine::Time::Delta() * m_focusSpeedCoefficient) {
        m_scroll->SetNormalizedPosition({target + engine::Eased(m_focusMovementCurve, left) * way, 0});
        co_await engine::NextFrame();
    }
    // The loop stops short of the target, or doesn't run for a tiny way; this lands on it exactly.
    m_scroll->SetNormalizedPosition({target, 0});
}

}  // namespace Velmora
