/*
 * Shows the status that it is handed and reports what the player presses; it downloads nothing
 * itself. SetStatus switches between the progress and the error display, so that just one of them
 * is active. The back key takes the same way as the close button. End cuts the listeners and the
 * input before it starts the closing animation, and the object lives on until Hide destroys it.
 */
#include "content/gates/kzr_content_gate_ui.h"

#include "engine/animation/animator.h"
#include "engine/base/frame_time.h"
#include "engine/scene/template.h"

namespace Velmora::Content {

REGISTER_COMPONENT(KZRContentGateUI);

namespace {

const char* ProgressMessageKey(const AggregateAvailabilityStatus& status, bool isResolved) {
    // Asked first, because without known packs the status has none to judge by.
    if (!isResolved) return "I[DOWNLOADING_CONTENT_BAR_MANIFEST]";
    if (status.WorstState() == AvailabilityState::GatheringInformation) return "I[DOWNLOADING_CONTENT_BAR_INITIALISE]";
    return status.Progress() >= 1 ? "I[DOWNLOADING_CONTENT_BAR_INSTALLATION]" : "I[DOWNLOADING_CONTENT]";
}

// Called in every frame.
void Say(UI::LocalisedText& text, const std::string& key) {
    if (text.Key() != key) text.SetKey(key);
}

}  // namespace

KZRContentGateUI* KZRContentGateUI::Create(bool allowsCancel) {
    auto* ui = engine::Instantiate<KZRContentGateUI>(k_template);
    // An inactive button shuts out the back key as well, since OnCloseButtonPressed looks at it.
    if (ui && ui->m_closeButton) ui->m_closeButton->SetActive(allowsCancel);
    return ui;
}

void KZRContentGateUI::OnCreated() {
    m_input = std::make_unique<InputService>(*m_updateController);
    m_input->OnBackButtonPressedEvent.Add(this, &KZRContentGateUI::OnCloseButtonPressed);
}

void KZRContentGateUI::End() {
    // The object is still there while the animation runs; a late press then reaches nobody.
    OnRequestedRetry.Clear();
    OnUserRequestedCancel.Clear();
    m_input.reset();
    Get<engine::Animator>()->SetTrigger("Exit");
}

void KZRContentGateUI::SetStatus(const AggregateAvailabilityStatus& status, bool isResolved) {
    const bool hasError = status.HasError();
    m_errorDisplay->SetActive(hasError);
    m_progressDisplay->SetActive(!hasError);
    // The count outlasts the error, so the details come back with the next one, unless a slow tap
    // has set it back to 1.
    m_errorDetails->GetObject().SetActive(hasError && m_secretTapCount >= k_secretTaps);
    if (m_errorDetails->GetObject().IsActive()) m_errorDetails->SetText(DescribeErrors(status));
    if (hasError) return Say(*m_errorMessage, GetErrorMessageKey(status, m_closeButton->IsActive()));
    m_meter->SetProgress(isResolved ? status.Progress() : 0);
    Say(*m_progressText, ProgressMessageKey(status, isResolved));
}

// The gravest first.
std::string KZRContentGateUI::GetErrorMessageKey(const AggregateAvailabilityStatus& status, bool canPlayOn) {
    using ErrorType = DLCFile::ErrorType;
    // These go before room and connection: a pack that failed verification on a full disk gives
    // the message about the server, not the one about storage.
    const bool isHopeless = status.CatalogState == CatalogAvailabilityState::Retrying ||
                            status.HasErrorOfType(ErrorType::MissingFiles) ||
                            status.HasErrorOfType(ErrorType::VerificationFailure);
    if (isHopeless && canPlayOn) return "I[DOWNLOADING_CONTENT_ERROR_SERVER_SERIOUS]";
    if (isHopeless) return "I[DOWNLOADING_CONTENT_ERROR_SERVER]";
    if (!status.HasRoom()) return "I[DOWNLOADING_CONTENT_ERROR_LOW_STORAGE]";
    if (!status.HasConnection) return "I[DOWNLOADING_CONTENT_ERROR_NO_CONNECTION]";
    return "I[DOWNLOADING_CONTENT_ERROR_SERVER]";
}

std::string KZRContentGateUI::DescribeErrors(const AggregateAvailabilityStatus& status) {
    std::string text = fmt::format("{}: {}", status.CatalogManifestKey, engine::EnumName(status.CatalogState));
    for (const auto& [pack, state] : status.Packs) {
        if (state.State != AvailabilityState::Available)
            text += fmt::format("\n{}: {}, {}", pack, engine::EnumName(state.State), engine::EnumName(state.Error));
    }
    return text;
}

void KZRContentGateUI::Update() { m_retryButton->SetInteractable(engine::Time::RealNow() >= m_nextRetry); }

void KZRContentGateUI::OnRetryButtonPressed() {
    // Update disables the button only once a frame, so a second press could still come through
    // before that. After a press at 10 seconds the next one counts from 12.
    if (engine::Time::RealNow() < m_nextRetry) return;
    m_nextRetry = engine::Time::RealNow() + k_retryCooldownSeconds;
    OnRequestedRetry();
}

void KZRContentGateUI::OnSecretButtonPressed() {
    const double now = engine::Time::RealNow();
    // The time runs from the last tap, not from the first: taps at 5.0, 5.6 and 6.9 seconds count
    // 1, 2 and then 1 again.
    const bool isInTime = now - std::exchange(m_lastSecretTap, now) < k_secretTimeOut;
    m_secretTapCount = isInTime ? m_secretTapCount + 1 : 1;
}

void KZRContentGateUI::OnCloseButtonPressed() {
    if (m_closeButton->IsActive()) OnUserRequestedCancel();
}

}  // namespace Velmora::Content
