/*
 * Registers an idle animation for boards on which some entity carries the AppliesGravity rule. A
 * change of controller or grid removes the old builder first; if the new grid qualifies, FindFlow
 * sorts its cells from source to end and IdleAnimation becomes the builder. When played, the
 * animation walks through that flow by time and calls Show for each cell that is due.
 */
#include "match3/view/grid_gravity_overlay.h"

#include <algorithm>
#include <functional>
#include <unordered_map>
#include <unordered_set>

#include "board/rules/grid_utils.h"
#include "board/solvers/gravity_model.h"
#include "engine/base/frame_time.h"

namespace Velmora::MatchThree {

using namespace Grid;

GridGravityOverlay::GridGravityOverlay(BoardIdleAnimationService& boardIdleAnimationService,
                                       MatchGameControllerProvider& matchGameControllerProvider,
                                       AudioDispatcher& audioDispatcher, const Settings& settings)
    : m_boardIdleAnimationService(boardIdleAnimationService),
      m_matchGameControllerProvider(matchGameControllerProvider),
      m_audioDispatcher(audioDispatcher),
      m_settings(settings) {
    m_matchGameControllerProvider.OnMatchGameControllerChanged.Add(this,
                                                                   &GridGravityOverlay::OnMatchGameControllerChanged);
}

GridGravityOverlay::~GridGravityOverlay() {
    m_matchGameControllerProvider.OnMatchGameControllerChanged.RemoveAll(this);
    // Passing null takes the same path as a change of game: it lets go of the current controller
    // and removes the builder, whose lambda holds this object.
    OnMatchGameControllerChanged(nullptr);
}

void GridGravityOverlay::OnMatchGameControllerChanged(MatchGameController* controller) {
    if (m_game) m_game->OnNewGridEvent.RemoveAll(this);
    m_boardIdleAnimationService.RemoveIdleAnimationBuilder(this);
    m_game = controller;
    if (!m_game) return;
    m_game->OnNewGridEvent.Add(this, &GridGravityOverlay::OnNewGrid);
    // The controller may already have a grid whose event has passed, so it is looked at right
    // away. Without a resolver OnNewGrid simply returns.
    OnNewGrid();
}

void GridGravityOverlay::OnNewGrid() {
    m_boardIdleAnimationService.RemoveIdleAnimationBuilder(this);
    const GridResolver* resolver = m_game->Resolver();
    if (!resolver || m_game->IsGravityIdleDisabled()) return;
    const GridEntityModel& model = resolver->CurrentModel();
    const auto entities = model.GridEntities();
    const bool isTurned = std::any_of(entities.begin(), entities.end(), [resolver](const GridEntity* entity) {
        return resolver->RuleContainer().GridEntityHasRuleNonCached(*entity, GridEntityRuleID::AppliesGravity);
    });
    if (!isTurned) return;
    m_flow = FindFlow(*resolver);
    m_boardIdleAnimationService.AddIdleAnimationBuilder(this, [this] { return IdleAnimation(); });
}

// Gives each board tile an order one higher than the highest among the cells that feed it. A cell
// without a source has 0, and one fed by cells of order 1 and 3 gets 4, so the wave reaches it
// after both.
std::vector<GridGravityOverlay::Node> GridGravityOverlay::FindFlow(const GridResolver& resolver) {
    const GravityModel& gravity = resolver.GravityModel();
    std::unordered_map<GridIndex, Node> nodes;
    for (const GridIndex index : resolver.Layout().GridIndices()) {
        if (GridUtils::IsBoardTile(resolver.CurrentModel(), resolver.RuleContainer(), index)) {
            nodes[index] = {index, gravity.AllGravityData()[index].gravityDirection, 0};
        }
    }
    // Cells that feed each other in a circle are entered once.
    std::unordered_set<GridIndex> visited;
    const std::function<int(GridIndex)> findOrder = [&](GridIndex index) {
        Node& node = nodes[index];
        // A second visit returns the order found so far. This saves work where paths join, and it
        // ends the recursion in a circle.
        if (!visited.insert(index).second) return node.order;
        for (const Direction incoming : gravity.AllGravityData()[index].incomingDirections) {
            GridIndex source;
            Direction sourceDirection;
            if (!gravity.TryGetGridIndexFromIncomingDirection(index, incoming, source, sourceDirection) ||
                !nodes.contains(source))
                continue;
            // Pieces slide aside only when they can't fall.
            if (sourceDirection == nodes[source].direction) node.order = std::max(node.order, findOrder(source) + 1);
        }
        return node.order;
    };
    std::vector<Node> flow;
    for (const GridIndex index : resolver.Layout().GridIndices()) {
        if (!nodes.contains(index)) continue;
        findOrder(index);
        flow.push_back(nodes[index]);
    }
    // IdleAnimation goes through the cells with a single iterator and stops at the first that
    // isn't due, so the orders must ascend. Cells of the same order stay in the sequence of the
    // layout.
    std::stable_sort(flow.begin(), flow.end(), [](const Node& a, const Node& b) { return a.order < b.order; });
    return flow;
}

engine::Routine GridGravityOverlay::IdleAnimation() {
    const auto* board = m_game ? dynamic_cast<const GridView*>(m_game->GridView()) : nullptr;
    if (!board) co_return;
    // The board rests when this begins; once it is at work again, only its pictures may be touched.
    std::unordered_map<GridIndex, std::vector<NumericID>> pieces;
    for (const Node& node : m_flow) {
        for (const GridEntity* entity : m_game->Resolver()->CurrentModel().EntitiesAt(node.index)) {
            if (m_game->Resolver()->RuleContainer().GridEntityHasRuleNonCached(*entity,
                                                                               GridEntityRuleID::FallsWithGravity))
                pieces[node.index].push_back(entity->ID());
        }
    }
    m_audioDispatcher.Play("sfx_gravity");
    const engine::Ref<const GridView> seen(board);
    // OnNewGrid may replace m_flow while this routine is suspended, which would invalidate the
    // iterator. The copy stays as it was.
    const std::vector<Node> flow = m_flow;
    float time = 0;
    for (auto node = flow.begin(); node != flow.end();) {
        if (!seen || !m_game || m_game->HasIncompleteActions()) co_return;
        time += engine::Time::Delta();
        // With 0.07 a cell and a time of 0.15, orders 0 to 2 are shown and order 3 waits until the
        // time exceeds 0.21. A long frame shows several orders at once. Cells without falling
        // pieces get an empty list and still show their arrow.
        for (; node != flow.end() && static_cast<float>(node->order) * m_settings.tickDuration < time; ++node)
            Show(*seen, *node, pieces[node->index]);
        co_await engine::NextFrame();
    }
}

// The arrow becomes a child of the board, so its position is local to it, and it removes itself
// after its seconds. Without a template only the pieces wobble. Ids whose view is gone are
// skipped.
void GridGravityOverlay::Show(const GridView& board, const Node& node, const std::vector<NumericID>& pieces) const {
    if (m_settings.arrow) {
        engine::Object& arrow = m_settings.arrow.Instantiate(&board.GetObject());
        arrow.SetLocalPosition(engine::Vec3(board.Layout().GetPositionOfGridIndex(node.index)));
        arrow.SetRotation(board.Layout().GetAngleFromDirection(node.direction));
        arrow.DestroyAfter(m_settings.arrowSeconds);
    }
    const engine::Vec2 way = board.Layout().GetCoordinateOffsetFromDirection(node.direction).ToVector2();
    for (const NumericID id : pieces) {
        if (GridEntityView* view = board.GetGridEntityView(id))
            view->PlayEffect(std::make_unique<GravityIdleTransformEffect>(m_settings.wobble, way));
    }
}

}  // namespace Velmora::MatchThree
