#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "story/dialogue/script/scene_data.h"
#include "story/tutorials/guidance/guidance_canvas.h"
#include "ui/layout/tutorial_widgets.h"
#include "ui/text/localised_text.h"

namespace Velmora::Content {
class ContentAbstractionSystem;
}

namespace Velmora::Tutorial {

// Who gives advice, read once from Tutorial/TutorialCharacterList.
class TutorialDialogueCharacterLibrary {
public:
    const std::vector<DialogueSystem::CharacterInfo>& GetCharacters();
    std::vector<std::string> GetCharacterIds();

private:
    std::vector<DialogueSystem::CharacterInfo> m_charactersInfo;
};

// What slides in: somebody's face, and what he says.
class TutorialDialogueDisplay : public UI::ContainableUIComponent {
public:
    // Takes the place of the one before, who is destroyed.
    void SetCharacter(engine::Object* character);
    // A text that is ready as it is; an empty one changes nothing.
    void SetText(const std::string& text);
    // Follows the player's language.
    void SetLocalizedText(const std::string& key) { m_text->Populate(key); }
    // A small arrow says that the player is to tap.
    void AskForTap(bool asks) {
        if (m_tapArrow) m_tapArrow->SetActive(asks);
    }
    void RebuildLayoutToFitContainer() override;

private:
    engine::Ref<UI::LocalisedText> m_text;
    engine::Ref<engine::Object> m_tapArrow;
    engine::Ref<engine::Object> m_characterContainer;
    engine::Ref<engine::Object> m_character;
    DESCRIBE(TutorialDialogueDisplay, (UI::ContainableUIComponent), m_text, m_tapArrow, m_characterContainer)
};

// Has somebody of the inn slide in with a word of advice, at one of the nine places of the screen.
class TutorialDialogueController : public engine::Tracked, public engine::IDisposable {
public:
    explicit TutorialDialogueController(Content::ContentAbstractionSystem& cas);
    ~TutorialDialogueController() override { Dispose(); }
    void Dispose() override;

    void LoadTutorialCharacterDialogue(const std::string& characterID, const std::string& textKey,
                                       const std::string& position);
    void LoadTutorialCharacterDialogueWithPrelocalisedString(const std::string& characterID, const std::string& text,
                                                             const std::string& position);
    void Show(bool skipAnimation, std::function<void()> onComplete = {});
    void Dismiss(bool skipAnimation, std::function<void()> onComplete = {});
    // While the advice waits for a tap.
    void AskForTap(bool asks) {
        if (m_tutorialDisplay) m_tutorialDisplay->AskForTap(asks);
    }

private:
    bool Prepare(const std::string& characterID);
    void Place(const std::string& position);

    Content::ContentAbstractionSystem& m_cas;
    TutorialDialogueCharacterLibrary m_characterLibrary;
    std::unique_ptr<GuidanceCanvas> m_tutorialCanvas;  // made with the first prompt
    std::unique_ptr<UI::UIWidgetController> m_widgetController;
    engine::Ref<TutorialDialogueDisplay> m_tutorialDisplay;
    std::string m_cachedCharacterID;
};

}  // namespace Velmora::Tutorial
