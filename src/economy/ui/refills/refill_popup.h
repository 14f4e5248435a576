#pragma once

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "core/popups/popup_manager.h"
#include "economy/resources/cumulative_resource_controller.h"
#include "engine/ui/button.h"
#include "ui/controls/checkout.h"
#include "ui/layout/ui_alignment_controller.h"
#include "ui/popups/cross_feature_panel.h"

namespace Velmora {

// Where else the player can go while he waits for hearts or energy. Scenes that lead somewhere bind it.
class IWaitingPastime {
public:
    virtual ~IWaitingPastime() = default;
    // What the panel beside the popup says; none while there is nothing to do.
    virtual const UI::CrossFeaturePanelModel* FindPastime(const std::string& missingItem) const = 0;
    // After the popup has closed.
    virtual void GoToPastime(const std::string& missingItem) = 0;
};

// Says how much the player has of something that comes back with time, when the next one comes and what else there is
// to do meanwhile, and sells a refill for coins. It keeps up with what happens while it is open.
class RefillPopup : public AbstractPopupController {
public:
    using Mode = CumulativeResourceController::ResourceMode;
    enum class StateTransitionRule { REFRESH_POP, CLOSE_POPUP };

    // What becomes of the popup when the player's supply changes meanwhile; it shows the new state without a rule.
    void AddTransitionRule(Mode previous, Mode next, StateTransitionRule rule) {
        m_transitionRules[{previous, next}] = rule;
    }
    // For those who open it because something is missing: it closes as soon as there is enough.
    void CloseWhenRefilled();
    // The player goes elsewhere meanwhile; the popup has closed.
    engine::Event<> OnCrossFeatureActionEvent;
    bool GoingToCrossFeature() const { return m_crossFeaturePanelActionSelected; }
    // The player has got a refill.
    bool WasRefilled() const { return m_wasRefilled; }

    void Launch() override;
    void OnRefillPressed();
    void OnCrossFeatureSelected();

protected:
    virtual CumulativeResourceController& Resource() const = 0;
    // Pictures of how many there are; between two numbers while they count up.
    virtual void ShowAmount(float amount) = 0;
    // How a refill stands in the player's accounts.
    virtual ItemInformation BoughtRefill(int amount) const = 0;
    // For those who know another way to get some.
    virtual void OfferMore() {}
    bool IsSomethingMissing() const { return IsWaiting(m_mode); }

    int Amount() const { return Resource().TryGetItemQuantityForResource().value_or(0); }
    // Shows what has come in since there were so many, and closes.
    void Celebrate(int before);
    void PlayRefillSound() const { PlaySound(m_refillSoundKey); }

    void Update() override;

private:
    // What it says while the player has that much.
    struct Texts {
        std::string title;
        std::string text;  // with {{TIME}} where something is waited for
        DESCRIBE(Texts, (), title, text)
    };

    const Texts& TextsFor(Mode mode) const;
    static bool IsWaiting(Mode mode) { return mode == Mode::Empty || mode == Mode::BelowMax; }
    void ShowMode();
    void ShowTime();
    void ShowPastime();
    engine::Routine CelebrateRefill(int before, int after);

    Texts m_empty, m_belowMax, m_full, m_aboveMax, m_unlimited;
    std::string m_refillSoundKey;
    float m_countUpSeconds = 0.6f;
    float m_postCompleteDelay = 0.5f;
    engine::Ref<UI::LocalisedText> m_titleText;
    engine::Ref<UI::LocalisedText> m_statusText;
    engine::Ref<engine::Object> m_purse;
    std::vector<engine::Ref<engine::Object>> m_refillParts;  // while something is missing
    engine::Ref<engine::Object> m_okButton;                  // otherwise
    engine::Ref<UI::CrossFeaturePanel> m_crossFeaturePanel;
    engine::Ref<UI::UIAlignmentController> m_alignmentController;  // of popup and panel together

    Mode m_mode = Mode::Empty;
    std::map<std::pair<Mode, Mode>, StateTransitionRule> m_transitionRules;
    bool m_wasRefilled = false;
    bool m_isPastimeShown = false;
    bool m_crossFeaturePanelActionSelected = false;
    int m_shownAmount = -1;
    std::int64_t m_shownSeconds = -1;
    engine::Inject<IWaitingPastime> m_pastime;
    DESCRIBE(RefillPopup, (AbstractPopupController), m_empty, m_belowMax, m_full, m_aboveMax, m_unlimited,
             m_refillSoundKey, m_countUpSeconds, m_postCompleteDelay, m_titleText, m_statusText, m_purse, m_refillParts,
             m_okButton, m_crossFeaturePanel, m_alignmentController, OnRefillPressed)
};

}  // namespace Velmora
