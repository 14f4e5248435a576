/*
 * Turns the finished steps of a board into view actions with fixed times and queues them with the
 * director. AddSteps collects the steps in m_stages, and m_builtCount marks how many of them have
 * been built, so that steps can arrive in several batches. The book of times and m_continuity are
 * handed to each StagePlayback in turn, which is why steps are built strictly in order. Feedback
 * on a failed or unfinished input takes a shorter way: one action that is booked and queued
 * directly.
 */
#include "board/view/playback/playback_builder.h"

#include <iterator>

#include "board/rules/grid_utils.h"
#include "board/view/actions/effect_actions.h"
#include "board/view/actions/swap_view_actions.h"
#include "board/view/views/grid_debug_view.h"

namespace Velmora::Grid {

using namespace GridViewActions;

namespace {

// Whether more happens in the step than that pieces move.
bool ChangesPieces(const GridResolutionStage& stage) {
    // Only steps for which this holds push m_lastChangeTime on, so one in which pieces merely fall
    // does not delay IsSettled.
    return !stage.MatchedEntities().empty() || !stage.RemovedEntities().empty() ||
           !stage.TransformedEntities().empty() || !stage.TransformedCollectionEntities().empty();
}

// The two pieces that the player wanted to swap; the second may be missing.
Movements GetMovementData(const PlayerInputActionData& input, const GridEntityModel& model, GridResolver& resolver) {
    Movements movements;
    const auto addOne = [&](const GridEntity* entity, CoordinateOffset offset, EntityMovementCause cause) {
        if (!entity) return;
        auto movement = std::make_shared<EntityMovementData>(entity, offset, cause);
        // Only what hangs on a piece cares before a move.
        for (const GridEntity* other : model.EntitiesAt(entity->Origin())) {
            if (resolver.RuleContainer().GridEntityHasRuleNonCached(*other, GridEntityRuleID::OnBeforeMove))
                movement->AddFollower(other);
        }
        movements.push_back(std::move(movement));
    };
    // The second piece takes the opposite way: if the first moves by 1,0, the second moves by
    // -1,0, and they trade places. Without a second one, the first moves alone.
    const auto add = [&](const GridEntity* first, const GridEntity* second, CoordinateOffset offset) {
        addOne(first, offset, EntityMovementCause::PlayerInput);
        addOne(second, -offset, EntityMovementCause::DisplacedByInput);
    };
    if (const auto& drag = input.dragActionData) {
        const auto& cell = model.EntitiesAt(drag->AdjacentIndex());
        // A cell can hold several entities; the first one there with the Swappable rule is the
        // partner.
        const auto other = std::find_if(cell.begin(), cell.end(), [&](const GridEntity* entity) {
            return resolver.RuleContainer().GridEntityHasRule(*entity, GridEntityRuleID::Swappable);
        });
        add(drag->StartEntity.get(), other == cell.end() ? nullptr : *other,
            resolver.Layout().GetCoordinateOffsetFromDirection(drag->Direction()));
    } else if (input.tapActionData) {
        std::vector<NumericID>& selected = resolver.RuleContainer().SelectedEntityIDs();
        const GridEntity* first = selected.size() == 2 ? model.Get(selected[0]) : nullptr;
        const GridEntity* second = selected.size() == 2 ? model.Get(selected[1]) : nullptr;
        // The way is the difference of the origins: from 1,4 to 2,4 it is 1,0. If either piece is
        // no longer in the model, nothing moves.
        if (first && second) add(first, second, second->Origin() - first->Origin());
        // This empties the resolver's own list, as selected is a reference, and does so even if no
        // pair came about, so that the next tap begins a new selection.
        selected.clear();
    }
    return movements;
}

}  // namespace

void PlaybackBuilder::AddSteps(const StagesToShow& steps) {
    // Must come before the new steps are added, since it clears m_stages and m_builtCount.
    if (steps.isFirst) StartPlayback(steps.followsMove);
    m_stages.insert(m_stages.end(), steps.stages.begin(), steps.stages.end());
    // Set before the loop, whose bound depends on it: of three steps, two are built while more may
    // follow, and the third only when this is true, with no next step.
    m_isComplete = steps.isLast;
    ViewActionList actions;
    // How a step looks depends on the next one, so the newest waits for its successor.
    for (; m_builtCount + (m_isComplete ? 0 : 1) < m_stages.size(); ++m_builtCount) {
        const auto next = m_builtCount + 1 < m_stages.size() ? m_stages[m_builtCount + 1] : nullptr;
        const auto previous = m_builtCount > 0 ? m_stages[m_builtCount - 1] : nullptr;
        ViewActionList built =
            StagePlayback(m_board, m_times, m_continuity, previous, m_stages[m_builtCount], next).Build();
        if (ChangesPieces(*m_stages[m_builtCount])) {
            // Start times count here, not ends: the board may be settled as soon as the last of
            // these actions has begun.
            for (const auto& action : built) m_lastChangeTime = std::max(m_lastChangeTime, action->StartTime());
        }
        AddDebugMarkers(m_stages[m_builtCount], built);
        actions.insert(actions.end(), std::make_move_iterator(built.begin()), std::make_move_iterator(built.end()));
    }
    m_director.QueuePlaybackActions(std::move(actions));
}

void PlaybackBuilder::AddDebugMarkers(const StagesToShow::Stages::value_type& stage, ViewActionList& actions) const {
    // Without actions there is no earliest one to take the time from, and first would point past
    // the end.
    if (!m_board.debugView || !m_board.debugView->IsShowing() || actions.empty()) return;
    const auto first = std::min_element(actions.begin(), actions.end(),
                                        [](const auto& a, const auto& b) { return a->StartTime() < b->StartTime(); });
    actions.push_back(
        std::make_shared<ShowDebugMarkers>(*m_board.debugView, m_board.gridView, stage, (*first)->StartTime()));
}

void PlaybackBuilder::StartPlayback(bool followsMove) {
    // What the old playback still has booked carries over: at 5.0 seconds, a cell that is busy
    // until 5.6 is busy until 0.6 in the new one. The director's time has to be read before
    // InitializePlayback starts the new playback.
    m_times.AdvanceTime(m_director.CurrentPlaybackTime());
    m_lastChangeTime = std::max(0.0f, m_lastChangeTime - m_director.CurrentPlaybackTime());
    m_director.InitializePlayback();
    m_director.PlaybackSpeedMultiplier = m_board.settings.playbackSpeed;
    m_stages.clear();
    m_builtCount = 0;
    // Nothing of the former steps may reach into the new playback, where the first step has no
    // previous one.
    m_continuity.clear();
    if (followsMove) m_board.cascadeAudio.ResetForNextStage();
}

void PlaybackBuilder::ShowInputFeedback(GridResolver& resolver) {
    const PlayerInputActionData* input = resolver.PlayerAction();
    // The last step is needed below, to look up the pieces as they now stand.
    if (!input || m_stages.empty()) return;
    switch (input->result) {
        case PlayerInputResult::FailureBlocked:
        case PlayerInputResult::FailureInvalid:
            if (input->dragActionData && input->dragActionData->StartEntity) {
                QueueNow(std::make_shared<FailedMove>(m_board, input->dragActionData->StartEntity,
                                                      input->dragActionData->Direction()));
            }
            return;
        case PlayerInputResult::FailureNoMatch: {
            // For a tapped pair this also clears the selection, whether or not there is a swap to
            // show.
            const Movements movements = GetMovementData(*input, m_stages.back()->GridEntityModel(), resolver);
            if (!movements.empty()) QueueNow(std::make_shared<FailedSwap>(m_board, movements));
            return;
        }
        case PlayerInputResult::WaitingMoreInput:
            if (input->tapActionData && input->tapActionData->Entity) {
                const GridEntityPtr& entity = input->tapActionData->Entity;
                const GridEntityView* view = m_board.ViewOf(*entity);
                // The clip is optional: a piece without a view, or without a "Select" clip, simply
                // shows nothing.
                const ClipRef* clip = view ? view->Playback().animationMapping.Find("Select") : nullptr;
                if (clip) QueueNow(std::make_shared<PlayAnimationClip>(m_board, entity, *clip, AnimationTiming{}));
            }
            return;
        // A move that worked is shown through the steps that AddSteps receives.
        case PlayerInputResult::SuccessRegular:
        case PlayerInputResult::SuccessBoost: return;
    }
}

void PlaybackBuilder::QueueNow(std::shared_ptr<IGridViewAction> action) {
    // CalculateViewTimings is not called, so the action is not asked to look for a free moment,
    // yet what it books here holds back whatever is built later. It has to happen before the
    // pointer is moved away.
    action->ApplyViewTimings(m_times);
    m_director.QueuePlaybackActions({std::move(action)});
}

}  // namespace Velmora::Grid
