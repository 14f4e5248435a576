/*
 * Dresses an object's sprite parts in skins, tints them and plays clips on numbered tracks, which
 * are the layers of one ClipMixer. Creation gathers the parts, then applies the skin, colour and
 * animation from the data through the same methods that callers use later.
 */
#include "engine/animation/character.h"

#include <cmath>

#include "engine/base/log.h"
#include "engine/ui/sprite_drawable.h"

namespace engine {

REGISTER_COMPONENT(Character);

void Character::OnCreated() {
    // Each part's own colour has to be noted before SetColor below multiplies it, or the tint
    // would count as the part's own.
    for (SpriteDrawable* drawable : GetObject().GetAll<SpriteDrawable>())
        m_parts.push_back({drawable, drawable->GetColor()});
    m_mixer.EndedEvent.Add(this, [this](std::uint32_t id) {
        const ClipMixer::Running* running = m_mixer.Find(id);
        if (!running) return;
        // This copy keeps the clip alive while the handlers run, even if one of them puts
        // something else on the track.
        const std::shared_ptr<const Clip> clip = running->binding.GetClip();
        AnimationEndedEvent(running->layer, *clip);
    });
    if (!m_skin.empty()) SetSkin(m_skin);
    if (m_color != Color::k_white) SetColor(m_color);
    if (!m_animation.empty()) Play(0, m_animation, true);
}

void Character::OnEnabled() {
    Animations::Add(*this);
    m_mixer.WritePose();
}

bool Character::SetSkin(const std::string& name) {
    if (!m_skins.contains(name)) {
        Log::Warning("{} has no skin {}", GetObject().Path(), name);
        return false;
    }
    m_skin = name;
    Dress();
    return true;
}

// Parts that the skin doesn't list are left alone, so a picture from an earlier skin can stay on.
void Character::Dress() {
    const auto* skin = m_skins.Find(m_skin);
    if (!skin) return;
    for (const auto& [path, sprite] : *skin) {
        const Object* part = GetObject().FindChild(path);
        if (auto* drawable = part ? part->Get<SpriteDrawable>() : nullptr) drawable->SetSprite(sprite);
        else Log::Warning("{}: the skin {} has a picture for {}, which isn't there", GetObject().Path(), m_skin, path);
    }
}

void Character::ToSetupPose() {
    m_mixer.Rest();
    Dress();
}

std::shared_ptr<const Clip> Character::FindAnimation(const std::string& name) const {
    const auto* clip = m_animations.Find(name);
    return clip ? *clip : nullptr;
}

ClipHandle Character::Play(int track, const std::string& animation, bool loops) {
    const auto clip = FindAnimation(animation);
    if (!clip) Log::Warning("{} has no animation {}", GetObject().Path(), animation);
    return clip ? Play(track, clip, loops) : ClipHandle{};
}

ClipHandle Character::Play(int track, std::shared_ptr<const Clip> clip, bool loops) {
    if (!clip) return {};
    // Clearing comes before the start, as it would otherwise remove the new clip too. A null clip
    // has returned by now and leaves the track as it was.
    m_mixer.RemoveLayer(track);
    ClipHandle handle(*this, m_mixer, m_mixer.Start(std::move(clip), GetObject(), track));
    handle.SetLoops(loops);
    return handle;
}

void Character::ClearTrack(int track) { m_mixer.RemoveLayer(track); }

void Character::SetColor(const Color& color) {
    m_color = color;
    for (const Part& part : m_parts) {
        // Starting from the part's own colour keeps calls from adding up: 0.5 tinted by 0.5 gives
        // 0.25, and white brings back 0.5.
        if (part.drawable) part.drawable->SetColor(part.color * color);
    }
}

void Character::SetFlipped(bool isFlipped) {
    const Vec2 scale = GetObject().Scale();
    GetObject().SetScale(Vec2{isFlipped ? -std::abs(scale.x) : std::abs(scale.x), scale.y});
}

}  // namespace engine
