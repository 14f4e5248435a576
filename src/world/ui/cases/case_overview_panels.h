#pragma once

#include "content/asset_resolution.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "hidden_object/levels/hog_level_library.h"
#include "progression/prerequisites_service.h"
#include "ui/controls/slider_controller.h"
#include "ui/text/localised_text.h"
#include "world/ui/cases/case_overview_popup.h"

namespace Velmora {

// The case's number and name, and how much of its story is told.
class CaseOverviewTitleSubPanelController : public CaseOverviewSubPanelController {
public:
    void Initialize(CaseOverviewPopup& overview) override;

private:
    engine::Ref<UI::LocalisedText> m_caseNumber;
    engine::Ref<UI::LocalisedText> m_caseTitle;
    engine::Ref<UI::SliderController> m_progress;
    DESCRIBE(CaseOverviewTitleSubPanelController, (CaseOverviewSubPanelController), m_caseNumber, m_caseTitle,
             m_progress)
};

// The place that the case restores, as it looks now. Its button leads there.
class CaseOverviewRestorationSubPanelController : public CaseOverviewSubPanelController {
public:
    void Initialize(CaseOverviewPopup& overview) override;
    void OnButtonPressed() {
        if (m_overview) m_overview->GoToPlot(Case().Data.RestorationPlotID);  // testers open it without a case
    }

private:
    engine::Ref<UI::SliderController> m_progress;
    engine::Ref<engine::Image> m_plotThumbnail;
    engine::Ref<engine::Object> m_editButton;
    engine::Inject<PlotThumbnailProvider> m_plotThumbnailProvider;
    DESCRIBE(CaseOverviewRestorationSubPanelController, (CaseOverviewSubPanelController), m_progress, m_plotThumbnail,
             m_editButton, OnButtonPressed)
};

// The way to one hidden-object scene of a case.
class CaseOverviewHOGButton : public engine::Component {
public:
    engine::Event<const std::string&> Pressed;
    void Initialize(const std::string& sceneID);
    void OnPressed() { Pressed.Raise(m_sceneID); }

private:
    engine::Ref<engine::Image> m_thumbnailImage;
    std::string m_sceneID;
    engine::Inject<HiddenObject::HOGLevelLibrary> m_levels;
    engine::Inject<Content::ResolvedAssetProvider> m_assetProvider;
    DESCRIBE(CaseOverviewHOGButton, (engine::Component), m_thumbnailImage, OnPressed)
};

// The hidden-object scenes of a case: a place for each, and a button where it can be played again.
class CaseOverviewHOGSubPanelController : public CaseOverviewSubPanelController {
public:
    void Initialize(CaseOverviewPopup& overview) override;

private:
    bool IsHogReplayFeatureUnlocked() const;

    std::vector<engine::Ref<engine::Object>> m_buttonContainers;
    std::vector<engine::Ref<CaseOverviewHOGButton>> m_buttons;  // one for each place
    engine::Ref<UI::SliderController> m_progress;
    engine::Inject<GlobalRemoteSettingsProvider> m_gameSettings;
    engine::Inject<KZRPrerequisitesService> m_prerequisitesService;
    DESCRIBE(CaseOverviewHOGSubPanelController, (CaseOverviewSubPanelController), m_buttonContainers, m_buttons,
             m_progress)
};

}  // namespace Velmora
