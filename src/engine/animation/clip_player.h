#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/animation/animations.h"
#include "engine/animation/clip_mixer.h"

namespace engine {

// Plays clips on an object without any states: its own by name, or any clip that code hands it, several at once.
// Code that moves the object itself while clips play needs clips that name parts below.
class ClipPlayer : public Component, public IAnimated {
public:
    // From the beginning, in the place of what was played by name before; without a name the player's first clip.
    void Play(const std::string& name = {});
    void Stop() { m_played.Remove(); }
    bool IsPlaying() const { return m_played.IsPlaying(); }
    bool IsPlaying(std::string_view name) const;

    // Lays a clip over those that are there. It stays, at its end too, until it is removed.
    ClipHandle Start(std::shared_ptr<const Clip> clip);
    // The same for code that sets its time in every frame.
    ClipHandle StartPaused(std::shared_ptr<const Clip> clip);
    // Writes the pose now instead of later in the frame.
    void ApplyNow();

    void Advance(float seconds) override { m_mixer.Advance(GetObject(), seconds); }
    bool IsCalm() const override { return m_mixer.IsCalm(); }

protected:
    void OnEnabled() override;
    void OnDisabled() override { Animations::Remove(*this); }

private:
    std::vector<std::shared_ptr<const Clip>> m_clips;
    bool m_playsWhenEnabled = false;

    ClipMixer m_mixer;
    ClipHandle m_played;

    DESCRIBE(ClipPlayer, (Component), m_clips, m_playsWhenEnabled, Play, Stop)
};

}  // namespace engine
