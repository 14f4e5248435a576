#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/animation/animations.h"
#include "engine/animation/clip_mixer.h"
#include "engine/base/math.h"
#include "engine/base/ordered_map.h"
#include "engine/graphics/picture_library.h"

namespace engine {

class SpriteDrawable;

// A person, animal or thing put together from cut-out parts, which are the objects below it. It changes its looks by
// skins and plays one animation on each of its tracks; higher tracks lie over lower ones, as a face over a body.
//
//     "Character": {
//       "skins": {"default": {"Head": "tom/head", "Arm": "tom/arm"}, "shocked": {"Head": "tom/head_shocked"}},
//       "animations": {"idle": "Animations/TomIdle", "talk": "Animations/TomTalk"},
//       "skin": "default", "animation": "idle"
//     }
class Character : public Component, public IAnimated {
public:
    // False, with a warning, when there is no such skin; the looks stay as they are.
    bool SetSkin(const std::string& name);
    const std::string& Skin() const { return m_skin; }
    // Puts the parts back as the template has them, with the pictures of the current skin; the animations go on from
    // there.
    void ToSetupPose();

    // Takes the place of what the track plays. The handle steers its time and speed; it is empty, with a warning, when
    // there is no such animation.
    ClipHandle Play(int track, const std::string& animation, bool loops);
    ClipHandle Play(int track, std::shared_ptr<const Clip> clip, bool loops);
    void ClearTrack(int track);
    std::shared_ptr<const Clip> FindAnimation(const std::string& name) const;
    // With the track and the clip; for repeating ones at the end of every round.
    Event<int, const Clip&> AnimationEndedEvent;

    // Multiplies the colours of all parts.
    const Color& GetColor() const { return m_color; }
    void SetColor(const Color& color);
    // Looks the other way.
    void SetFlipped(bool isFlipped);

    void Advance(float seconds) override { m_mixer.Advance(GetObject(), seconds); }
    bool IsCalm() const override { return m_mixer.IsCalm(); }

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { Animations::Remove(*this); }

private:
    struct Part {
        Ref<SpriteDrawable> drawable;
        Color color;  // its own
    };
    void Dress();

    OrderedMap<std::string, OrderedMap<std::string, SpriteRef>> m_skins;
    OrderedMap<std::string, std::shared_ptr<const Clip>> m_animations;
    std::string m_skin;
    std::string m_animation;
    Color m_color;

    ClipMixer m_mixer;
    std::vector<Part> m_parts;
    DESCRIBE(Character, (Component), m_skins, m_animations, m_skin, m_animation, m_color)
};

}  // namespace engine
