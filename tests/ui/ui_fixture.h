/*
 * Gives interface tests a game with languages, a silent audio service, a camera and a canvas. The
 * constructor registers the services and creates the two scene objects, after which a test makes
 * parts from JSON under the canvas and may switch the language. Sounds that the code under test
 * asks for are noted by name instead of being heard.
 */
#pragma once

#include "core/audio/audio_dispatcher.h"
#include "core/game_fixture.h"
#include "engine/base/log.h"
#include "engine/scene/camera.h"
#include "engine/scene/drawable.h"
#include "services/localisation/localisation_manager.h"
#include "support/texts_that_do_not_fit.h"

namespace Velmora {

// Plays nothing, and knows what it should have played.
struct QuietAudio : IAudioService {
    void MuteGroup(NamedAudioGroup, bool) override {}
    void MuteGroups(const std::vector<NamedAudioGroup>&, bool) override {}
    bool IsGroupMuted(NamedAudioGroup) const override { return false; }
    void FadeOutMusic(float) override {}
    void FadeInMusic(float) override {}
    void FadeOutSFX(float) override {}
    void FadeInSFX(float) override {}
    void FadeOutSound(const std::string&) override {}
    void FadeInSound(const std::string&) override {}
    // Names are kept in the order of the calls, repeats included, so a test can check how often a
    // sound was asked for.
    void PlaySound(const std::string& name) override { played.push_back(name); }
    bool StopSound(const std::string&) override { return true; }
    void AddPreset(const std::string&) override {}
    void RemovePreset(const std::string&) override {}
    bool IsPlayingAudio(NamedAudioGroup) const override { return false; }
    void SetTime(NamedAudioGroup, float) override {}
    void SetSoloGroup(NamedAudioGroup, bool) override {}
    std::vector<std::string> played;
};

// A canvas to put interface parts on, in a game that speaks English and can change to its other languages.
struct UIFixture : GameFixture {
    UIFixture() {
        using Core::Localisation::LocalisationManager;
        // Messages below a warning are not printed, which keeps the test output short.
        engine::Log::SetPrintedLevel(engine::LogLevel::Warning);
        // The manager needs constructor arguments, so a factory builds it: the language provider
        // and a device locale of en and US.
        project.Single<LocalisationManager>([](engine::Container&) {
            return std::make_unique<LocalisationManager>(
                Core::Localisation::KZRLanguageProvider(),
                std::vector<Core::Localisation::DeviceLocaleRepresentation>{{"en", "US", ""}});
        });
        project.Single<QuietAudio>().As<IAudioService>();
        project.Single<AudioDispatcher>();
        engine::Object::Create("Camera").Add<engine::Camera>();
        canvas = &engine::Object::Create("Canvas");
        canvas->Add<engine::Canvas>();
    }
    // The JSON becomes a template that is instantiated under the canvas, so it can use what
    // templates can, such as extends and children. The reference is to the root of the new
    // instance.
    engine::Object& Make(const std::string& json) {
        return engine::Template::FromJson(engine::ParseJson(json, "test"), "Part")->Instantiate(canvas);
    }
    void Speak(const std::string& code) {
        auto& manager = project.Get<Core::Localisation::LocalisationManager>();
        manager.SetCurrentLanguage(manager.GetLanguageWithCode(code));
    }
    // Set by the constructor and needed by Make, which parents new parts to it.
    engine::Object* canvas;
};

}  // namespace Velmora
