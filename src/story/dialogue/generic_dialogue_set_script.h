/*
 * Declares the engine component that plays a cut scene on one set. Code that runs the scene talks
 * to it through ICutSceneSet, and the private half splits that work into background, characters,
 * props, speech and sound. Characters and props on stage sit in two maps keyed by id, where an
 * entry ties a view to its mark. Steps that take time accept a Callback, so the caller learns of
 * the end through it and not through the return. Work spread over frames is declared as a Routine,
 * with the running speech held by a handle. The members listed in DESCRIBE are the set's settings
 * and references, and the other fields are state of the running scene.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "content/cask.h"
#include "core/popups/popup_manager.h"
#include "engine/scene/camera.h"
#include "engine/ui/image.h"
#include "story/dialogue/conversation_ui_controller.h"
#include "story/dialogue/cut_scene_set.h"
#include "story/dialogue/effects/dialogue_effects_controller.h"
#include "story/dialogue/script/cut_scene_resource_loader.h"
#include "story/dialogue/stage/dialogue_character_view.h"
#include "story/dialogue/stage/prop_frame_view.h"
#include "story/dialogue/stage/scene_mark.h"

namespace Velmora::DialogueSystem {

// The stage on which a dialogue plays: a picture behind, marks where characters and props stand, and the interface with
// the bubble in front. Each set template has one at its top.
class GenericDialogueSetScript : public engine::Component, public ICutSceneSet {
public:
    enum class NameTagBehaviour {
        AlwaysLeft,
        AlwaysRight,
        LeftOrRightFromData,
        LeftOrRightFromOrientation,
        JumpsToUnderCharacter
    };
    // The enumerators are repeated by hand, so a new one has to be added to this list as well as
    // to the enum above.
    DESCRIBE_NESTED_ENUM(NameTagBehaviour, AlwaysLeft, AlwaysRight, LeftOrRightFromData, LeftOrRightFromOrientation,
                         JumpsToUnderCharacter)
    enum class SpeechCaretBehaviour { ParentedToNameTag, JumpsToUnderCharacter, Invisible };
    DESCRIBE_NESTED_ENUM(SpeechCaretBehaviour, ParentedToNameTag, JumpsToUnderCharacter, Invisible)

    static constexpr const char* k_backgroundResourcePath = "DIALOGUES/BACKGROUNDS/";

    PopupManager* GetPopupManager() override { return m_popupManager; }
    void DismissScene(Callback onDismissComplete) override;
    void EndCurrentSpeech() override;
    void HideSpeechBubble() override;
    void ShowSpeechBubble(bool clearText, Callback onComplete) override;
    void ExitCharacter(const std::string& characterId, Callback onExitFinished) override;
    void RemoveAllCharacters(Callback onExitFinished) override;
    void ExitProp(const std::string& propId, Callback onExitFinished) override;
    void IntroduceCharacter(const std::string& characterId, const std::string& position, Orientation orientation,
                            Callback onIntroFinished) override;
    void IntroduceProp(const std::string& propId, const std::string& position, Orientation orientation, bool omitSound,
                       Callback onIntroFinished) override;
    void OnTapped() override;
    void PlayCharacterAnimation(const std::string& characterId, const std::string& trigger, int layer) override;
    void PlayPropAnimation(const std::string& propId, int layer, const std::string& trigger) override;
    // Taken by value, so the set has a SceneSetup of its own to keep or move from after the call
    // returns.
    void SetupScene(SceneSetup setup) override;
    void ShowInstantText(const std::string& bodyText) override;
    void ShowTaskUnlocked(const std::string& taskID) override;
    void ShowClueUpdated(const std::string& clueID) override;
    // Destroys the object that carries this component, not just the component, so a pointer to the
    // set should not be used after this call.
    void ShutdownScene() override { GetObject().Destroy(); }
    // Speak has no parameter for animationTrigger, so the trigger has to be dealt with outside
    // that routine.
    void StartShowSpeech(const std::string& characterId, const std::string& bodyTextKey,
                         const std::string& overrideNameKey, const std::string& animationTrigger,
                         NameTagOrientation nameTagToUse, Callback onSpeechFinished) override;
    void SetCharacterPose(const std::string& characterId, const std::string& poseId) override;
    void PlaySound(const std::string& sfxId) override;
    void PlayBackgroundMusic(const std::string& bgmID) override;
    void PlayHapticEvent(const std::string& eventId) override;
    engine::Object* GetBackgroundMidCanvas() override { return backgroundMidCanvas; }
    ICutSceneSet* TryPushScene(const DialogueSceneInfo& dialogueInfo) override;
    void SetVisible(bool isVisible) override;
    // The three effects are reached through effectsController, which is used without a null test.
    // The reference must therefore be filled in before a caller asks for an effect.
    ITintEffect& TintEffect() override { return effectsController->TintEffect(); }
    IFadeEffect& FadeEffect() override { return effectsController->FadeEffect(); }
    ITextEffect& TextEffect() override { return effectsController->TextEffect(); }
    void SetRenderActive(bool value) override;
    void ForceIntro() override;
    void RestoreAfterPop() override;

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    // An entry starts with IsLeaving false, so a character newly put in the map counts as staying
    // until something sets the flag.
    struct DialogueCharacter {
        engine::Ref<SceneMark> Mark;
        engine::Ref<DialogueCharacterView> View;
        bool IsLeaving = false;
    };
    // Unlike a character, a prop has no leaving flag, so its entry cannot tell whether the prop is
    // on its way out.
    struct DialoguePropFrame {
        engine::Ref<SceneMark> Mark;
        engine::Ref<PropFrameView> View;
    };

    // False when there is no such picture or place.
    bool ShowBackground(const std::string& backgroundPath);
    void ApplyTint(const std::string& preset);
    void MuteOtherSounds();
    void UnmuteOtherSounds();
    void RestoreMusic();
    // The pictures are passed by value because a routine can go on after its caller has returned,
    // when a reference to the caller's list would dangle.
    engine::Routine IntroduceOnceRead(std::vector<engine::SpriteRef> pictures, Callback onSetupComplete);
    engine::Routine IntroduceStartingCharactersNextFrame(Callback onSetupComplete);
    void IntroduceStartingCharacters();
    // The strings come by reference, so anything that runs later, such as a callback made here,
    // must copy the ids it needs.
    void DisplayCharacter(const std::string& characterId, const std::string& position, Orientation orientation,
                          bool startingGroup, Callback onIntroFinished);
    void SendOff(const std::string& characterId, Callback onExitFinished);
    void TakeOffStage(const std::string& characterId);
    // The Find functions return references, so a caller has no null to test and cannot learn from
    // the result that a name is unknown.
    SceneMark& FindMark(const std::string& position) const;
    DialogueCharacterView& FindCharacter(const std::string& characterId) const;
    PropFrameView& FindProp(const std::string& propId) const;
    // It can be const because the change is made to the item handed in, not to the set.
    void ScaleForScreen(engine::Object& item) const;

    // Strings are taken by value here, unlike in StartShowSpeech, since the routine may still need
    // them after the caller's own strings are gone.
    engine::Routine Speak(std::string characterId, std::string bodyTextKey, std::string nameKey,
                          NameTagOrientation nameTagToUse, Callback onSpeechFinished);
    void MakeActive(const std::string& characterId);
    void ShowNameTag(const DialogueCharacterView& speaker, const std::string& nameKey, NameTagOrientation nameTagToUse);
    void ShowCaret(const DialogueCharacterView& speaker);
    float CanvasX(const DialogueCharacterView& speaker) const;

    std::vector<engine::Ref<SceneMark>> SceneMarks;
    // Width over height, about 1.78. The 16.0f keeps the division in floating point; 16 / 9 in
    // whole numbers would give 1.
    float TargetAspectRatio = 16.0f / 9;
    engine::Ref<ConversationUIController> m_uiController;
    engine::Ref<engine::Image> m_backgroundImage;
    NameTagBehaviour nameTagBehaviour = NameTagBehaviour::AlwaysLeft;
    SpeechCaretBehaviour speechCaretBehaviour = SpeechCaretBehaviour::JumpsToUnderCharacter;
    engine::Ref<engine::Camera> canvasCamera;
    float GlobalNameTagOffset = 0;
    float GlobalSpeechCaretOffset = 0;
    engine::Ref<PopupManager> m_popupManager;
    engine::Ref<engine::Object> skipButton;
    engine::Ref<engine::Object> backgroundMidCanvas;
    engine::Ref<DialogueEffectsController> effectsController;

    // A new set starts with its speech counted as hidden and not leaving.
    bool m_speechIsHidden = true;
    bool m_speechIsLeaving = false;
    // Owned by the set, so the loader is destroyed along with it at the latest.
    std::unique_ptr<CutSceneResourceLoader> m_resourceLoader;
    // These service pointers start null and have to be assigned before anything is played through
    // them.
    AudioDispatcher* m_audioDispatcher = nullptr;
    BackgroundMusicDispatcher* m_bgmDispatcher = nullptr;
    IHapticFeedbackService* m_hapticFeedbackService = nullptr;
    // Keyed by character id, so one id has at most one entry on the stage at a time.
    engine::OrderedMap<std::string, DialogueCharacter> m_activeCharacters;
    engine::OrderedMap<std::string, DialoguePropFrame> m_activePropFrames;
    std::string m_activeCharacter;  // who spoke last
    std::vector<CharacterSceneInfo> m_charactersInScene;
    std::vector<std::string> m_startingCharacters;
    IPushDialogueScene* m_pushDialogueScene = nullptr;
    bool m_dismissRequested = false;
    std::string m_lastBgmID;
    std::string m_bgmBefore;
    std::unique_ptr<Content::CASK> m_CASK;
    bool m_hasMuted = false;
    // Kept as a member so that methods other than the one that started the speech can reach the
    // running routine.
    engine::RoutineHandle m_speech;
    // Only members named here are described. A new setting has to be added to this list too, while
    // state of the running scene stays out of it.
    DESCRIBE(GenericDialogueSetScript, (engine::Component), SceneMarks, TargetAspectRatio, m_uiController,
             m_backgroundImage, nameTagBehaviour, speechCaretBehaviour, canvasCamera, GlobalNameTagOffset,
             GlobalSpeechCaretOffset, m_popupManager, skipButton, backgroundMidCanvas, effectsController)
};

}  // namespace Velmora::DialogueSystem
