/*
 * Fills three parts of an opened case: its title, the place it restores and its hidden-object
 * scenes. Each panel is initialized with the popup and reads the case through it, taking progress
 * and unlock states from the shown frame, so the popup has to update that frame first. Taps on
 * scene buttons travel back through the popup, which does the actual leaving.
 */
#include "world/ui/cases/case_overview_panels.h"

#include "hidden_object/settings/hog_settings_model.h"
#include "world/view/plot_thumbnail_provider.h"

namespace Velmora {

REGISTER_COMPONENT(CaseOverviewTitleSubPanelController);
REGISTER_COMPONENT(CaseOverviewRestorationSubPanelController);
REGISTER_COMPONENT(CaseOverviewHOGSubPanelController);
REGISTER_COMPONENT(CaseOverviewHOGButton);

void CaseOverviewTitleSubPanelController::Initialize(CaseOverviewPopup& overview) {
    // The base call stores the popup, and Case() goes through it, so it has to come before the
    // first use of Case().
    CaseOverviewSubPanelController::Initialize(overview);
    if (m_caseNumber) m_caseNumber->Populate("T[CASE_NUMBER]", {{{"CASE", std::to_string(Case().Index + 1)}}});
    if (m_caseTitle) m_caseTitle->SetKey(Case().Data.Name);
    if (m_progress) m_progress->SetValue(Case().Shown().NarrativeProgress);
}

void CaseOverviewRestorationSubPanelController::Initialize(CaseOverviewPopup& overview) {
    CaseOverviewSubPanelController::Initialize(overview);
    // A case without a plot hides the whole panel, and the return below then keeps an empty ID
    // from reaching the thumbnail provider.
    GetObject().SetActive(!Case().Data.RestorationPlotID.empty());
    if (Case().Data.RestorationPlotID.empty()) return;
    if (m_progress) m_progress->SetValue(Case().Shown().RestorationProgress);
    if (m_editButton) m_editButton->SetActive(Case().Shown().RestorationEditEnabled);
    if (!m_plotThumbnail) return;
    // The callback holds a checked reference to the image instead of this panel, since the picture
    // may arrive after the popup is gone.
    const engine::Ref<engine::Image> image = m_plotThumbnail;
    m_plotThumbnailProvider->CaptureSnap(Case().Data.RestorationPlotID, image->GetObject().Size(),
                                         [image](const engine::SpriteRef& picture) {
                                             if (image && picture) image->SetSprite(picture);
                                         });
}

void CaseOverviewHOGButton::Initialize(const std::string& sceneID) {
    m_sceneID = sceneID;
    // The picture comes from the scene's first task. Without a level, a task or a picture the
    // image stays as it was, but the button still works because the ID is already stored.
    const HiddenObject::HOGLevelDescription* level = m_levels->GetLevelDescription(sceneID);
    if (!level || level->taskIds.empty() || !m_thumbnailImage) return;
    const auto picture =
        m_assetProvider->TryGetResolvedAsset<engine::SpriteRef>(level->taskIds.front(), "replayThumbnail");
    if (picture && *picture) m_thumbnailImage->SetSprite(*picture);
}

void CaseOverviewHOGSubPanelController::Initialize(CaseOverviewPopup& overview) {
    CaseOverviewSubPanelController::Initialize(overview);
    const std::vector<std::string>& scenes = Case().Data.HiddenObjectMasterySceneIDs;
    GetObject().SetActive(!scenes.empty());
    const bool isUnlocked = IsHogReplayFeatureUnlocked();
    // The containers set the limit: with three containers and two scenes the third is hidden, and
    // a fourth scene would get no place.
    for (std::size_t i = 0; i < m_buttonContainers.size(); ++i) {
        m_buttonContainers[i]->SetActive(i < scenes.size());
        if (i >= scenes.size() || i >= m_buttons.size()) continue;
        const ReplayState* state = Case().Shown().HiddenObjectSceneState.Find(scenes[i]);
        // A scene with no recorded state counts as not playable. The comparison relies on the
        // order of ReplayState: Unlocked and whatever follows it can be played.
        const bool isPlayable = isUnlocked && state && *state >= ReplayState::Unlocked;
        m_buttons[i]->GetObject().SetActive(isPlayable);
        if (!isPlayable) continue;
        m_buttons[i]->Initialize(scenes[i]);
        m_buttons[i]->Pressed.Add(this, [this](const std::string& scene) { m_overview->GoToHiddenObjectScene(scene); });
    }
    if (m_progress) m_progress->SetValue(Case().Shown().HiddenObjectMasteryProgress);
}

bool CaseOverviewHOGSubPanelController::IsHogReplayFeatureUnlocked() const {
    const auto settings = m_gameSettings->GetDataModelCopy<HiddenObject::HOGSettingsModel>();
    // Without settings there is nothing to require, so replay counts as unlocked.
    return !settings || m_prerequisitesService->AreAllPrerequisitesMet(settings->UnlockPrerequisites);
}

}  // namespace Velmora
