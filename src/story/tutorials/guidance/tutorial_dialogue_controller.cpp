/*
 * Lets a character slide in with a line of advice. Loading a dialogue runs Prepare, which creates
 * the canvas, the widget controller, the display and the character as far as they are needed, then
 * sets the text and hands the display to the widget controller through Place. Show and Dismiss
 * afterwards move that widget and switch the canvas on and off. The display and its character are
 * kept between dialogues, and a change of scene dismisses without animation.
 */
#include "story/tutorials/guidance/tutorial_dialogue_controller.h"

#include <algorithm>

#include "content/content_abstraction_system.h"
#include "core/utils/log_utils.h"
#include "engine/base/resources.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"

namespace Velmora::Tutorial {

REGISTER_COMPONENT(TutorialDialogueDisplay);

const std::vector<DialogueSystem::CharacterInfo>& TutorialDialogueCharacterLibrary::GetCharacters() {
    constexpr const char* k_path = "Tutorial/TutorialCharacterList";
    // An empty list counts as not read yet, so while nothing has been loaded each call looks for
    // the resource again.
    if (!m_charactersInfo.empty()) return m_charactersInfo;
    if (const auto json = engine::Resources::Json(k_path))
        engine::JsonReader(k_path).RefuseUnknownMembers().Read(m_charactersInfo, *json).LogProblems();
    return m_charactersInfo;
}

std::vector<std::string> TutorialDialogueCharacterLibrary::GetCharacterIds() {
    std::vector<std::string> ids;
    for (const auto& character : GetCharacters()) ids.push_back(character.CharacterId);
    return ids;
}

void TutorialDialogueDisplay::SetCharacter(engine::Object* character) {
    // Without this check, handing in the present character again would destroy it and then attach
    // it.
    if (m_character.Get() == character) return;
    if (m_character) m_character->Destroy();
    m_character = character;
    // With null the old character is gone and the container stays empty.
    if (character) character->SetParent(m_characterContainer);
}

void TutorialDialogueDisplay::SetText(const std::string& text) {
    if (!text.empty()) m_text->SetText(text);
}

void TutorialDialogueDisplay::RebuildLayoutToFitContainer() {
    ContainableUIComponent::RebuildLayoutToFitContainer();
    // The scalers come after the base class, so that they work with the layout it has just
    // rebuilt.
    for (auto* scaler : m_characterContainer->GetAll<UI::UIToObjectScaler>()) scaler->BuildLayout();
}

TutorialDialogueController::TutorialDialogueController(Content::ContentAbstractionSystem& cas) : m_cas(cas) {
    engine::Scenes::ActiveChangedEvent().Add(this, [this](engine::Scene*, engine::Scene&) { Dismiss(true); });
}

void TutorialDialogueController::Dispose() {
    engine::Scenes::ActiveChangedEvent().RemoveAll(this);
    // The widget controller was built on the canvas object, so it goes before the canvas.
    m_widgetController.reset();
    m_tutorialCanvas.reset();
}

// Makes everything ready for a character to speak. False means that there is no display to put a
// text into, and the callers then leave without placing anything.
bool TutorialDialogueController::Prepare(const std::string& characterID) {
    if (!m_tutorialCanvas) {
        m_tutorialCanvas = std::make_unique<GuidanceCanvas>("Tutorial/Prefabs/TutorialDialogueCanvas");
        if (engine::Object* canvas = m_tutorialCanvas->Get())
            m_widgetController = std::make_unique<UI::UIWidgetController>(*canvas);
    }
    // The canvas is set up once. If it had no object then, there is no widget controller, and Show
    // and Dismiss do nothing either.
    if (!m_widgetController) return false;
    m_tutorialCanvas->SetActive(true);
    if (!m_tutorialDisplay) {
        m_tutorialDisplay = engine::Instantiate<TutorialDialogueDisplay>("Tutorial/Prefabs/TutorialDialogueTemplate",
                                                                         m_tutorialCanvas->Get());
        // A new display has no character yet. With the old ID kept, the same speaker would be
        // taken for present below and never be created.
        m_cachedCharacterID.clear();
    }
    if (!m_tutorialDisplay) return false;
    // Stores the new ID and compares the old one in a single step. The same speaker twice in a row
    // keeps the character, and an unknown ID is logged only once while it is repeated.
    if (std::exchange(m_cachedCharacterID, characterID) == characterID) return true;

    const auto& characters = m_characterLibrary.GetCharacters();
    const auto found = std::ranges::find(characters, characterID, &DialogueSystem::CharacterInfo::CharacterId);
    const auto character =
        found == characters.end()
            ? nullptr
            : m_cas.LoadAsset<const engine::Template>("DIALOGUES/CHARACTERS/" + found->CharacterPrefabName + ".prefab");
    if (!character) LogUtils::ErrorLog("There is nobody called \"" + characterID + "\" who could give advice");
    // An unknown or unloadable character doesn't stop the dialogue: the one before is removed and
    // the text appears without a face. A new character is created under the canvas and then moved
    // into the display's container.
    m_tutorialDisplay->SetCharacter(character ? &character->Instantiate(m_tutorialCanvas->Get()) : nullptr);
    return true;
}

void TutorialDialogueController::Place(const std::string& position) {
    m_widgetController->CreateWidget(m_tutorialDisplay, UI::TutorialWidgetPositionData::ParseWidgetPosition(position),
                                     UI::SlideInDirection::Left);
}

void TutorialDialogueController::LoadTutorialCharacterDialogue(const std::string& characterID,
                                                               const std::string& textKey,
                                                               const std::string& position) {
    if (!Prepare(characterID)) return;
    m_tutorialDisplay->SetLocalizedText(textKey);
    Place(position);
}

void TutorialDialogueController::LoadTutorialCharacterDialogueWithPrelocalisedString(const std::string& characterID,
                                                                                     const std::string& text,
                                                                                     const std::string& position) {
    if (!Prepare(characterID)) return;
    m_tutorialDisplay->SetText(text);
    Place(position);
}

void TutorialDialogueController::Show(bool skipAnimation, std::function<void()> onComplete) {
    // Before a dialogue was loaded there is nothing to show, and onComplete isn't called.
    if (!m_widgetController) return;
    // Needed again here because a finished Dismiss has switched the canvas off.
    m_tutorialCanvas->SetActive(true);
    m_widgetController->ShowWidget(skipAnimation, std::move(onComplete));
}

void TutorialDialogueController::Dismiss(bool skipAnimation, std::function<void()> onComplete) {
    if (!m_widgetController) return;
    m_widgetController->DismissWidget(skipAnimation, [this, onComplete = std::move(onComplete)] {
        // The canvas goes off before the callback runs. In the other order, a callback that loads
        // and shows the next dialogue would have its canvas switched off right afterwards.
        m_tutorialCanvas->SetActive(false);
        if (onComplete) onComplete();
    });
}

}  // namespace Velmora::Tutorial
