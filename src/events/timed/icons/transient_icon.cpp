/*
 * Puts an icon's picture, plate and badge on screen, moves it between places and takes it away.
 * The plate is shared by texts, numbers and the countdown, so each way of writing on it first
 * deals with the timer. Closing runs once: the dismissal plays, listeners are told while the icon
 * still exists, and then the object is destroyed.
 */
#include "events/timed/icons/transient_icon.h"

#include "core/animation/coroutine_utils.h"
#include "ui/text/localisation_utils.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

REGISTER_COMPONENT(TransientIcon);

// --- its place

void TransientIcon::GlideTo(engine::Object& place) {
    // The panel calls this for all its icons after each removal; those already in the right place
    // return here, so a glide under way isn't started again.
    if (GetObject().Parent() == &place) return;
    GetObject().SetParent(&place, true);
    m_glide.Stop();
    m_glide = StartRoutine(CoroutineUtils::MoveTo(&GetObject(), {}, m_lerpToNewSlotTime), true);
}

void TransientIcon::Close() {
    // The flag is set and tested in one step, so a second call neither dismisses again nor raises
    // the event twice.
    if (std::exchange(m_isClosing, true)) return;
    Dismiss([this] {
        OnDestroyedEvent.Raise(*this);
        GetObject().Destroy();
    });
}

// --- what it says

void TransientIcon::ShowPicture(const engine::SpriteRef& picture) {
    if (picture) m_picture->SetSprite(picture);
}

void TransientIcon::ShowOverlay(const engine::SpriteRef& overlay) {
    m_overlay->GetObject().SetActive(overlay != nullptr);
    m_overlay->SetSprite(overlay);
}

UI::LocalisedText& TransientIcon::ClearPlate() {
    m_plate->SetActive(true);
    m_timer->ForceTimerText({});  // it would write over the text
    return *m_text;
}

void TransientIcon::ShowText(const std::string& key) { ClearPlate().SetKey(key); }

void TransientIcon::ShowNumber(int number) { ClearPlate().SetText(LocalisationUtils::GetLocalisedDouble(number)); }

void TransientIcon::ShowTimeUntil(const DateTime& end, const std::string& finishedKey) {
    m_plate->SetActive(true);
    m_timer->Setup(end, finishedKey);
}

void TransientIcon::HidePlate() { m_plate->SetActive(false); }

void TransientIcon::ShowCallToAction(bool isShown) { m_callToAction->SetActive(isShown); }

void TransientIcon::PlayIncrease(const engine::SpriteRef& picture, int amount, std::function<void()> onEnd) {
    m_increasePicture->SetSprite(picture);
    m_increaseText->SetText("+" + LocalisationUtils::GetLocalisedDouble(amount));
    m_increase->TriggerAnimation("Rise", std::move(onEnd));
}

void TransientIcon::OnPressed() {
    // Elsewhere they are only shown, to try them out.
    const WorldBuilderUIController* home = m_ui.Find();
    const bool isHomeFree = home && home->CurrentUIModeIsTopLevel();
    if (!m_isClosing && isHomeFree && m_popupManager->HasNoActivePopup()) OnElementSelectedEvent.Raise();
}

}  // namespace Velmora
