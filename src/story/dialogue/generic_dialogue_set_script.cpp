/*
 * Puts the set of a script on the stage and plays its speeches, entrances and exits. SetupScene
 * has to come first: it stores the services, builds the place, checks the starting cast and mutes
 * other sounds, and then a routine brings on the cast and reports back. After that the commands
 * work on two maps, of characters and of props, whose entries tie an id to its mark and its view.
 * Speech is one routine at a time, guided by two flags for the bubble. DismissScene and
 * OnDestroyed both give back sounds and music.
 */
#include "story/dialogue/generic_dialogue_set_script.h"

#include <algorithm>

#include "core/audio/audio_mute_toggle.h"
#include "core/audio/background_music_dispatcher.h"
#include "core/utils/log_utils.h"
#include "engine/graphics/picture_library.h"
#include "engine/scene/expected_pictures.h"
#include "engine/scene/screen.h"
#include "story/dialogue/dialogue_scene_info.h"

namespace Velmora::DialogueSystem {

REGISTER_COMPONENT(GenericDialogueSetScript);

namespace {

constexpr const char* k_panelAppears = "dialogue/dialogue_panel_appear";
constexpr const char* k_panelCloses = "dialogue/dialogue_panel_close";
constexpr const char* k_characterOn = "dialogue/dialogue_character_on";
constexpr const char* k_characterOff = "dialogue/dialogue_character_off";

// What is silent while people talk.
const std::vector<NamedAudioGroup> k_mutedGroups{NamedAudioGroup::Sfx, NamedAudioGroup::Cinematic,
                                                 NamedAudioGroup::CaseBrowser};

// The place where they speak, everybody who may, and what they hold.
std::vector<engine::SpriteRef> ExpectPicturesOf(const SceneData& data, const engine::Image* background) {
    // Names go through a set, so one that is listed twice is asked for once. The props are listed
    // only for a script that uses some.
    std::set<std::string> names;
    for (std::string& name : engine::PictureLibrary::List("cast")) names.insert(std::move(name));
    if (!data.PropsUsed.empty()) {
        for (std::string& name : engine::PictureLibrary::List("props")) names.insert(std::move(name));
    }
    std::vector<engine::SpriteRef> pictures = engine::ExpectPictures(names);
    if (!background) return pictures;
    // Searches the whole object and not just its own image, since a place may be put together from
    // several pictures under it.
    for (const auto* part : background->GetObject().GetAll<engine::Image>()) {
        if (!part->GetSprite()) continue;
        engine::ExpectPicture(part->GetSprite());
        pictures.push_back(part->GetSprite());
    }
    return pictures;
}

// Callers may pass no callback, and an empty std::function throws when it is called.
void Report(const ICutSceneSet::Callback& callback) {
    if (callback) callback();
}

}  // namespace

// --- coming and going

void GenericDialogueSetScript::OnCreated() {
    for (auto* canvas : GetObject().GetAll<engine::Canvas>()) canvas->SetCamera(canvasCamera);
}

// Data is only a reference in the setup, so what is needed later is copied out of it. The loader
// is moved in, and the services are kept as pointers, so they must outlive the set. Loader and
// m_CASK have to be in place before the background, the cast and the props are loaded with them.
void GenericDialogueSetScript::SetupScene(SceneSetup setup) {
    if (skipButton) skipButton->SetActive(!setup.Data.RemoveSkipButton);
    m_resourceLoader = std::move(setup.Loader);
    m_audioDispatcher = &setup.Audio;
    m_bgmDispatcher = &setup.BackgroundMusic;
    m_hapticFeedbackService = setup.Haptics;
    m_pushDialogueScene = &setup.PushScene;
    m_charactersInScene = setup.Data.PresentCharacters;
    m_startingCharacters = setup.Data.StartingCharacters;
    m_CASK = std::make_unique<Content::CASK>(setup.CAS);

    const std::string& background = setup.Data.BackgroundPath;
    // A missing background is only logged and the dialogue goes on without it, whereas a missing
    // mark throws in the loop further down.
    if (m_backgroundImage && !background.empty() && !ShowBackground(background))
        LogUtils::ErrorLog(fmt::format("{}: there is no background \"{}\"", setup.Data.ScenePath, background));
    m_resourceLoader->LoadCharacters(setup.Data, m_CASK.get());
    m_resourceLoader->LoadProps(setup.Data, m_CASK.get());
    // Whatever is wrong with the cast is better known before the curtain rises.
    for (const std::string& id : m_startingCharacters) {
        m_resourceLoader->GetCharacterTemplate(id);
        // The result is dropped: FindMark is called for its throw when the set lacks the mark.
        FindMark(m_resourceLoader->GetCharacterSceneInfo(id).StartingPosition);
    }

    m_uiController->ClearTexts();
    m_uiController->OnSkipPressed.Add(this, setup.OnSceneSkipped);
    for (const auto& mark : SceneMarks) {
        if (!mark) continue;
        mark->TargetAspectRatio = TargetAspectRatio;
        // The stage is as wide as the screen.
        const engine::Vec2 place = mark->GetObject().AnchoredPosition();
        // With a target of 1.5 and a screen of 1.8, a mark at x 400 goes to 400 * 1.8 / 1.5 = 480.
        // The position is changed in place, so setting up the same marks twice would spread them
        // twice.
        mark->GetObject().SetAnchoredPosition({place.x * engine::Screen::Aspect() / TargetAspectRatio, place.y});
    }
    ApplyTint(setup.Data.TintPreset);
    MuteOtherSounds();

    // The background has to be up by now, since its parts belong on the list.
    std::vector<engine::SpriteRef> pictures = ExpectPicturesOf(setup.Data, m_backgroundImage.Get());
    // With an entrance the cast waits until the pictures are read and the interface has come in.
    // Without one it comes on in the next frame, whether they are read or not.
    if (setup.UseIntroAnimation) {
        StartRoutine(IntroduceOnceRead(std::move(pictures), std::move(setup.OnSetupComplete)), true);
    } else {
        m_audioDispatcher->Play(k_panelAppears);
        StartRoutine(IntroduceStartingCharactersNextFrame(std::move(setup.OnSetupComplete)), true);
    }
}

// Workers read the place and everybody who may speak first, so that nobody appears with a hitch.
engine::Routine GenericDialogueSetScript::IntroduceOnceRead(std::vector<engine::SpriteRef> pictures,
                                                            Callback onSetupComplete) {
    // Only the camera is off while the pictures are read. It is on again before the check for a
    // dismissal, so that a way out asked for in the meantime can be seen.
    SetRenderActive(false);
    // The condition refers to the parameter, which lives in the frame of the coroutine and so
    // lasts over the wait.
    const auto untilTheyAreRead = engine::Until([&pictures] { return engine::AreRead(pictures); });
    co_await untilTheyAreRead;
    SetRenderActive(true);
    // After a skip during the reading neither the interface nor the cast comes in, and
    // onSetupComplete isn't called from here.
    if (m_dismissRequested) co_return;
    m_audioDispatcher->Play(k_panelAppears);
    ShowSpeechBubble(true, {});
    m_uiController->IntroduceUI([self = engine::Ref(this), onSetupComplete = std::move(onSetupComplete)] {
        // The set may have been destroyed while its interface was coming in.
        if (!self) return;
        self->IntroduceStartingCharacters();
        Report(onSetupComplete);
    });
}

bool GenericDialogueSetScript::ShowBackground(const std::string& backgroundPath) {
    const std::string path = k_backgroundResourcePath + backgroundPath;
    auto picture = m_CASK->LoadAsset<const engine::Sprite>(path + ".png");
    // A single picture is tried first. Without one the image is switched off but its object stays,
    // because a place made from a template hangs under it. The method returns false when neither
    // was found.
    m_backgroundImage->SetEnabled(picture != nullptr);
    if (picture) {
        m_backgroundImage->SetSprite(std::move(picture));
        return true;
    }
    // Places that change with the story are put together from several pictures.
    const auto place = m_CASK->LoadAsset<const engine::Template>(path + ".prefab");
    if (place) place->Instantiate(&m_backgroundImage->GetObject());
    return place != nullptr;
}

void GenericDialogueSetScript::ApplyTint(const std::string& preset) {
    // No preset means plain light. The preset is loaded only once the effect is on.
    TintEffect().SetEnabled(!preset.empty());
    if (!preset.empty()) TintEffect().SetTintPreset(preset);
}

void GenericDialogueSetScript::MuteOtherSounds() {
    // Sfx answers for the whole list. A set on top of one that has muted already finds it silent
    // and keeps m_hasMuted false, so it doesn't bring the sounds back when it goes: that is left
    // to the set below.
    m_hasMuted = !m_audioDispatcher->IsGroupMuted(NamedAudioGroup::Sfx);
    if (m_hasMuted) m_audioDispatcher->MuteGroups(k_mutedGroups, true);
}

void GenericDialogueSetScript::UnmuteOtherSounds() {
    // The exchange clears the flag, so DismissScene followed by OnDestroyed unmutes once, and a
    // set that has muted nothing unmutes nothing.
    if (std::exchange(m_hasMuted, false)) m_audioDispatcher->MuteGroups(k_mutedGroups, false);
}

engine::Routine GenericDialogueSetScript::IntroduceStartingCharactersNextFrame(Callback onSetupComplete) {
    // Lets SetupScene return to its caller before the cast comes on and the callback runs.
    co_await engine::NextFrame();
    IntroduceStartingCharacters();
    Report(onSetupComplete);
}

void GenericDialogueSetScript::IntroduceStartingCharacters() {
    // A skip during the entrance of the set: nobody needs to come any more.
    if (m_dismissRequested) return;
    for (const std::string& id : m_startingCharacters) {
        // Each one is tried alone: who can't be shown is logged, and the others still come.
        try {
            const CharacterSceneInfo& info = m_resourceLoader->GetCharacterSceneInfo(id);
            DisplayCharacter(id, info.StartingPosition, info.StartingOrientation, true, {});
        } catch (const std::exception& error) { LogUtils::ExceptionLog(error, id); }
    }
    // One sound for the whole group, as DisplayCharacter plays none itself.
    if (!m_startingCharacters.empty()) m_audioDispatcher->Play(k_characterOn);
}

void GenericDialogueSetScript::DismissScene(Callback onDismissComplete) {
    // Only the first request counts; a later one returns without running its callback. The flag
    // stays set, which keeps IntroduceOnceRead and IntroduceStartingCharacters from bringing in
    // anybody afterwards.
    if (std::exchange(m_dismissRequested, true)) return;
    for (auto& [id, character] : m_activeCharacters) {
        if (!character.View) continue;
        // The exit gets no callback, unlike in SendOff, so nothing is erased from the map while it
        // is being walked through.
        character.View->PlayExit({});
        character.View->GetObject().SetParent(&GetObject(), true);
    }
    for (auto& [id, prop] : m_activePropFrames) {
        if (!prop.View) continue;
        prop.View->PlayExit({});
        prop.View->GetObject().SetParent(&GetObject(), true);
    }
    m_audioDispatcher->Play(k_panelCloses);
    // The speech has to stop first: Speak waits for a leaving bubble and then brings it back, so a
    // routine still running would undo the next line.
    m_speech.Stop();
    HideSpeechBubble();
    m_uiController->DismissUI(std::move(onDismissComplete));
    UnmuteOtherSounds();
    RestoreMusic();
}

void GenericDialogueSetScript::OnDestroyed() {
    // One that ends without leaving the stage first owes its silence as well.
    if (!m_audioDispatcher) return;
    // Where DismissScene came before, both calls find their flag or key cleared and do nothing.
    UnmuteOtherSounds();
    RestoreMusic();
}

void GenericDialogueSetScript::SetVisible(bool isVisible) {
    // The animators are told before anything is switched off, so that a hidden set keeps the state
    // in which it was left.
    for (auto* animator : GetObject().GetAll<engine::Animator>()) animator->SetKeepsStateWhileInactive(!isVisible);
    if (canvasCamera) canvasCamera->GetObject().SetActive(isVisible);
    m_uiController->GetObject().SetActive(isVisible);
}

void GenericDialogueSetScript::SetRenderActive(bool value) {
    // Stops only the camera; unlike with SetVisible, the objects stay active.
    if (canvasCamera) canvasCamera->SetEnabled(value);
}

void GenericDialogueSetScript::ForceIntro() {
    // Counts the bubble as away, so that the next speech presents it.
    m_speechIsHidden = true;
    m_uiController->ForceIntro();
    m_uiController->HideAllNames();
}

ICutSceneSet* GenericDialogueSetScript::TryPushScene(const DialogueSceneInfo& dialogueInfo) {
    return m_pushDialogueScene->TryPushScene(dialogueInfo);
}

// --- characters

SceneMark& GenericDialogueSetScript::FindMark(const std::string& position) const {
    for (const auto& mark : SceneMarks) {
        // Empty entries are passed over, and of two marks with the same name the first is taken.
        if (mark && mark->MarkId == position) return *mark;
    }
    throw engine::DataError(fmt::format("the set has no mark \"{}\"", position));
}

DialogueCharacterView& GenericDialogueSetScript::FindCharacter(const std::string& characterId) const {
    const DialogueCharacter* found = m_activeCharacters.Find(characterId);
    // An entry whose view has been destroyed counts as nobody. Someone on his way out is still
    // found until his exit has ended.
    if (!found || !found->View) throw engine::DataError(fmt::format("\"{}\" is not on the stage", characterId));
    return *found->View;
}

void GenericDialogueSetScript::DisplayCharacter(const std::string& characterId, const std::string& position,
                                                Orientation orientation, bool startingGroup, Callback onIntroFinished) {
    // The mark is looked up first: if it is missing, no figure has been made that would have to be
    // cleared away.
    SceneMark& mark = FindMark(position);
    engine::Object& made = m_resourceLoader->GetCharacterTemplate(characterId).Instantiate(&GetObject());
    auto* view = made.GetInChildren<DialogueCharacterView>(true);
    if (!view) {
        // The figure is destroyed before the throw, so a template without a view leaves nothing on
        // the stage.
        made.Destroy();
        throw engine::DataError(fmt::format("the template of \"{}\" has no DialogueCharacterView", characterId));
    }
    ScaleForScreen(made);
    // Who comes back before he is gone is a new figure. The old one only ends its way out.
    const DialogueCharacter* before = m_activeCharacters.Find(characterId);
    // The pointer is dead after this, since TakeOffStage erases the entry it points to. Without
    // the removal the id would still be taken below, and the new figure would get no entry.
    if (before && before->IsLeaving) TakeOffStage(characterId);
    mark.AddItem(made, characterId, view->GetAnimator(), startingGroup);
    if (view->GetCharacterAnimator() && !m_activeCharacters.contains(characterId))
        m_activeCharacters[characterId] = {&mark, view};
    // Has to follow AddItem, because the mark is asked for the place of this id.
    view->SetScenePosition(mark.GetScenePosition(characterId));
    view->SetOrientation(orientation);
    view->PlayIntro(std::move(onIntroFinished));
}

void GenericDialogueSetScript::IntroduceCharacter(const std::string& characterId, const std::string& position,
                                                  Orientation orientation, Callback onIntroFinished) {
    DisplayCharacter(characterId, position, orientation, false, std::move(onIntroFinished));
    m_audioDispatcher->Play(k_characterOn);
}

void GenericDialogueSetScript::ExitCharacter(const std::string& characterId, Callback onExitFinished) {
    // Throws for somebody who isn't there, so the sound comes only with a real exit.
    SendOff(characterId, std::move(onExitFinished));
    m_audioDispatcher->Play(k_characterOff);
}

void GenericDialogueSetScript::RemoveAllCharacters(Callback onExitFinished) {
    // All the callbacks share this counter, and it is filled before the first exit starts. With
    // three on the stage it goes 3, 2, 1, 0, and the last one out reports.
    const auto left = std::make_shared<std::size_t>(m_activeCharacters.size());
    // The ids are copied because an exit takes its entry out of the map when it ends, which must
    // not happen during a walk through that map.
    std::vector<std::string> ids;
    for (const auto& [id, character] : m_activeCharacters) ids.push_back(id);
    for (const std::string& id : ids) {
        SendOff(id, [left, onExitFinished] {
            if (--*left == 0) Report(onExitFinished);
        });
    }
}

// Keeps the entry until the exit has ended and marks it as leaving, which tells DisplayCharacter
// that a new figure may take over the id.
void GenericDialogueSetScript::SendOff(const std::string& characterId, Callback onExitFinished) {
    DialogueCharacterView& view = FindCharacter(characterId);
    m_activeCharacters[characterId].IsLeaving = true;
    // The id is copied, and the set and the view are held by Ref: the exit ends after this call
    // has returned, and either object may be gone by then.
    view.PlayExit([self = engine::Ref(this), characterId, leaving = engine::Ref(&view), onExitFinished] {
        Report(onExitFinished);
        const DialogueCharacter* now = self ? self->m_activeCharacters.Find(characterId) : nullptr;
        // The character may have come back during the exit or through the callback above. Then the
        // entry belongs to another view and must stay, while the old figure is destroyed all the
        // same.
        if (now && now->View == leaving) self->TakeOffStage(characterId);
        if (leaving) leaving->GetObject().Destroy();
    });
}

void GenericDialogueSetScript::TakeOffStage(const std::string& characterId) {
    const DialogueCharacter& character = m_activeCharacters.at(characterId);
    // The mark needs the view from the entry, so it is told before the entry is erased.
    if (character.Mark && character.View) character.Mark->RemoveItem(character.View->GetObject());
    m_activeCharacters.erase(characterId);
    // Otherwise MakeActive would take a returning character for the one already active, and return
    // before it tells the mark about the new figure.
    if (m_activeCharacter == characterId) m_activeCharacter.clear();
}

void GenericDialogueSetScript::PlayCharacterAnimation(const std::string& characterId, const std::string& trigger,
                                                      int layer) {
    FindCharacter(characterId).PlayAnimation(trigger, layer, {});
}

void GenericDialogueSetScript::SetCharacterPose(const std::string& characterId, const std::string& poseId) {
    FindCharacter(characterId).SetPose(poseId);
}

// Smaller on narrow screens; on wide ones there is no more height for them to grow into.
void GenericDialogueSetScript::ScaleForScreen(engine::Object& item) const {
    // With a target of 2, a screen of 1.5 shrinks the item to 0.75 of its scale. A screen of 2.4
    // would give 1.2, which is cut to 1.
    item.SetScale(item.Scale() * std::min(1.0f, engine::Screen::Aspect() / TargetAspectRatio));
}

// --- props

PropFrameView& GenericDialogueSetScript::FindProp(const std::string& propId) const {
    const DialoguePropFrame* found = m_activePropFrames.Find(propId);
    if (!found || !found->View) throw engine::DataError(fmt::format("the prop \"{}\" is not on the stage", propId));
    return *found->View;
}

void GenericDialogueSetScript::IntroduceProp(const std::string& propId, const std::string& position,
                                             Orientation orientation, bool omitSound, Callback onIntroFinished) {
    // Mark, prop and frame are looked up before anything is made, so a lookup that throws leaves
    // nothing behind.
    SceneMark& mark = FindMark(position);
    const PropInfo& info = m_resourceLoader->GetPropInfo(propId);
    const engine::Template& prop = m_resourceLoader->GetPropTemplate(propId);
    engine::Object& made = m_resourceLoader->GetFrameTemplate(info.FrameId).Instantiate(&GetObject());
    auto* frame = made.GetInChildren<PropFrameView>(true);
    // The frame holds the prop. The view of the frame does the coming and going and is what the
    // map keeps; the attached one is turned left or right.
    DialoguePropView* attached = frame ? frame->AttachProp(prop, *m_audioDispatcher) : nullptr;
    if (!attached) {
        made.Destroy();
        throw engine::DataError(fmt::format("the templates of the prop \"{}\" lack a view", propId));
    }
    frame->Setup(*m_audioDispatcher);
    if (omitSound) frame->DisableSoundTriggers();
    // What is held up keeps its own colours, whatever the light is.
    if (TintEffect().IsEnabled()) made.Add<UI::TintEffectComponent>();
    ScaleForScreen(made);
    mark.AddItem(made, propId, frame->GetAnimator(), false);
    if (frame->GetAnimator() && !m_activePropFrames.contains(propId)) m_activePropFrames[propId] = {&mark, frame};
    attached->SetOrientation(orientation);
    frame->PlayIntro(std::move(onIntroFinished));
}

void GenericDialogueSetScript::ExitProp(const std::string& propId, Callback onExitFinished) {
    FindProp(propId).PlayExit([self = engine::Ref(this), propId, onExitFinished] {
        Report(onExitFinished);
        const DialoguePropFrame* prop = self ? self->m_activePropFrames.Find(propId) : nullptr;
        if (!prop) return;
        if (prop->Mark && prop->View) prop->Mark->RemoveItem(prop->View->GetObject());
        if (prop->View) prop->View->GetObject().Destroy();
        // Erased last, because the pointer used above leads into this map.
        self->m_activePropFrames.erase(propId);
    });
}

void GenericDialogueSetScript::PlayPropAnimation(const std::string& propId, int layer, const std::string& trigger) {
    // IntroduceProp makes no entry for a frame to which no prop could be attached.
    FindProp(propId).GetAttachedProp()->PlayAnimation(trigger, layer, {});
}

// --- sounds

void GenericDialogueSetScript::PlaySound(const std::string& sfxId) { m_audioDispatcher->Play(sfxId); }

void GenericDialogueSetScript::PlayBackgroundMusic(const std::string& bgmID) {
    // Remembered only before the first music of this set: if A plays and the script asks for B and
    // then C, m_bgmBefore stays A.
    if (m_lastBgmID.empty()) m_bgmBefore = m_bgmDispatcher->CurrentKey();
    m_bgmDispatcher->Play(bgmID);
    m_lastBgmID = bgmID;
}

void GenericDialogueSetScript::RestoreAfterPop() {
    // A scene on top may have changed the music. A set that has chosen none leaves it as it is.
    if (!m_lastBgmID.empty()) m_bgmDispatcher->Play(m_lastBgmID);
}

// The place that the dialogue interrupted has its music back, unless somebody has chosen another in the meantime.
void GenericDialogueSetScript::RestoreMusic() {
    // Emptied here, so that a second call, from OnDestroyed, returns on the next line.
    const std::string mine = std::exchange(m_lastBgmID, {});
    if (mine.empty() || m_bgmDispatcher->CurrentKey() != mine) return;
    // Nothing was playing before, so silence is what comes back.
    if (m_bgmBefore.empty()) m_bgmDispatcher->Stop();
    else m_bgmDispatcher->Play(m_bgmBefore);
}

void GenericDialogueSetScript::PlayHapticEvent(const std::string& eventId) {
    if (m_hapticFeedbackService) m_hapticFeedbackService->PlayHapticEvent(eventId);
}

// --- speech

void GenericDialogueSetScript::ShowSpeechBubble(bool clearText, Callback onComplete) {
    if (clearText) m_uiController->ClearBody();
    // A bubble that is there already reports at once. One on its way out counts as there too,
    // since m_speechIsHidden is set only when it has gone; that is why Speak waits before it asks.
    if (std::exchange(m_speechIsHidden, false)) m_uiController->PresentBubble(std::move(onComplete));
    else Report(onComplete);
}

void GenericDialogueSetScript::HideSpeechBubble() {
    m_uiController->HideAllNames();
    m_uiController->HideAllCarets();
    // The way out takes time, hence two flags: this one holds from now until the bubble has gone,
    // and only then is m_speechIsHidden set.
    m_speechIsLeaving = true;
    m_uiController->DismissBubble([self = engine::Ref(this)] {
        if (!self) return;
        self->m_speechIsHidden = true;
        self->m_speechIsLeaving = false;
    });
}

void GenericDialogueSetScript::EndCurrentSpeech() {
    // Works through the animator alone: Speak waits for its completed event and goes on from
    // there.
    if (auto* animator = m_uiController->GetBodyAnimator()) animator->CompleteAnimations();
}

void GenericDialogueSetScript::ShowInstantText(const std::string& bodyText) {
    m_uiController->SetBody(bodyText);
    m_uiController->HideAllNames();
    m_uiController->HideAllCarets();
}

void GenericDialogueSetScript::OnTapped() { m_uiController->OnTapped(); }
void GenericDialogueSetScript::ShowTaskUnlocked(const std::string& taskID) { m_uiController->ShowTaskUnlocked(taskID); }
void GenericDialogueSetScript::ShowClueUpdated(const std::string& clueID) { m_uiController->ShowClueUpdated(clueID); }

void GenericDialogueSetScript::StartShowSpeech(const std::string& characterId, const std::string& bodyTextKey,
                                               const std::string& overrideNameKey, const std::string&,
                                               NameTagOrientation nameTagToUse, Callback onSpeechFinished) {
    // Called for its throw: a speaker who isn't on the stage fails here, in the command, and not
    // later inside the routine.
    FindCharacter(characterId);
    std::string nameKey = overrideNameKey;
    for (const CharacterSceneInfo& present : m_charactersInScene) {
        // An override wins over the name in the data. Of several entries for one id, the first
        // with a name is taken.
        if (!nameKey.empty()) break;
        if (present.Info.CharacterId == characterId) nameKey = present.Info.CharacterName;
    }
    // The line is still spoken, but Speak then shows neither name tag nor caret.
    if (nameKey.empty()) LogUtils::ErrorLog("Unable to locate localised character name for " + characterId);
    // One line at a time: a speech still being typed ends here, and its callback doesn't run any
    // more.
    m_speech.Stop();
    m_speech = StartRoutine(Speak(characterId, bodyTextKey, nameKey, nameTagToUse, std::move(onSpeechFinished)), true);
}

// Takes its strings by value, as a coroutine goes on after the references of its caller have
// ended. It waits for the bubble, makes the speaker active, sets the text and reports when the
// animator has typed it.
engine::Routine GenericDialogueSetScript::Speak(std::string characterId, std::string bodyTextKey, std::string nameKey,
                                                NameTagOrientation nameTagToUse, Callback onSpeechFinished) {
    // A bubble on its way out comes back for the next line.
    co_await engine::Until([this] { return !m_speechIsLeaving; });
    if (m_speechIsHidden) {
        co_await engine::UntilDone([this](auto done) { ShowSpeechBubble(true, done); });
    }
    MakeActive(characterId);
    // Shared with the handler, which stays with the animator even when this routine has been
    // stopped and its frame is gone.
    const auto isTyped = std::make_shared<bool>(false);
    if (auto* animator = m_uiController->GetBodyAnimator()) {
        // Handlers of earlier lines are dropped first. The new one is added before SetBody, so
        // that a text which is complete at once isn't missed.
        animator->OnAnimationsCompletedEvent.RemoveAll(this);
        animator->OnAnimationsCompletedEvent.Add(this, [isTyped] { *isTyped = true; });
    } else {
        *isTyped = true;
    }
    m_uiController->SetBody(bodyTextKey);
    // Somebody who was sent away in the same breath has nothing to show any more.
    const DialogueCharacter* speaker = m_activeCharacters.Find(characterId);
    // Held by Ref because the figure may be destroyed during the typing, hence the second check
    // after the wait.
    const engine::Ref<DialogueCharacterView> view = speaker ? speaker->View : nullptr;
    if (view) {
        view->SetTalking(true);
        if (!nameKey.empty()) {
            ShowNameTag(*view, nameKey, nameTagToUse);
            ShowCaret(*view);
        }
    }
    m_uiController->HideContinueArrow();

    const auto typed = engine::Until([isTyped] { return *isTyped; });
    co_await typed;
    if (view) view->SetTalking(false);
    Report(onSpeechFinished);
    m_uiController->ShowContinueArrow();
}

void GenericDialogueSetScript::MakeActive(const std::string& characterId) {
    if (m_activeCharacter == characterId) return;
    const DialogueCharacter* last = m_activeCharacters.Find(m_activeCharacter);
    // The two may stand on different marks, so each change goes to the mark of the one concerned.
    // Somebody who has left has no entry and is passed over.
    if (last && last->Mark) last->Mark->SetItemInactive(m_activeCharacter);
    const DialogueCharacter* next = m_activeCharacters.Find(characterId);
    if (next && next->Mark) next->Mark->SetItemActive(characterId);
    m_activeCharacter = characterId;
}

void GenericDialogueSetScript::ShowNameTag(const DialogueCharacterView& speaker, const std::string& nameKey,
                                           NameTagOrientation nameTagToUse) {
    // The tag is on the side to which the speaker looks, unless the behaviour fixes the side or
    // takes it from the script.
    const bool looksLeft = speaker.Orientation() == Orientation::Left;
    bool isLeft = looksLeft;
    if (nameTagBehaviour == NameTagBehaviour::AlwaysLeft) isLeft = true;
    if (nameTagBehaviour == NameTagBehaviour::AlwaysRight) isLeft = false;
    if (nameTagBehaviour == NameTagBehaviour::LeftOrRightFromData) isLeft = nameTagToUse == NameTagOrientation::Left;
    engine::Object* tag = isLeft ? m_uiController->LeftNameTag() : m_uiController->RightNameTag();
    if (nameTagBehaviour == NameTagBehaviour::JumpsToUnderCharacter && tag) {
        // The offset is mirrored with the look. At x 600, with 30 for the speaker and 10 for
        // everybody, the tag goes to 640 for one who looks left and to 560 for one who looks
        // right.
        const float offset = (speaker.NameTagPositionOffset() + GlobalNameTagOffset) * (looksLeft ? 1.0f : -1.0f);
        tag->SetAnchoredPosition({CanvasX(speaker) + offset, tag->AnchoredPosition().y});
    }
    if (isLeft) m_uiController->ShowLeftName(nameKey);
    else m_uiController->ShowRightName(nameKey);
}

void GenericDialogueSetScript::ShowCaret(const DialogueCharacterView& speaker) {
    // With another behaviour no caret is moved or shown.
    if (speechCaretBehaviour != SpeechCaretBehaviour::JumpsToUnderCharacter) return;
    const bool looksLeft = speaker.Orientation() == Orientation::Left;
    engine::Object* caret = looksLeft ? m_uiController->LeftSpeechCaret() : m_uiController->RightSpeechCaret();
    // Mirrored as for the name tag, but here the side follows the look, whatever nameTagBehaviour
    // says.
    const float offset = (speaker.SpeechCaretPositionOffset() + GlobalSpeechCaretOffset) * (looksLeft ? 1.0f : -1.0f);
    if (caret) caret->SetAnchoredPosition({CanvasX(speaker) + offset, caret->AnchoredPosition().y});
    if (looksLeft) m_uiController->ShowLeftCaret();
    else m_uiController->ShowRightCaret();
}

// From the left edge of the canvas.
float GenericDialogueSetScript::CanvasX(const DialogueCharacterView& speaker) const {
    if (!canvasCamera) return 0;
    // The viewport gives a share of the width: 0.25 on a canvas 1920 wide is 480.
    const float fraction = canvasCamera->WorldToViewport(speaker.GetObject().WorldPosition().XY()).x;
    return fraction * m_uiController->GetObject().Size().x;
}

}  // namespace Velmora::DialogueSystem
