#pragma once

#include "ui/meters/linear_progress_meter.h"
#include "ui/text/localised_text.h"
#include "world/cases/aggregated_case_data.h"
#include "world/ui/call_to_action/abstract_call_to_action_controller.h"
#include "world/ui/hub/base_browser_controller.h"

namespace Velmora {

class CaseBrowserViewController;

// The badge on a case: its clues tell more than when the player looked last.
class CaseViewCTAController : public AbstractCallToActionController {
public:
    void Init(const AggregatedCaseData& caseData) { m_caseData = &caseData; }

protected:
    bool NewIconEnabled() const override { return m_newIconOverrideState && m_caseData && m_caseData->HasNewClues(); }

private:
    const AggregatedCaseData* m_caseData = nullptr;  // the service's, which outlives the scene
    DESCRIBE(CaseViewCTAController, (AbstractCallToActionController))
};

// A case as a card: its picture and name, and how far it is. A tap opens it.
class CaseView : public BrowserEntryView {
public:
    // What its animator can show.
    enum class States { Hidden, ComingSoon, Revealed, Unlocked, Completed, Claimed, Clean };
    DESCRIBE_NESTED_ENUM(States, Hidden, ComingSoon, Revealed, Unlocked, Completed, Claimed, Clean)
    static States ToViewState(const AggregatedCaseData& caseData, bool usePending);

    void Setup(AggregatedCaseData& caseData, CaseBrowserViewController& browser);
    // The case that the player is at.
    void SetIsCurrent(bool isCurrent);
    void Refresh();
    void Show() override;
    void OnOpenPressed();

private:
    void UpdateProgressMeters();

    engine::Ref<engine::Image> m_caseThumbnail;
    engine::Ref<engine::Image> m_cardFrame;
    engine::SpriteRef m_defaultSprite, m_currentActiveSprite;
    engine::Ref<UI::LocalisedText> m_caseNumberText;
    engine::Ref<UI::LocalisedText> m_caseNameText;
    engine::Ref<UI::LocalisedText> m_statusText;  // which case opens this one
    engine::Ref<UI::LinearProgressMeter> m_caseProgress;
    engine::Ref<UI::LinearProgressMeter> m_wbProgress, m_hogProgress;  // the place to restore, the scenes to master
    engine::Ref<CaseViewCTAController> m_CTAController;
    engine::Ref<CaseBrowserViewController> m_caseBrowser;
    AggregatedCaseData* m_caseData = nullptr;  // the service's, which outlives the scene
    DESCRIBE(CaseView, (BrowserEntryView), m_caseThumbnail, m_cardFrame, m_defaultSprite, m_currentActiveSprite,
             m_caseNumberText, m_caseNameText, m_statusText, m_caseProgress, m_wbProgress, m_hogProgress,
             m_CTAController, OnOpenPressed)
};

}  // namespace Velmora
