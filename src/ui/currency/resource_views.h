#pragma once

#include <string>
#include <vector>

#include "core/popups/popup_manager.h"
#include "economy/resources/cumulative_resource_controller.h"
#include "engine/ui/button.h"
#include "ui/currency/currency_view.h"

namespace Velmora::UI {

// A counter of something that comes back with time: tells when the next one comes, or how long it is unlimited. Its
// button opens the popup that knows more.
class ResourceView : public CurrencyView {
public:
    void SetCurrency(int newTotal) override;
    void LaunchRefillPopup();

protected:
    void Initialise() override;
    void Update() override;
    virtual CumulativeResourceController& Resource() const = 0;

private:
    using Mode = CumulativeResourceController::ResourceMode;

    void UpdateStatusLabel();
    void ShowTimer(const std::string& text);

    engine::Ref<LocalisedText> m_timerLabel;
    engine::Ref<engine::Object> m_infiniteSign;  // in the place of the number
    engine::Ref<engine::Button> m_addButton;
    std::string m_refillPopup;  // a template's path
    std::string m_fullKey;
    Mode m_mode = Mode::AtSoftMax;
    std::string m_shownTime;
    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    DESCRIBE(ResourceView, (CurrencyView), m_timerLabel, m_infiniteSign, m_addButton, m_refillPopup, m_fullKey,
             LaunchRefillPopup)
};

class LivesView : public ResourceView {
protected:
    CumulativeResourceController& Resource() const override { return *m_livesController; }

private:
    engine::Inject<PlayerLivesController> m_livesController;
    DESCRIBE(LivesView, (ResourceView))
};

class EnergyView : public ResourceView {
protected:
    CumulativeResourceController& Resource() const override { return *m_energyController; }

private:
    engine::Inject<EnergyController> m_energyController;
    DESCRIBE(EnergyView, (ResourceView))
};

}  // namespace Velmora::UI
