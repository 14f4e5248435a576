/*
 * Lays running clips over each other on one pose and reports the moments they pass. Advance moves
 * the clocks, WritePose applies the clips from the lowest layer up, and Report then fires events
 * for the span between reportedTime and time. Without a change in m_hasChanged, Advance writes and
 * reports nothing. Handles keep ids, since pointers into m_running break when clips are added or
 * removed.
 */
#include "engine/animation/clip_mixer.h"

#include <algorithm>
#include <cmath>

#include "engine/base/frame_time.h"

namespace engine {

std::uint32_t ClipMixer::Start(std::shared_ptr<const Clip> clip, Object& object, int layer) {
    Running running;
    running.id = ++m_lastId;
    running.layer = layer;
    running.loops = clip->Loops();
    running.startFrame = Time::Frame();
    running.binding = ClipBinding(std::move(clip), object, m_pose);
    const auto isBelow = [](int above, const Running& other) { return above < other.layer; };
    // The place behind clips of the same layer, so the newer one is applied later and wins: layer
    // 0 among layers 0, 0, 1 goes to index 2.
    m_running.insert(std::upper_bound(m_running.begin(), m_running.end(), layer, isBelow), std::move(running));
    m_hasChanged = true;
    return m_lastId;
}

ClipMixer::Running* ClipMixer::Find(std::uint32_t id) {
    const auto found =
        std::find_if(m_running.begin(), m_running.end(), [id](const Running& running) { return running.id == id; });
    return found == m_running.end() ? nullptr : &*found;
}

// At zero or below, reportedTime becomes -1: Report skips empty spans, so from 0 the moment 0
// itself could not be passed again.
void ClipMixer::SetTime(Running& running, double seconds) {
    running.time = seconds;
    // Going back makes what lies ahead count again.
    if (seconds < running.reportedTime) running.reportedTime = seconds > 0 ? seconds : -1;
    m_hasChanged = true;
}

void ClipMixer::Remove(std::uint32_t id) {
    m_hasChanged |= std::erase_if(m_running, [id](const Running& running) { return running.id == id; }) > 0;
}

void ClipMixer::RemoveLayer(int layer) {
    m_hasChanged |= std::erase_if(m_running, [layer](const Running& running) { return running.layer == layer; }) > 0;
}

bool ClipMixer::IsCalm() const {
    const auto stirs = [](const Running& running) {
        return !running.isPaused && !running.IsOver() && !running.binding.GetClip()->IsCalm();
    };
    return !m_hasChanged && std::none_of(m_running.begin(), m_running.end(), stirs);
}

void ClipMixer::Advance(Object& object, float seconds) {
    for (Running& running : m_running) {
        // The frame in which a clip begins shows its first moment.
        if (running.isPaused || running.IsOver() || running.startFrame == Time::Frame()) continue;
        // Not wrapped at the clip's length, because Report tells rounds apart by it.
        running.time += static_cast<double>(seconds) * running.speed;
        m_hasChanged = true;
    }
    if (!m_hasChanged) return;
    WritePose();
    Report(object);
}

void ClipMixer::WritePose() {
    m_hasChanged = false;
    for (const Running& running : m_running) running.binding.Apply(running.time, running.loops, m_pose);
    m_pose.Write();
}

ClipMixer::Running* ClipMixer::FindNextAfter(std::uint32_t id) {
    Running* next = nullptr;
    for (Running& running : m_running) {
        if (running.id > id && (!next || running.id < next->id)) next = &running;
    }
    return next;
}

void ClipMixer::Report(Object& object) {
    // By number, since whoever is called may start and remove clips.
    std::uint32_t id = 0;
    // Each turn looks up the next id afresh, as a listener may have shifted m_running. Clips it
    // starts get higher ids and are reached in the same call.
    while (Running* running = FindNextAfter(id)) {
        id = running->id;
        const double from = std::exchange(running->reportedTime, running->time), to = running->time;
        if (to <= from) continue;
        // Copied first, because running may dangle once FireClipEvents has called out.
        const double length = running->Length();
        const bool loops = running->loops;
        FireClipEvents(running->binding.GetClip(), object, from, to, loops);
        // With length 2, going from 1.5 to 2.5 raises the round from 0 to 1; a jump to 6.5 still
        // gives one event. The first from is -1 and would count as round -1 without the max.
        const bool isNewRound =
            loops && length > 0 && std::floor(to / length) > std::floor(std::max(from, 0.0) / length);
        if (isNewRound || (!loops && from < length && to >= length)) EndedEvent(id);
    }
}

// --- handles

std::shared_ptr<const Clip> ClipHandle::GetClip() const {
    const auto* running = Find();
    return running ? running->binding.GetClip() : nullptr;
}

float ClipHandle::Time() const {
    const auto* running = Find();
    return running ? static_cast<float>(running->time) : 0;
}

void ClipHandle::SetTime(float seconds) {
    if (auto* running = Find()) m_mixer->SetTime(*running, seconds);
}

void ClipHandle::SetSpeed(float speed) {
    if (auto* running = Find()) running->speed = speed;
}

void ClipHandle::SetLoops(bool loops) {
    if (auto* running = Find()) running->loops = loops;
}

void ClipHandle::SetPaused(bool isPaused) {
    if (auto* running = Find()) running->isPaused = isPaused;
}

bool ClipHandle::IsPlaying() const {
    const auto* running = Find();
    return running && !running->isPaused && !running->IsOver();
}

void ClipHandle::Remove() {
    // A default handle has no mixer, so the owner is asked first; an id already gone removes
    // nothing.
    if (m_owner) m_mixer->Remove(m_id);
}

}  // namespace engine
