#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/animation/clip.h"
#include "engine/animation/pose.h"
#include "engine/base/event.h"
#include "engine/base/ref.h"

namespace engine {

// Several clips at work on the same parts at once. Where two want the same, the one on the higher layer wins, and on
// one layer the later one. The engine room of ClipPlayer and Character.
class ClipMixer {
public:
    struct Running {
        std::uint32_t id = 0;
        int layer = 0;
        ClipBinding binding;
        double time = 0;
        double reportedTime = -1;
        float speed = 1;
        bool loops = false;
        bool isPaused = false;
        std::uint64_t startFrame = 0;

        float Length() const { return binding.GetClip()->Length(); }
        bool IsOver() const { return !loops && reportedTime >= Length(); }
    };

    std::uint32_t Start(std::shared_ptr<const Clip> clip, Object& object, int layer = 0);
    Running* Find(std::uint32_t id);
    void SetTime(Running& running, double seconds);
    // What only this clip moved goes back to where it was.
    void Remove(std::uint32_t id);
    void RemoveLayer(int layer);
    const std::vector<Running>& All() const { return m_running; }

    bool IsCalm() const;
    void Advance(Object& object, float seconds);
    void WritePose();
    // Brings all parts back to where they were, until the clips move on.
    void Rest() { m_pose.Write(); }

    // A clip came to its end, or a repeating one to the end of a round.
    Event<std::uint32_t> EndedEvent;

private:
    void Report(Object& object);
    Running* FindNextAfter(std::uint32_t id);

    std::vector<Running> m_running;  // in the order in which they are laid over each other
    Pose m_pose;
    std::uint32_t m_lastId = 0;
    bool m_hasChanged = false;
};

// A clip that was started on an object. It may be steered as long as it is there, also while the object is switched
// off; afterwards all of this does nothing.
class ClipHandle {
public:
    ClipHandle() = default;
    ClipHandle(Component& owner, ClipMixer& mixer, std::uint32_t id) : m_owner(&owner), m_mixer(&mixer), m_id(id) {}

    bool IsValid() const { return Find() != nullptr; }
    explicit operator bool() const { return IsValid(); }
    std::shared_ptr<const Clip> GetClip() const;
    // Seconds of the clip; behind its end it stays there, or begins anew when it loops.
    float Time() const;
    // Calls what lies on the way from the time before.
    void SetTime(float seconds);
    void Pause() { SetPaused(true); }
    void Resume() { SetPaused(false); }
    void SetSpeed(float speed);
    void SetLoops(bool loops);
    // Moving on by itself.
    bool IsPlaying() const;
    // Takes the clip off the object.
    void Remove();

private:
    ClipMixer::Running* Find() const { return m_owner ? m_mixer->Find(m_id) : nullptr; }
    void SetPaused(bool isPaused);

    Ref<Component> m_owner;
    ClipMixer* m_mixer = nullptr;
    std::uint32_t m_id = 0;
};

}  // namespace engine
