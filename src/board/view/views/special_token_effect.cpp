/*
 * Plays what a special token does as it goes off, as a list of timed steps. Setup collects the
 * damage that the token causes and, if it sends rays, the pieces that they go to.
 * CalculateViewTimings turns this into steps, in seconds after the token's own start, and
 * ApplyViewTimings then books the token's cells with the result. StartAction begins the swelling,
 * and OnUpdate plays each step once its time has come. The steps capture cells, times and targets
 * by value, because they run long after the planning has returned.
 */
#include "board/view/views/special_token_effect.h"

#include <algorithm>

#include "board/resolution/grid_resolution_stage.h"
#include "board/view/playback/stagger.h"
#include "board/view/views/flying_effect.h"
#include "board/view/views/grid_view_objective_bomb_target_override.h"

namespace Velmora::Grid {

REGISTER_COMPONENT(SpecialTokenEffect);

namespace {

// Above the other pieces, and above the shade that some tokens lay over these.
constexpr int k_orderOfCharged = 8;
constexpr float k_timeToChange = 0.05f;

// The piece that a blast hits in a cell; none for the floor.
const GridEntity* PieceAt(const GridEntityModel& model, GridIndex cell) {
    // Only something with a match category counts as a piece, and the first one found is taken.
    for (const GridEntity* entity : model.EntitiesAt(cell)) {
        if (model.TryGetProperty<SharedText>(GridEntityPropertyType::MatchCategory, entity->ID())) return entity;
    }
    return nullptr;
}

// An area that is hit from afar has its middle where the piece comes down.
GridIndex TargetOf(const GridDamageData& strike) {
    // A strike on one cell comes down on that cell. With several cells, or none, it comes down at
    // the source of the damage.
    const bool isSingle = strike.damagedIndices.size() == 1;
    return isSingle ? strike.damagedIndices.front() : strike.sourceGridIndex;
}

}  // namespace

void SpecialTokenEffect::Setup(const OnRemoveActionSetupArgs& args) {
    m_board = &args.board;
    m_caller = args.caller;
    m_entity = args.entity;
    m_stage = args.stage;
    m_startTime = args.explosion.startTime;
    m_windUp = args.explosion.windUp;
    // The explosion may grant a shorter wind-up than the token's playback does. With 0.5 s in the
    // playback and 0.2 s here, the first 0.3 s of the swelling are skipped, so that the clip is as
    // far along at the explosion as after a full wind-up. A longer wind-up skips nothing.
    m_skippedWindUp = std::max(0.0f, Get<GridEntityView>()->Playback().windUp - m_windUp);
    // The order of the stage is kept, since PlanStrikes takes index 0 as the token's own blast and
    // sends seekers to the later ones.
    for (const auto& damage : m_stage->FilteredGridDamage()) {
        if (damage->sourceEntityID == m_entity->ID()) m_damages.push_back(damage);
    }
    if (m_ray) FindTargets();
}

void SpecialTokenEffect::FindTargets() {
    const GridEntityModel& model = m_stage->GridEntityModel();
    const auto add = [&](const GridEntity& piece, bool isTransformed) {
        const auto category = model.TryGetProperty<SharedText>(GridEntityPropertyType::MatchCategory, piece.ID());
        m_targets.push_back({.cell = piece.Origin(),
                             .entity = piece.ID(),
                             .isTransformed = isTransformed,
                             .category = category.value_or(SharedText()).ToString()});
    };
    for (const auto& damage : m_damages) {
        for (const GridIndex cell : damage->damagedIndices) {
            // The token's own cells are left out, or it would send a ray to itself.
            const GridEntity* piece = m_entity->Covers(cell) ? nullptr : PieceAt(model, cell);
            if (piece) add(*piece, false);
        }
    }
    for (const auto& collection : m_stage->TransformedCollectionEntities()) {
        for (const auto& transform : collection->entityTransformDataCollection) {
            if (transform->sourceEntityID == m_entity->ID()) add(*transform->entity, true);
        }
    }
    // PlanRays hands out turns by the place in this list. At equal distance the order of finding
    // stays, so pieces that are hit come before those that change.
    std::stable_sort(m_targets.begin(), m_targets.end(), [origin = m_entity->Origin()](const auto& a, const auto& b) {
        return GridIndex::ManhattanDistance(origin, a.cell) < GridIndex::ManhattanDistance(origin, b.cell);
    });
}

// --- planning

void SpecialTokenEffect::CalculateViewTimings(const MappedTimeModel& times) {
    // PlanEnd moves this to the farewell if the token waits.
    m_firingTime = m_windUp;
    // This step is planned in any case, so m_steps has a last element when the duration is worked
    // out below.
    At(m_windUp, [this] { Explode(); });
    // With a seeker the rockets start where it strikes, so PlanStrikes plans them.
    if (m_rocket && !m_seeker && !m_damages.empty()) PlanRockets(0);
    if (m_seeker) PlanStrikes();
    if (m_ray) PlanRays(times);
    // Must come after the other plans, because it looks for the latest step among those planned so
    // far.
    if (m_waiting) PlanEnd();
    // Steps with equal times keep the order of planning: a piece is charged before it is
    // discharged, and the waiting begins before the farewell ends it.
    std::stable_sort(m_steps.begin(), m_steps.end(), [](const Step& a, const Step& b) { return a.time < b.time; });
    // A last step at 1.2 s and a farewell of 0.5 s give 1.7 s, unless the swelling alone lasts
    // longer.
    m_duration = std::max(m_steps.back().time + LengthOf(m_farewell), LengthOf(m_swelling));
}

void SpecialTokenEffect::ApplyViewTimings(MappedTimeModel& times) {
    // A waiting token holds its cells until the farewell can begin: of 1.7 s with a farewell of
    // 0.5 s, that is 1.2 s. This reads m_duration, so CalculateViewTimings must have run before.
    const float holdTime = m_waiting ? m_duration - LengthOf(m_farewell) : m_holdTime;
    times.SetTimeAtGridIndices(m_entity->GridIndices(), m_startTime, holdTime, m_caller);
}

// Runs the stagger for this one cell only, with the settings of the given explosion, and adds the
// wind-up to the delay that comes out.
float SpecialTokenEffect::ReactionAt(GridIndex cell, std::size_t explosion) const {
    const GridDamageData& damage = *m_damages[explosion];
    StaggerValues delays(m_board->Layout());
    CalculateStaggerTime(delays, Get<GridEntityView>()->Playback().DamageStagger(explosion),
                         {m_entity->ID(), damage.sourceGridIndex, {cell}, damage.orderedIndices}, m_entity->Origin());
    return m_windUp + delays.Get(cell);
}

// Each line's rocket keeps pace with what it takes away.
void SpecialTokenEffect::PlanRockets(std::size_t explosion) {
    constexpr int k_offTheBoard = 3;
    constexpr float k_shortestStep = 0.01f;
    const GridDamageData& damage = *m_damages[explosion];
    // A stagger without a step time would give a flight of no length, hence the lower bound.
    const float step = std::max(Get<GridEntityView>()->Playback().DamageStagger(explosion).stepTime, k_shortestStep);
    for (const auto& ray : damage.orderedIndices) {
        if (ray.indices.empty()) continue;
        const GridIndex from = ray.indices.front();
        GridIndex to = ray.indices.back();
        const float start = ReactionAt(from, explosion);
        // A ray that nothing stopped flies on past the last cell. From column 4 to column 7 at
        // 0.05 s a cell takes 0.15 s if blocked; otherwise it ends at column 10 after 0.3 s.
        if (!ray.wasBlocked)
            to = to + m_board->Layout().GetCoordinateOffsetFromDirection(ray.direction) * k_offTheBoard;
        const float duration = (to - from).ToVector2().Length() * step;
        At(start, [=, this] {
            Send(m_rocket, from, to, duration);
            Feel(m_rocketHaptic, duration);
        });
    }
}

void SpecialTokenEffect::PlanStrikes() {
    constexpr float k_shortestFlight = 0.35f;
    for (std::size_t i = 1; i < m_damages.size(); ++i) {
        const GridDamageData& strike = *m_damages[i];
        const GridIndex target = TargetOf(strike);
        const float arrival = ReactionAt(target, i);
        const float inTurn = m_windUp + m_seekerInterval * static_cast<float>(i - 1);
        // Seekers leave one after another, but early enough for their flight. With a wind-up of
        // 0.2 s and an interval of 0.07 s, the third has its turn at 0.34 s; if it must arrive at
        // 0.6 s, it leaves at 0.25 s instead. None leaves before the wind-up is over, so for an
        // arrival at 0.4 s it leaves at 0.2 s and flies for less than k_shortestFlight.
        const float start = std::max(m_windUp, std::min(inTurn, arrival - k_shortestFlight));
        // The sign changes from one strike to the next, so neighbours swing to opposite sides.
        const float arc = m_seekerArc.Pick() * (i % 2 ? 1.0f : -1.0f);
        At(start, [=, this] { SendSeeker(target, arrival - start, arc); });
        At(arrival, [=, this] {
            m_board->PlaySound(m_strikeSound);
            Feel(m_strikeHaptic);
            m_board->PlayEffect(m_strikeExplosion, m_board->gridView.GetWorldPositionForIndex(target));
            if (m_strikeExplosion) ShakeBoard();
        });
        if (m_rocket) PlanRockets(i);
    }
}

// The rays share the time until the last piece goes, but none comes too late for its own.
void SpecialTokenEffect::PlanRays(const MappedTimeModel& times) {
    const float firstArrival = m_windUp + m_rayTime;
    float lastReaction = 0;
    for (Target& target : m_targets) {
        // Those that change are booked once more, so that they go on together.
        const float time = times.LastStartTime(target.cell, target.isTransformed ? 1 : 0);
        // The booked times are on the clock that m_startTime is on, while steps count from the
        // token's own start.
        target.reaction = time - m_startTime;
        lastReaction = std::max(lastReaction, target.reaction);
    }
    // What another blast has taken by then leaves only floor to strike.
    std::erase_if(m_targets, [firstArrival](const Target& target) { return target.reaction < firstArrival; });
    // With a last reaction at 1.06 s, a wind-up of 0.2 s and the default ray time and delay, 0.6 s
    // remain. Three targets then have their turns at 0.2, 0.4 and 0.6 s.
    const float timeForAll = lastReaction - m_delayAfterLastRay - m_rayTime - m_windUp;
    for (std::size_t i = 0; i < m_targets.size(); ++i) {
        const Target target = m_targets[i];
        const float inTurn = m_windUp + timeForAll * static_cast<float>(i) / static_cast<float>(m_targets.size());
        const float inTime = target.reaction - m_delayAfterLastRay - m_rayTime;
        // A piece that goes at 0.5 s needs its ray at 0.24 s, even if its turn would be at 0.4 s.
        // When not even the full delay fits, the ray leaves with the explosion and arrives at
        // firstArrival, which is no later than the reaction, since earlier ones were dropped
        // above.
        const float start = std::max(std::min(inTurn, inTime), m_windUp);
        At(start, [=, this] { SendRay(target); });
        At(start + m_rayTime, [=, this] { Charge(target.entity); });
        At(target.reaction, [=, this] { Discharge(target.entity); });
        // By then it looks like what it has become.
        if (target.isTransformed) At(target.reaction + k_timeToChange, [=, this] { Raise(target.entity); });
    }
}

void SpecialTokenEffect::PlanEnd() {
    float end = m_windUp;
    for (const Step& step : m_steps) end = std::max(end, step.time);
    m_firingTime = end;
    // The waiting clip takes over where the rest of the swelling ends: 0.8 s with 0.3 s skipped
    // gives 0.5 s. If the last hit comes sooner, it starts there and the farewell replaces it at
    // once.
    At(std::min(LengthOf(m_swelling) - m_skippedWindUp, end), [this] {
        Play(m_waiting);
        SetWaitingSound(true);
    });
    At(end, [this] {
        SetWaitingSound(false);
        if (m_shownShade) m_shownShade->Get<engine::ClipPlayer>()->Play("ShadeGoes");
        Play(m_farewell);
        m_board->PlaySound(m_farewellSound);
        m_board->PlayEffect(m_farewellExplosion, GetObject().WorldPosition().XY());
        ShakeBoard();
    });
}

// --- playing

void SpecialTokenEffect::StartAction() {
    // One above the pieces that Raise lifts, so the token stays in front of those that it charges.
    if (auto* view = Get<GridEntityView>()) view->SetSortingOrder(k_orderOfCharged + 1);
    m_board->PlaySound(m_startSound);
    if (m_shade) {
        m_shownShade = &m_shade.Instantiate(&m_board->particles.GetObject());
        m_shownShade->SetWorldPosition(GetObject().WorldPosition());
    }
    Play(m_swelling);
    // Play has just put the new clip into m_playing, so the jump forward must come after it.
    m_playing.SetTime(m_skippedWindUp);
}

void SpecialTokenEffect::OnUpdate(float elapsed) {
    // A long frame may make several steps due, and they are played in order. The index moves on
    // before the step runs, so no step plays twice.
    while (m_nextStep < m_steps.size() && m_steps[m_nextStep].time <= elapsed) { m_steps[m_nextStep++].play(); }
}

void SpecialTokenEffect::Finish() {
    // Views may be gone by now, so each is looked up again. Targets that PlanRays dropped were
    // never raised and need no reset.
    for (const Target& target : m_targets) {
        if (GridEntityView* view = m_board->gridView.GetGridEntityView(target.entity)) view->ResetSortingOrder();
    }
}

void SpecialTokenEffect::OnDestroyed() {
    // Needed when the token goes before its farewell step. After that step the sound is off
    // already and the call does nothing.
    SetWaitingSound(false);
    if (m_shownShade) m_shownShade->Destroy();
}

void SpecialTokenEffect::Play(const ClipRef& clip) {
    // The former clip ends even when there is no new one to play.
    m_playing.Remove();
    auto* player = Get<engine::ClipPlayer>();
    if (player && clip) m_playing = player->Start(clip);
}

// Several tokens that wait at once sound like one.
void SpecialTokenEffect::SetWaitingSound(bool isOn) {
    // Only a real change passes, so starts and stops of the loop alternate for this token. Without
    // a waiting sound the waiting haptic stays off too.
    if (m_waitingSound.empty() || std::exchange(m_isWaitingSoundOn, isOn) == isOn) return;
    if (isOn) Feel(m_waitingHaptic);
    else if (m_haptics) m_haptics->StopLoopedHapticEvent(m_waitingHaptic);
    if (isOn) m_loopingSounds->Start(m_waitingSound);
    else m_loopingSounds->Stop(m_waitingSound);
}

void SpecialTokenEffect::Feel(const std::string& hapticEvent, float duration) const {
    if (m_haptics) m_haptics->PlayHapticEvent(hapticEvent, duration);
}

void SpecialTokenEffect::Explode() {
    m_board->PlaySound(m_sound);
    Feel(m_haptic);
    m_board->PlayEffect(m_explosion, GetObject().WorldPosition().XY());
    if (m_explosion) ShakeBoard();
}

void SpecialTokenEffect::ShakeBoard() const {
    auto* player = m_board->gridView.Get<engine::ClipPlayer>();
    if (player && !m_shake.empty()) player->Play(m_shake);
}

FlyingEffect* SpecialTokenEffect::Send(const engine::TemplateLink& effect, GridIndex from, GridIndex to, float duration,
                                       float arc) const {
    const GridView& board = m_board->gridView;
    return FlyingEffect::Send(effect, m_board->particles.GetObject(), board.GetWorldPositionForIndex(from),
                              board.GetWorldPositionForIndex(to), duration, arc);
}

void SpecialTokenEffect::SendSeeker(GridIndex target, float duration, float arc) const {
    m_board->PlaySound(m_seekerSound);
    FlyingEffect* seeker = Send(m_seeker, m_entity->Origin(), target, duration, arc);
    const auto& damaged = m_stage->DamagedEntities();
    // The strike's target may carry a mark of its own, which the seeker then shows. If nothing
    // damaged covers the cell, or its view has no such override, the seeker flies without one.
    const auto hit = std::find_if(damaged.begin(), damaged.end(),
                                  [target](const auto& damage) { return damage->entity->Covers(target); });
    const GridEntityView* view = hit == damaged.end() ? nullptr : m_board->ViewOf(*(*hit)->entity);
    const auto* mark = view ? view->Get<GridViewObjectiveBombTargetOverride>() : nullptr;
    if (seeker && mark) seeker->MarkTarget(mark->TargetParticle(), mark->SpawnPosition());
}

void SpecialTokenEffect::SendRay(const Target& target) const {
    m_board->PlaySound(m_raySound);
    const FlyingEffect* ray = Send(m_ray, m_entity->Origin(), target.cell, m_rayTime);
    // A category without an entry leaves the ray the colour of its template.
    const engine::Color* color = m_rayColors.Find(target.category);
    if (ray && color) ray->SetTailColor(*color);
}

void SpecialTokenEffect::Raise(NumericID entity) const {
    if (GridEntityView* view = m_board->gridView.GetGridEntityView(entity)) view->SetSortingOrder(k_orderOfCharged);
}

// Raises the piece first, then lets it play the charged clip until Discharge removes that. A piece
// whose view is gone is passed over.
void SpecialTokenEffect::Charge(NumericID entity) const {
    Raise(entity);
    if (GridEntityView* view = m_board->gridView.GetGridEntityView(entity))
        view->PlayPausedAnimationClip(m_charged).Resume();
}

void SpecialTokenEffect::Discharge(NumericID entity) const {
    if (GridEntityView* view = m_board->gridView.GetGridEntityView(entity)) view->RemoveAnimationClip(m_charged);
}

}  // namespace Velmora::Grid
