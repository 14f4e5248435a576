#pragma once

#include <memory>
#include <string>

#include "content/gates/content_availability.h"
#include "core/input/input_service.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "engine/ui/button.h"
#include "ui/meters/linear_progress_meter.h"
#include "ui/text/localised_text.h"

namespace Velmora::Content {

// What the player sees while he waits for content: how far it is, or what is wrong and what he can do about it.
// It lies over the scene, which hears no fingers and no keys meanwhile.
class KZRContentGateUI : public engine::Component {
public:
    // Raised at most every two seconds, and only while something is wrong.
    engine::Event<> OnRequestedRetry;
    engine::Event<> OnUserRequestedCancel;

    // None when its template is missing.
    static KZRContentGateUI* Create(bool allowsCancel);
    // Goes by itself.
    void End();
    // `isResolved`: it is known which packs are needed.
    void SetStatus(const AggregateAvailabilityStatus& status, bool isResolved);

    // What the player can do about it. Without a way out he can only try again.
    static std::string GetErrorMessageKey(const AggregateAvailabilityStatus& status, bool canPlayOn);

protected:
    void OnCreated() override;
    void Update() override;

private:
    static constexpr const char* k_template = "Prefabs/UI/Gating/ContentGateUICanvas1";
    static constexpr double k_retryCooldownSeconds = 2;

    // For the player's letter to those who made the game; five quick taps on the ferry show it.
    static constexpr int k_secretTaps = 5;
    static constexpr double k_secretTimeOut = 1;  // seconds between them
    static std::string DescribeErrors(const AggregateAvailabilityStatus& status);

    // What the buttons and the last clip call.
    void OnRetryButtonPressed();
    void OnCloseButtonPressed();
    void OnSecretButtonPressed();
    void Hide() { GetObject().Destroy(); }

    engine::Ref<engine::Object> m_progressDisplay, m_errorDisplay, m_closeButton;
    engine::Ref<UI::LinearProgressMeter> m_meter;
    engine::Ref<UI::LocalisedText> m_progressText, m_errorMessage, m_errorDetails;
    engine::Ref<engine::Button> m_retryButton;
    double m_nextRetry = 0;
    int m_secretTapCount = 0;
    double m_lastSecretTap = 0;
    std::unique_ptr<InputService> m_input;
    engine::Inject<UpdateController> m_updateController;
    DESCRIBE(KZRContentGateUI, (engine::Component), m_progressDisplay, m_errorDisplay, m_closeButton, m_meter,
             m_progressText, m_errorMessage, m_errorDetails, m_retryButton, OnRetryButtonPressed, OnCloseButtonPressed,
             OnSecretButtonPressed, Hide)
};

}  // namespace Velmora::Content
