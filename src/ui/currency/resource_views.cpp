/*
 * Shows a resource's countdown, its full text or its infinite sign, depending on the mode.
 * UpdateStatusLabel stores the mode and sets what stays fixed during it; Update watches for a
 * change of mode and refreshes the running time. Derived views supply the resource itself.
 */
#include "ui/currency/resource_views.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/scene.h"
#include "ui/text/localisation_utils.h"

namespace Velmora::UI {

REGISTER_COMPONENT(LivesView);
REGISTER_COMPONENT(EnergyView);

void ResourceView::Initialise() {
    Resource().OnInfiniteResourceTriggeredEvent.Add(this, &ResourceView::UpdateStatusLabel);
    LocalisationUtils::SubscribeLocaleChangedEvent(this, &ResourceView::UpdateStatusLabel);
    UpdateStatusLabel();
}

void ResourceView::SetCurrency(int newTotal) {
    CurrencyView::SetCurrency(newTotal);
    UpdateStatusLabel();
}

void ResourceView::UpdateStatusLabel() {
    m_mode = Resource().GetResourcesState();
    const bool isInfinite = m_mode == Mode::Infinite;
    if (m_infiniteSign) m_infiniteSign->SetActive(isInfinite);
    if (totalCurrencyLabel) totalCurrencyLabel->GetObject().SetActive(!isInfinite);
    // Update leaves the timer alone in these modes, so the text must be set here, also after a
    // change of language.
    if (m_mode == Mode::AtSoftMax || m_mode == Mode::AboveSoftMax)
        ShowTimer(LocalisationUtils::GetLocalisedTextFromKey(m_fullKey));
}

void ResourceView::Update() {
    // The mode can change just by time passing, without a new total or an event.
    if (Resource().GetResourcesState() != m_mode) UpdateStatusLabel();
    if (m_mode == Mode::AtSoftMax || m_mode == Mode::AboveSoftMax) return;
    const DateTime end =
        m_mode == Mode::Infinite ? Resource().GetEndTimeOfInfiniteResources() : Resource().GetTimeOfNextResourceAward();
    // Rounded up, so 0.2 seconds still show as 1; a moment already past shows 0 and not a negative
    // time.
    const auto seconds = std::max<std::int64_t>(0, std::llround(std::ceil(TotalSeconds(end - DateTime::UtcNow()))));
    ShowTimer(LocalisationUtils::GetLocalisedTimeFormat(std::chrono::seconds(seconds),
                                                        Core::Localisation::TimeFormatType::CompactMinuteSecond));
}

void ResourceView::ShowTimer(const std::string& text) {
    // Update comes here every frame, so the label is touched just when the text differs from the
    // last one.
    if (m_timerLabel && std::exchange(m_shownTime, text) != text) m_timerLabel->SetText(text);
}

void ResourceView::LaunchRefillPopup() {
    // Refuses while a popup is active, so a second press can't stack another.
    if (!m_popupManager || !m_popupManager->HasNoActivePopup()) return;
    m_audioDispatcher->Play("ui_select");
    const ExtendedPopupFactory<AbstractPopupController> factory(GetObject().GetScene().GetContainer(), m_refillPopup);
    AbstractPopupController* popup = factory.Create();
    // Checked before the button is switched off, since without a popup nothing would switch it on
    // again.
    if (!popup) return;
    popup->SetLaunchContext("launch_via_top_menu");
    if (m_addButton) m_addButton->SetInteractable(false);
    // Added before the popup is queued, so that its closing can't be missed.
    popup->OnPopupClosed.Add(this, [this] {
        if (m_addButton) m_addButton->SetInteractable(true);
    });
    m_popupManager->EnqueuePopup(*popup);
}

}  // namespace Velmora::UI
