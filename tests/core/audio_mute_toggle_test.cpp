/*
 * Checks toggles that mute groups of sounds and remember the player's choice. Switching one
 * changes the audio service, stores a number in the preferences and sends a signal with the new
 * status. A toggle made later takes its state from the stored number.
 */
#include "core/game_fixture.h"

#include "core/audio/audio_mute_toggle.h"
#include "core/audio/middleware_audio_service.h"

namespace Velmora {
namespace {

struct MuteToggles : GameFixture {
    // Registers everything before a toggle is made, as its component is given these services. The
    // signal is declared before it is subscribed to; each property sent is added to told, so order
    // and repetitions show.
    MuteToggles() {
        project.Single<MiddlewareAudioService>().As<IAudioService>();
        project.Instance(preferences);
        project.Instance(playerPrefs);
        project.Instance(signals);
        signals.Declare<UserPropertiesSignal>();
        signals.Subscribe<UserPropertiesSignal>(this, [this](const UserPropertiesSignal& signal) {
            for (const auto& [name, value] : signal.Properties) told += name + "=" + engine::FormatJson(value) + " ";
        });
    }
    engine::Toggle& Make(const char* type) {
        const engine::JsonValue json{{"Toggle", engine::JsonValue::object()},
                                     {"AudioMuteToggle", {{"audioType", type}}}};
        auto& toggle = *engine::Template::FromJson(json, "test")->Instantiate().Get<engine::Toggle>();
        // Gives the new component time to start and set the toggle from the preferences before a
        // test looks at it.
        Play(0.1);
        return toggle;
    }

    // Declared before playerPrefs, which is built on it.
    engine::Preferences preferences{folder / "preferences.json"};
    PlayerPrefsUtils playerPrefs{preferences};
    engine::SignalBus signals;
    std::string told;
};

TEST_F(MuteToggles, RememberWhatThePlayerHasMuted) {
    engine::Toggle& music = Make("Music");
    engine::Toggle& sounds = Make("Sfx");
    EXPECT_TRUE(music.IsOn());
    sounds.SetOn(false);
    auto& audio = project.Get<IAudioService>();
    EXPECT_FALSE(audio.IsGroupMuted(NamedAudioGroup::Music));
    // The sound toggle stands for all groups but the music, not for Sfx alone.
    for (const NamedAudioGroup group : k_allAudioGroups) {
        if (group != NamedAudioGroup::Music) {
            EXPECT_TRUE(audio.IsGroupMuted(group));
        }
    }
    music.SetOn(false);
    music.SetOn(true);
    EXPECT_EQ(playerPrefs.TryGetPlayerInt("muteSFX"), 1);
    // Switching the music back on stores 0 instead of removing the entry.
    EXPECT_EQ(playerPrefs.TryGetPlayerInt("muteBGM"), 0);
    // Exactly one entry for each change; making the toggles has sent nothing.
    EXPECT_EQ(told, "sound_status=false music_status=false music_status=true ");
    EXPECT_FALSE(Make("Sfx").IsOn());
}

// Here the number has the opposite sense: switching vibration on stores 1 under muteVibration,
// whereas for sounds 1 means off. With nothing stored, the toggle is off.
TEST_F(MuteToggles, VibrationIsOffUntilItIsAskedFor) {
    engine::Toggle& vibration = Make("Vibration");
    EXPECT_FALSE(vibration.IsOn());
    vibration.SetOn(true);
    EXPECT_EQ(playerPrefs.TryGetPlayerInt("muteVibration"), 1);
    EXPECT_TRUE(Make("Vibration").IsOn());
}

}  // namespace
}  // namespace Velmora
