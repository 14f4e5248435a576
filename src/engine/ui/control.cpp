#include "engine/ui/control.h"

#include <cmath>

#include "engine/audio/audio.h"
#include "engine/base/frame_time.h"
#include "engine/scene/drawable.h"
#include "engine/scene/object.h"

namespace engine {

namespace {

constexpr float k_pressSeconds = 0.05f;
constexpr float k_releaseSeconds = 0.3f;

// A pressed control is smaller; its edge still belongs to it.
constexpr float k_pressedTouchMargin = 16;

// How far the control is still pressed, this long after it was let go: it springs back a little beyond its rest.
float SpringBack(float seconds) { return std::exp(-14 * seconds) * std::cos(24 * seconds); }

}  // namespace

void Control::OnCreated() {
    if (Drawable* picture = Get<Drawable>()) picture->SetTakesTouches(true);
}

void Control::OnEnabled() {
    if (!m_interactable) ShowInteractable();
}

void Control::OnDisabled() {
    m_isPressed = false;
    if (!m_isMoving) return;
    Give(false);
    StopRoutines();
    Rest();
}

bool Control::IsAnswering() const { return m_interactable && IsWorking(); }

void Control::PlaySound() const {
    if (!m_sound.empty()) Audio::Play(m_sound);
}

void Control::SetInteractable(bool isInteractable) {
    if (m_interactable == isInteractable) return;
    m_interactable = isInteractable;
    if (!isInteractable) Give(false);
    ShowInteractable();
}

void Control::ShowInteractable() {
    for (Drawable* part : GetObject().GetAll<Drawable>()) part->SetDimmed(!m_interactable);
}

void Control::OnTouchDown(Vec2) {
    if (!IsAnswering()) return;
    m_isPressed = true;
    Give(true);
    m_pressEvent.Raise();
}

void Control::OnTouchUp(Vec2) {
    Give(false);
    m_isPressed = false;
}

void Control::OnTouchInside(bool isInside) {
    if (m_isPressed) Give(isInside);
}

void Control::Give(bool isPressed) {
    if (m_isGiving == isPressed || m_pressedScale == 1) return;
    m_isGiving = isPressed;
    if (Drawable* picture = Get<Drawable>()) {
        picture->SetTouchMargin(picture->TouchMargin() + (isPressed ? k_pressedTouchMargin : -k_pressedTouchMargin));
    }
    if (m_isMoving) return;
    m_isMoving = true;
    m_restScale = GetObject().Scale();
    StartRoutine(FollowPress());
}

// Moves already within the call that starts it, so that the finger is answered in the same frame.
Routine Control::FollowPress() {
    float given = 0, releasedFrom = 0, sinceRelease = 0;
    while (m_isGiving || sinceRelease < k_releaseSeconds) {
        const float step = std::max(Time::UnscaledDelta(), 1.0f / 120);
        if (m_isGiving) {
            given = releasedFrom = std::min(1.0f, given + step / k_pressSeconds);
            sinceRelease = 0;
        } else {
            sinceRelease += step;
            given = releasedFrom * SpringBack(sinceRelease);
        }
        GetObject().SetScale(m_restScale * Lerp(1.0f, m_pressedScale, given));
        co_await NextFrame();
    }
    Rest();
}

void Control::Rest() {
    m_isMoving = false;
    GetObject().SetScale(m_restScale);
}

}  // namespace engine
