#pragma once

#include <memory>
#include <string>
#include <vector>

#include "board/model/grid_entity_data.h"
#include "board/view/playback/grid_view_action.h"
#include "board/view/playback/token_playback_information.h"
#include "board/view/views/grid_entity_mark.h"
#include "board/view/views/transform_effects.h"
#include "engine/animation/clip_player.h"
#include "engine/ui/sprite_renderer.h"

namespace Velmora::Grid {

// What one kind of piece looks like: the template that it shares with others, and its own pictures.
struct GridEntityLook {
    // The picture for a property's value, as for the last layer of a crate, and how the piece gets there and waits in
    // it.
    struct State {
        std::string property;
        std::string value;
        engine::SpriteRef sprite;
        ClipRef spawnClip;  // none: the change of its kind
        ClipRef idleClip;   // repeats while the state lasts
        std::string spawnAudioEvent;
        engine::SpriteRef collected;  // what it gives away in this state
        DESCRIBE(State, (), property, value, sprite, spawnClip, idleClip, spawnAudioEvent, collected)
    };
    engine::TemplateLink templatePath;
    engine::SpriteRef sprite;
    std::vector<State> states;          // the first that fits holds
    engine::SpriteRef collected;        // what flies to the counter of an objective instead of the piece itself
    engine::TemplateLink removeEffect;  // in its own colours, instead of that of its kind
    DESCRIBE(GridEntityLook, (), templatePath, sprite, states, collected, removeEffect)
};

// The picture of one thing on the board, and all that actions may do to it. The object itself lies in its cell and is
// moved by code; effects push the wrapper below it, and clips move the picture below that.
class GridEntityView : public engine::Component {
public:
    enum class PlacementType { AtOrigin, None };
    DESCRIBE_NESTED_ENUM(PlacementType, AtOrigin, None)

    // The look must outlive the view.
    void SetLook(const GridEntityLook& look);
    bool HasStates() const { return m_look && !m_look->states.empty(); }
    // Enters the state of the first property that has one, and gives its sound, which may be empty; none when nothing
    // changed.
    const std::string* RefreshState(const std::vector<GridEntityPropertyData>& properties);
    // How these properties would be entered.
    ClipRef SpawnClipForState(const std::vector<GridEntityPropertyData>& properties) const;
    void PlayIdleAnimationForState();
    // The newest change has the view to itself; older ones are told so by their number.
    void SetCurrentTransformAction(const IGridViewAction& action) { m_transformAction = action.Number(); }
    bool IsCurrentTransformAction(const IGridViewAction& action) const { return m_transformAction == action.Number(); }
    bool HasNewerTransformAction(const IGridViewAction& action) const { return m_transformAction > action.Number(); }
    // Becomes what the piece gives away.
    void ShowCollected();
    // Lets the picture of what is inside be seen, with what that carries; for containers that have a place for it.
    void ShowContained(const GridEntityView& contained);
    // Lets the piece carry something, which moves with its picture.
    void AddMark(const engine::TemplateLink& mark);
    // None on most pieces.
    GridEntityMark* Mark() const { return m_mark; }
    // How its kind moves, comes and goes.
    const TokenPlaybackInformation& Playback() const;
    const engine::TemplateLink& RemoveEffect() const {
        return m_look && m_look->removeEffect ? m_look->removeEffect : Playback().removeEffect;
    }

    // Lays a clip over the others, for an action that sets its time. Several may play the same clip; it ends with the
    // last.
    engine::ClipHandle PlayPausedAnimationClip(const ClipRef& clip);
    bool IsAnimationClipPlaying(const ClipRef& clip) const;
    void RemoveAnimationClip(const ClipRef& clip);
    // Stops them all, before the piece goes. Its states play no more after that.
    void DestroyClipGraph();

    void PlayEffect(std::unique_ptr<ITransformEffect> effect) {
        m_compositeTransformEffect.AddEffect(std::move(effect));
    }

    void SetSortingOrder(int order);
    void ResetSortingOrder();
    void SetLayer(const std::string& layer);
    void SetVisible(bool isVisible) { GetObject().SetActive(isVisible); }
    void SetAlpha(float alpha);
    void SetRotation(float degrees);
    // For pieces larger than a cell: from the middle of their first cell to the middle of them all.
    void SetCenter(engine::Vec2 center);

    engine::SpriteRenderer* Sprite() const { return m_sprite; }
    // What stands for the piece elsewhere, as in a container.
    engine::SpriteRef RepresentativeView() const { return m_sprite ? m_sprite->GetSprite() : nullptr; }
    PlacementType Placement() const { return m_placementType; }
    engine::Vec2 Position() const { return GetObject().LocalPosition().XY(); }
    // Among pieces of the same sorting order; nearer ones, with less, lie in front.
    void SetDepth(float depth) { GetObject().SetLocalPosition(engine::Vec3(Position(), depth)); }
    void SetPosition(engine::Vec2 position) {
        GetObject().SetLocalPosition(engine::Vec3(position, GetObject().LocalPosition().z));
    }

protected:
    void OnCreated() override;
    void Update() override;

private:
    // Clips beyond these would hardly be seen.
    static constexpr std::size_t k_maximumAnimationSlots = 3;

    struct PlayingClip {
        ClipRef clip;
        engine::ClipHandle handle;
        int players;
    };
    struct OrderedDrawable {
        engine::Ref<engine::Drawable> drawable;
        int order;
    };
    std::vector<PlayingClip>::iterator FindClip(const ClipRef& clip);
    const GridEntityLook::State* FindState(const std::vector<GridEntityPropertyData>& properties) const;

    engine::Ref<engine::SpriteRenderer> m_sprite;
    engine::Ref<engine::SpriteRenderer> m_contained;
    engine::Ref<engine::SpriteRenderer> m_containedMark;
    engine::Ref<engine::Object> m_spriteWrapper;
    engine::Ref<GridEntityMark> m_mark;
    std::shared_ptr<const TokenPlaybackInformation> m_playback;
    PlacementType m_placementType = PlacementType::AtOrigin;

    const GridEntityLook* m_look = nullptr;
    const GridEntityLook::State* m_state = nullptr;
    std::uint32_t m_transformAction = 0;
    engine::ClipHandle m_idle;
    bool m_isGoing = false;
    std::vector<OrderedDrawable> m_drawables;
    std::vector<PlayingClip> m_clips;
    CompositeTransformEffect m_compositeTransformEffect;
    engine::Placement m_wrapperAtRest;

    DESCRIBE(GridEntityView, (engine::Component), m_sprite, m_contained, m_containedMark, m_spriteWrapper, m_playback,
             m_placementType)
};

}  // namespace Velmora::Grid
