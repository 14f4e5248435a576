/*
 * The button draws itself from a state that it shares with its owner and doesn't copy. Refresh
 * works out which parts are visible, Update keeps the time of an unlimited boost running, and
 * ButtonPressed either raises an event or flips Selected in the shared state. SetState must come
 * before Refresh, which doesn't check for a missing state as the other two do.
 */
#include "match3/flow/pre_game_boost_button.h"

#include "engine/base/resources.h"
#include "ui/items/boosts_icon_set.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(PreGameBoostButton);

namespace {

void Show(const engine::Ref<engine::Object>& part, bool isShown) {
    if (part) part->SetActive(isShown);
}

}  // namespace

void PreGameBoostButton::SetState(PreGameBoostsStateInfo& state) {
    m_lastState = &state;
    Refresh();
}

void PreGameBoostButton::Refresh() {
    const PreGameBoostsStateInfo& state = *m_lastState;
    // These three decide nearly everything below. An open, counted boost with an Amount of 3 shows
    // its number, or the selected icon once it is chosen; with 0 it shows the add icon. Locked and
    // not chosen, 3 gives the left lock beside a dimmed number, and 0 the right lock alone.
    const bool isLocked = state.IsLocked(), isCounted = !state.IsUnlimited, hasSome = state.Amount >= 1;
    const auto icons = engine::Resources::Record<UI::BoostsIconSet>(UI::BoostsIconSet::k_path);
    if (m_iconImage)
        m_iconImage->SetSprite(isLocked ? icons->GetDisabledIcon(state.Id) : icons->GetActiveIcon(state.Id));
    Show(m_highlightedBack, !isLocked && (state.Selected || state.IsUnlimited));
    // The number keeps its place, and the lock gives way to it.
    Show(m_leftLockIcon, isLocked && isCounted && hasSome);
    Show(m_rightLockIcon, isLocked && isCounted && !hasSome);
    Show(m_pauseIcon, isLocked && !isCounted);
    Show(m_addIcon, !isLocked && isCounted && !hasSome);
    Show(m_selectedIcon, !isLocked && isCounted && state.Selected);
    Show(m_amount, isCounted && hasSome && !state.Selected);
    // Called with false as well, so that unlocking takes the dimming away again.
    DimAmount(isLocked);
    if (m_amountText) m_amountText->SetText(std::to_string(state.Amount));
    Show(m_timerRoot, state.IsUnlimited);
    // A locked boost shows its full Duration, which stands still. Once it is unlocked, Update
    // shows what is left until EndTime.
    if (state.IsUnlimited && isLocked) ShowTime(state.Duration);
}

// What can't be used yet doesn't call for attention.
void PreGameBoostButton::DimAmount(bool isDimmed) const {
    if (!m_amount) return;
    for (engine::Drawable* part : m_amount->GetAll<engine::Drawable>()) part->SetDimmed(isDimmed);
}

void PreGameBoostButton::Update() {
    if (!m_lastState || !m_lastState->IsUnlimited || m_lastState->IsLocked()) return;
    const TimeSpan left = m_lastState->EndTime - m_timeService->UtcNow();
    // After the end the last time shown stays until the state is refreshed.
    if (left >= TimeSpan::zero()) ShowTime(left);
}

void PreGameBoostButton::ShowTime(TimeSpan left) {
    const auto seconds = std::chrono::duration_cast<std::chrono::seconds>(left).count();
    // Runs each frame, but sets the text only when the whole second has changed.
    if (!m_timerText || std::exchange(m_shownSeconds, seconds) == seconds) return;
    // Minutes aren't split into hours: 3725 seconds give 62:05.
    m_timerText->SetText(fmt::format("{:02}:{:02}", seconds / 60, seconds % 60));
}

void PreGameBoostButton::ButtonPressed() {
    if (!m_lastState) return;
    PreGameBoostsStateInfo& state = *m_lastState;
    // The order matters: a locked boost gives its reason even when it is unlimited or used up, and
    // only an open, counted one with something left gets as far as the toggle.
    if (state.IsLocked()) {
        m_audioDispatcher->Play("pregameBoost_locked");
        return OnHintPress.Raise(state.LevelLocked ? "I[BOOST_LOCKED]" : "I[BOOST_PAUSED]");
    }
    if (state.IsUnlimited) return OnHintPress.Raise("I[BOOST_ACTIVE]");
    if (state.Amount < 1) {
        m_audioDispatcher->Play("ui_select");
        return OnBuyPress.Raise(state.Id);
    }
    state.Selected = !state.Selected;
    Refresh();
    m_audioDispatcher->Play(state.Selected ? "pregameBoost_activate" : "pregameBoost_deactivate");
}

}  // namespace Velmora::MatchThree
