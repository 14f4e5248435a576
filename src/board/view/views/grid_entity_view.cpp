#include "board/view/views/grid_entity_view.h"

#include <algorithm>

#include "core/utils/log_utils.h"
#include "engine/base/frame_time.h"

namespace Velmora::Grid {

REGISTER_COMPONENT(GridEntityView);

void GridEntityView::OnCreated() {
    for (engine::Drawable* drawable : GetObject().GetAll<engine::Drawable>())
        m_drawables.push_back({drawable, drawable->Order()});
    if (m_spriteWrapper) m_wrapperAtRest = m_spriteWrapper->Place();
}

void GridEntityView::SetLook(const GridEntityLook& look) {
    m_look = &look;
    if (m_sprite && look.sprite) m_sprite->SetSprite(look.sprite);
}

bool GridEntityView::RefreshState(const std::vector<GridEntityPropertyData>& properties) {
    if (!m_look || !m_sprite) return false;
    for (const GridEntityLook::State& state : m_look->states) {
        const bool fits =
            std::any_of(properties.begin(), properties.end(), [&state](const GridEntityPropertyData& property) {
                return property.Type() == state.property && property.Value() == state.value;
            });
        if (!fits) continue;
        if (m_sprite->GetSprite() == state.sprite) return false;
        m_sprite->SetSprite(state.sprite);
        return true;
    }
    return false;
}

void GridEntityView::ShowCollected(const GridEntityView& original) {
    if (m_sprite && original.m_look && original.m_look->collected) m_sprite->SetSprite(original.m_look->collected);
}

void GridEntityView::ShowContained(const engine::SpriteRef& sprite) {
    if (m_contained) m_contained->SetSprite(sprite);
}

const TokenPlaybackInformation& GridEntityView::Playback() const {
    static const TokenPlaybackInformation still;
    return m_playback ? *m_playback : still;
}

std::vector<GridEntityView::PlayingClip>::iterator GridEntityView::FindClip(const ClipRef& clip) {
    return std::find_if(m_clips.begin(), m_clips.end(),
                        [&clip](const PlayingClip& playing) { return playing.clip == clip; });
}

engine::ClipHandle GridEntityView::PlayPausedAnimationClip(const ClipRef& clip) {
    auto* player = Get<engine::ClipPlayer>();
    if (!clip || !player) return {};
    if (const auto playing = FindClip(clip); playing != m_clips.end()) {
        ++playing->players;
        return playing->handle;
    }
    if (m_clips.size() == k_maximumAnimationSlots) {
        LogUtils::WarningLog(fmt::format("GridEntityView {} can't add {} because it's run out of slots.",
                                         GetObject().Name(), clip->Source()));
        return {};
    }
    m_clips.push_back({clip, player->StartPaused(clip), 1});
    return m_clips.back().handle;
}

bool GridEntityView::IsAnimationClipPlaying(const ClipRef& clip) const {
    return const_cast<GridEntityView*>(this)->FindClip(clip) != m_clips.end();
}

void GridEntityView::RemoveAnimationClip(const ClipRef& clip) {
    const auto playing = FindClip(clip);
    if (playing == m_clips.end() || --playing->players > 0) return;
    playing->handle.Remove();
    m_clips.erase(playing);
}

void GridEntityView::DestroyClipGraph() {
    for (PlayingClip& playing : m_clips) playing.handle.Remove();
    m_clips.clear();
}

void GridEntityView::SetSortingOrder(int order) {
    // What lies behind the picture, or before it, stays there.
    const int shift = order - (m_drawables.empty() ? 0 : m_drawables.front().order);
    for (const OrderedDrawable& ordered : m_drawables) {
        if (ordered.drawable) ordered.drawable->SetOrder(ordered.order + shift);
    }
}

void GridEntityView::ResetSortingOrder() {
    for (const OrderedDrawable& ordered : m_drawables) {
        if (ordered.drawable) ordered.drawable->SetOrder(ordered.order);
    }
}

void GridEntityView::SetLayer(const std::string& layer) {
    for (const OrderedDrawable& ordered : m_drawables) {
        if (ordered.drawable) ordered.drawable->SetLayer(layer);
    }
}

void GridEntityView::SetAlpha(float alpha) {
    if (m_sprite) m_sprite->SetAlpha(alpha);
}

void GridEntityView::SetRotation(float degrees) {
    m_wrapperAtRest.rotation = degrees;
    if (m_spriteWrapper) m_spriteWrapper->SetRotation(degrees);
}

void GridEntityView::SetCenter(engine::Vec2 center) {
    m_wrapperAtRest.position = center;
    if (m_spriteWrapper) m_spriteWrapper->SetAnchoredPosition(center);
}

void GridEntityView::Update() {
    if (!m_compositeTransformEffect.Update(engine::Time::Delta()) || !m_spriteWrapper) return;
    engine::Placement place = m_wrapperAtRest;
    place.position += m_compositeTransformEffect.Offset;
    place.rotation += m_compositeTransformEffect.Rotation;
    place.scale *= m_compositeTransformEffect.Scale;
    m_spriteWrapper->SetPlace(place);
}

}  // namespace Velmora::Grid
