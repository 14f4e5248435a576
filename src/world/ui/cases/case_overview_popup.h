#pragma once

#include "core/popups/abstract_popup_controller.h"
#include "engine/ui/image.h"
#include "world/cases/aggregated_case_data.h"

namespace Velmora {

class CaseBrowserViewController;
class CaseOverviewPopup;
class GameDataModelProvider;
class PlotThumbnailProvider;
class WorldBuilderUIController;

// One part of an opened case.
class CaseOverviewSubPanelController : public engine::Component {
public:
    virtual void Initialize(CaseOverviewPopup& overview) { m_overview = &overview; }

protected:
    AggregatedCaseData& Case() const;

    engine::Ref<CaseOverviewPopup> m_overview;
    DESCRIBE(CaseOverviewSubPanelController, (engine::Component))
};

// A picture of a clue, large. Any tap puts it away.
class CaseOverviewModalImageView : public engine::Component {
public:
    void Initialize(const engine::SpriteRef& picture, float scale, float rotation);
    void OnCloseButtonPressed();
    // What its clip calls.
    void AnimatorDismissAnimationComplete();

private:
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::Animator> m_animator;
    bool m_dismissing = false;
    DESCRIBE(CaseOverviewModalImageView, (engine::Component), m_image, m_animator, OnCloseButtonPressed,
             AnimatorDismissAnimationComplete)
};

// An opened case: what was found out, the place that it restores, and the hidden-object scenes that belong to it.
// Whoever has opened it has seen everything.
class CaseOverviewPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/CaseOverviewPopup";

    void Setup(AggregatedCaseData& caseData, CaseBrowserViewController& browser);
    AggregatedCaseData& Case() const { return *m_case; }
    // First the large picture goes, then the popup.
    void OnBackButtonPressed() override;
    std::string TryGetReasonForPopup() const override { return "task_list"; }

    // --- for its parts
    void ViewImage(const std::string& picture, float scale, float rotation);
    // One recording at a time: another one stops it, and its own end calls back.
    bool RequestStartAudio(const std::string& audioID, std::function<void()> onFinished);
    bool RequestStopAudio(const std::string& audioID);
    // Both close the hub and go there.
    void GoToHiddenObjectScene(const std::string& sceneID);
    void GoToPlot(const std::string& plotID);

protected:
    void Update() override;
    void OnDestroying() override;

private:
    void LeaveFor(std::function<void()> go);

    std::vector<engine::Ref<CaseOverviewSubPanelController>> m_subPanelControllers;  // in the order of their making
    engine::Ref<CaseOverviewModalImageView> m_modalImageView;
    AggregatedCaseData* m_case = nullptr;  // the service's, which outlives the scene
    engine::Ref<CaseBrowserViewController> m_browser;
    std::string m_playingAudioID;
    std::function<void()> m_onAudioFinished;
    engine::Inject<WorldBuilderUIController> m_ui;
    engine::Inject<GameDataModelProvider> m_dataModels;
    DESCRIBE(CaseOverviewPopup, (AbstractPopupController), m_subPanelControllers, m_modalImageView)
};

}  // namespace Velmora
