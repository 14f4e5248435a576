#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/scene/object.h"

namespace Velmora {
class AudioDispatcher;
class BackgroundMusicDispatcher;
class IHapticFeedbackService;
class PopupManager;
namespace Content {
class ContentAbstractionSystem;
}
}  // namespace Velmora

namespace Velmora::DialogueSystem {

class CutSceneResourceLoader;
class ICutSceneSet;

class IFadeEffect;
class ITextEffect;
class ITintEffect;
struct DialogueSceneInfo;
struct SceneData;

// Which way someone on the stage looks.
enum class Orientation { Left, Right };
DESCRIBE_ENUM(Orientation, Left, Right)

enum class NameTagOrientation { Left, Right };
DESCRIBE_ENUM(NameTagOrientation, Left, Right)

// Lets a scene open another one on top of itself. Null when the dialogue is being skipped; throws when the other
// script can't be read.
class IPushDialogueScene {
public:
    virtual ~IPushDialogueScene() = default;
    virtual ICutSceneSet* TryPushScene(const DialogueSceneInfo& dialogueInfo) = 0;
};

// Everything that a set needs to stage a script.
struct SceneSetup {
    const SceneData& Data;
    std::unique_ptr<CutSceneResourceLoader> Loader;  // the set's own
    Content::ContentAbstractionSystem& CAS;
    AudioDispatcher& Audio;
    BackgroundMusicDispatcher& BackgroundMusic;
    IHapticFeedbackService* Haptics = nullptr;  // none where nothing can shake
    IPushDialogueScene& PushScene;
    bool UseIntroAnimation = true;
    std::function<void()> OnSetupComplete;
    std::function<void()> OnSceneSkipped;
};

// What the director and the commands of a script can ask of the stage on which a dialogue plays. What names somebody or
// something that isn't there is a fault of the script and throws DialogueError.
class ICutSceneSet {
public:
    using Callback = std::function<void()>;
    virtual ~ICutSceneSet() = default;

    virtual PopupManager* GetPopupManager() = 0;
    // The whole set leaves.
    virtual void DismissScene(Callback onDismissComplete) = 0;
    // Types the rest of the text at once.
    virtual void EndCurrentSpeech() = 0;
    virtual void HideSpeechBubble() = 0;
    virtual void ShowSpeechBubble(bool clearText, Callback onComplete) = 0;
    virtual void ExitCharacter(const std::string& characterId, Callback onExitFinished) = 0;
    virtual void RemoveAllCharacters(Callback onExitFinished) = 0;
    virtual void ExitProp(const std::string& propId, Callback onExitFinished) = 0;
    virtual void IntroduceCharacter(const std::string& characterId, const std::string& position,
                                    Orientation orientation, Callback onIntroFinished) = 0;
    virtual void IntroduceProp(const std::string& propId, const std::string& position, Orientation orientation,
                               bool omitSound, Callback onIntroFinished) = 0;
    // The player tapped after a wait: news on the screen has been read.
    virtual void OnTapped() = 0;
    virtual void PlayCharacterAnimation(const std::string& characterId, const std::string& trigger, int layer) = 0;
    virtual void PlayPropAnimation(const std::string& propId, int layer, const std::string& trigger) = 0;
    virtual void SetupScene(SceneSetup setup) = 0;
    // A text that nobody says, there at once.
    virtual void ShowInstantText(const std::string& bodyText) = 0;
    virtual void ShowTaskUnlocked(const std::string& taskID) = 0;
    virtual void ShowClueUpdated(const std::string& clueID) = 0;
    virtual void ShutdownScene() = 0;
    // Calls back when the text is fully there.
    virtual void StartShowSpeech(const std::string& characterId, const std::string& bodyTextKey,
                                 const std::string& overrideNameKey, const std::string& animationTrigger,
                                 NameTagOrientation nameTagToUse, Callback onSpeechFinished) = 0;
    virtual void SetCharacterPose(const std::string& characterId, const std::string& poseId) = 0;
    virtual void PlaySound(const std::string& sfxId) = 0;
    virtual void PlayBackgroundMusic(const std::string& bgmID) = 0;
    virtual void PlayHapticEvent(const std::string& eventId) = 0;
    // Where the buttons go that cover the whole screen.
    virtual engine::Object* GetBackgroundMidCanvas() = 0;
    virtual ICutSceneSet* TryPushScene(const DialogueSceneInfo& dialogueInfo) = 0;
    // Makes room for a scene on top, and comes back after it.
    virtual void SetVisible(bool isVisible) = 0;
    virtual ITintEffect& TintEffect() = 0;
    virtual IFadeEffect& FadeEffect() = 0;
    virtual ITextEffect& TextEffect() = 0;
    virtual void SetRenderActive(bool value) = 0;
    // A set on top of another is there without an entrance.
    virtual void ForceIntro() = 0;
    virtual void RestoreAfterPop() = 0;
};

}  // namespace Velmora::DialogueSystem
