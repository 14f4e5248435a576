#pragma once

#include "content/asset_resolution.h"
#include "engine/ui/image.h"
#include "hidden_object/hidden_object_progress_models.h"
#include "hidden_object/levels/hog_level_library.h"
#include "hidden_object/ui/mastery_panel.h"
#include "ui/text/localised_text.h"
#include "world/ui/hub/base_browser_controller.h"

namespace Velmora {

// A hidden-object scene as a card of the replay list: what it is called, how far it is mastered, and what the next
// replay costs. Scenes that the story has not reached are dark.
// Its face has a look for each ReplayState, and "Clean" for a scene that is about to be mastered.
class HOGListViewEntry : public BrowserEntryView {
public:
    engine::Event<const std::string& /* level */> LaunchLevelEvent;
    engine::Event<const std::string& /* level */> ShowMasteryProgressEvent;

    // Without it the card stands for all that is still to come.
    void Setup(const HiddenObject::HOGLevelDescription& level, const HiddenObjectLevelProgressModel& progress,
               int price);
    void ToState(const std::string& state, bool skipIntro, std::function<void()> onComplete = {}) override;
    engine::Object* EnergyIcon() const { return m_energyIcon; }

    // --- what the player presses
    void TriggerLaunch() { LaunchLevelEvent.Raise(m_levelId); }
    void TriggerMasteryProgress() { ShowMasteryProgressEvent.Raise(m_levelId); }

protected:
    // Its title and picture. What can't be found leaves the card as its template has it.
    virtual void ResolveAssets(const HiddenObject::HOGLevelDescription& level);
    // Which part of the story brings it.
    virtual std::string GetRevealedStateName() const;
    void ShowThumbnail(const engine::SpriteRef& picture);

private:
    void UpdateTexts(const std::string& state);

    engine::Ref<engine::Image> m_thumbnail;
    engine::Ref<UI::LocalisedText> m_levelName;
    engine::Ref<UI::LocalisedText> m_stateName;
    engine::Ref<UI::LocalisedText> m_statusText;
    engine::Ref<HiddenObject::MasteryPanel> m_masteryPanel;
    engine::Ref<engine::Object> m_energyIcon;
    engine::Ref<engine::Label> m_priceText;

    std::string m_levelId;
    std::string m_levelKey;                        // of its title
    int m_unlockEpisode = 0, m_unlockChapter = 0;  // counted from 1
    engine::Inject<Content::ResolvedAssetProvider> m_assetProvider;
    DESCRIBE(HOGListViewEntry, (BrowserEntryView), m_thumbnail, m_levelName, m_stateName, m_statusText, m_masteryPanel,
             m_energyIcon, m_priceText, TriggerLaunch, TriggerMasteryProgress)
};

}  // namespace Velmora
