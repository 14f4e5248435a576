/*
 * Shows one entity: its picture by state, its clips, its drawing order and the effects that shift
 * it. SetLook comes first, then RefreshState picks a state and PlayIdleAnimationForState starts
 * that state's clip. Other clips are shared between players by counting, and DestroyClipGraph ends
 * them and freezes the state. Update lays the running effects over a resting place that
 * SetRotation and SetCenter keep up to date.
 */
#include "board/view/views/grid_entity_view.h"

#include <algorithm>

#include "board/view/views/linked_segment_view.h"
#include "core/utils/log_utils.h"
#include "engine/base/frame_time.h"

namespace Velmora::Grid {

REGISTER_COMPONENT(GridEntityView);

// Remembers the orders and the place from the template, from which later shifts and effects are
// reckoned.
void GridEntityView::OnCreated() {
    for (engine::Drawable* drawable : GetObject().GetAll<engine::Drawable>())
        m_drawables.push_back({drawable, drawable->Order()});
    if (m_spriteWrapper) m_wrapperAtRest = m_spriteWrapper->Place();
}

void GridEntityView::SetLook(const GridEntityLook& look) {
    // Only the address is kept, so the look must outlive the view.
    m_look = &look;
    if (m_sprite && look.sprite) m_sprite->SetSprite(look.sprite);
}

// States are tried in the order of the look, and the first that matches any one of the properties
// wins, so the order of the states decides when several would fit.
const GridEntityLook::State* GridEntityView::FindState(const std::vector<GridEntityPropertyData>& properties) const {
    if (!m_look) return nullptr;
    const auto found =
        std::find_if(m_look->states.begin(), m_look->states.end(), [&properties](const GridEntityLook::State& state) {
            return std::any_of(properties.begin(), properties.end(), [&state](const GridEntityPropertyData& property) {
                return property.Type() == state.property && property.Value() == state.value;
            });
        });
    return found == m_look->states.end() ? nullptr : &*found;
}

// Returns the spawn sound only when the state has really changed. Null means the view is going, no
// state fits, or it is the same state; the old state and picture then stay.
const std::string* GridEntityView::RefreshState(const std::vector<GridEntityPropertyData>& properties) {
    const GridEntityLook::State* state = FindState(properties);
    if (m_isGoing || !state || state == m_state) return nullptr;
    m_state = state;
    // Removed so that PlayIdleAnimationForState can start the new clip, since it leaves a playing
    // one alone.
    m_idle.Remove();
    if (m_sprite && state->sprite) m_sprite->SetSprite(state->sprite);
    return &state->spawnAudioEvent;
}

// Looks the state up without entering it, so it can be asked before RefreshState. Without a clip
// in the state, the general change animation serves.
ClipRef GridEntityView::SpawnClipForState(const std::vector<GridEntityPropertyData>& properties) const {
    const GridEntityLook::State* state = FindState(properties);
    return state && state->spawnClip ? state->spawnClip : Playback().changeAnimation;
}

void GridEntityView::PlayIdleAnimationForState() {
    auto* player = Get<engine::ClipPlayer>();
    if (!m_isGoing && m_state && m_state->idleClip && player && !m_idle.IsPlaying())
        m_idle = player->Start(m_state->idleClip);
}

void GridEntityView::ShowCollected() {
    // Of a shape over many cells, one cell is collected.
    constexpr GridIndex k_oneCell[] = {{0, 0}};
    if (auto* shape = Get<LinkedSegmentView>()) shape->CalculateViewSegments(k_oneCell);
    if (!m_sprite || !m_look) return;
    // The picture of the current state goes before that of the look; without either, the present
    // one stays.
    const engine::SpriteRef& collected = m_state && m_state->collected ? m_state->collected : m_look->collected;
    if (collected) m_sprite->SetSprite(collected);
}

void GridEntityView::ShowContained(const GridEntityView& contained) {
    if (m_contained) m_contained->SetSprite(contained.RepresentativeView());
    if (m_containedMark && contained.Mark()) m_containedMark->SetSprite(contained.Mark()->RepresentativeMarkSprite());
}

void GridEntityView::AddMark(const engine::TemplateLink& mark) {
    if (!m_sprite) return;
    // Hung under the picture, so the mark moves and turns with it.
    engine::Object& object = mark.Instantiate(&m_sprite->GetObject());
    m_mark = object.Get<GridEntityMark>();
    // Joined to the list so that sorting order and layer reach the mark as well.
    for (engine::Drawable* drawable : object.GetAll<engine::Drawable>())
        m_drawables.push_back({drawable, drawable->Order()});
}

const TokenPlaybackInformation& GridEntityView::Playback() const {
    // One shared set of defaults for views without playback information, so callers always get a
    // valid reference.
    static const TokenPlaybackInformation still;
    return m_playback ? *m_playback : still;
}

std::vector<GridEntityView::PlayingClip>::iterator GridEntityView::FindClip(const ClipRef& clip) {
    return std::find_if(m_clips.begin(), m_clips.end(),
                        [&clip](const PlayingClip& playing) { return playing.clip == clip; });
}

// A clip that already has a slot is shared: the count goes up and the same handle is returned.
// Each such call needs its own RemoveAnimationClip. The handle is empty without a clip, a player
// or a free slot.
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

// True as soon as the clip has a slot, even while it is still paused. The cast is only there to
// reuse FindClip, which changes nothing.
bool GridEntityView::IsAnimationClipPlaying(const ClipRef& clip) const {
    return const_cast<GridEntityView*>(this)->FindClip(clip) != m_clips.end();
}

void GridEntityView::RemoveAnimationClip(const ClipRef& clip) {
    const auto playing = FindClip(clip);
    // With two players the first call lowers the count to 1 and leaves the clip running; the
    // second stops it and frees the slot. An unknown clip is ignored.
    if (playing == m_clips.end() || --playing->players > 0) return;
    playing->handle.Remove();
    m_clips.erase(playing);
}

void GridEntityView::DestroyClipGraph() {
    // From here on RefreshState and PlayIdleAnimationForState do nothing.
    m_isGoing = true;
    m_idle.Remove();
    for (PlayingClip& playing : m_clips) playing.handle.Remove();
    m_clips.clear();
}

void GridEntityView::SetSortingOrder(int order) {
    // What lies behind the picture, or before it, stays there.
    const int shift = order - (m_drawables.empty() ? 0 : m_drawables.front().order);
    // The first drawable lands on the given order and the others keep their distance: 10, 9 and 12
    // moved to 50 become 50, 49 and 52. The remembered orders are not changed, so repeated calls
    // don't add up.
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
    // Stored as well as shown; otherwise the next effect would start from the old angle in Update.
    m_wrapperAtRest.rotation = degrees;
    if (m_spriteWrapper) m_spriteWrapper->SetRotation(degrees);
}

void GridEntityView::SetCenter(engine::Vec2 center) {
    m_wrapperAtRest.position = center;
    if (m_spriteWrapper) m_spriteWrapper->SetAnchoredPosition(center);
}

void GridEntityView::Update() {
    // The effects are advanced first, so their time runs even without a wrapper.
    if (!m_compositeTransformEffect.Update(engine::Time::Delta()) || !m_spriteWrapper) return;
    // Starts from the resting place in each frame, so that effects don't pile up. A rest at (1, 0)
    // with an offset of (0, 0.5) gives (1, 0.5); rotation is added too, while scale is multiplied.
    engine::Placement place = m_wrapperAtRest;
    place.position += m_compositeTransformEffect.Offset;
    place.rotation += m_compositeTransformEffect.Rotation;
    place.scale *= m_compositeTransformEffect.Scale;
    m_spriteWrapper->SetPlace(place);
}

}  // namespace Velmora::Grid
