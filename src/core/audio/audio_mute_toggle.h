#pragma once

#include "core/audio/audio_dispatcher.h"
#include "core/persistence/player_prefs_utils.h"
#include "core/services/haptic_feedback.h"
#include "core/services/user_properties_signal.h"
#include "engine/base/container.h"
#include "engine/base/signal_bus.h"
#include "engine/ui/toggle.h"

namespace Velmora {

// Lets a toggle of the settings switch the music, the sounds or the vibration, and remembers the choice for the player.
class AudioMuteToggle : public engine::Component {
public:
    enum class MuteAudioType { Sfx, Music, Vibration };
    DESCRIBE_NESTED_ENUM(MuteAudioType, Sfx, Music, Vibration)

    void OnValueChanged(bool isOn);

protected:
    void OnStart() override;

private:
    bool IsOn() const;
    void Remember(const char* preference, const char* userProperty, bool isMuted);

    MuteAudioType m_audioType = MuteAudioType::Sfx;
    engine::Inject<IAudioService> m_audioService;
    engine::Inject<PlayerPrefsUtils> m_playerPrefs;
    engine::Inject<IHapticFeedbackService> m_hapticFeedbackService;
    engine::Inject<engine::SignalBus> m_signalBus;
    DESCRIBE(AudioMuteToggle, (engine::Component), m_audioType, OnValueChanged)
};

}  // namespace Velmora
