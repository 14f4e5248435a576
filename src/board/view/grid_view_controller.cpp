/*
 * Runs one board on the screen, from creating its view to destroying it. Show passes resolved
 * stages to the builder, possibly in several calls, of which the first and the last are marked.
 * The view's frame event calls Update, which moves the director, the input and the slide forward.
 * After the last call a copy of the final model is kept, and once nothing plays any more the view
 * is repaired from it.
 */
#include "board/view/grid_view_controller.h"

#include "board/view/actions/flight_actions.h"
#include "board/view/views/token_glow.h"
#include "engine/base/frame_time.h"
#include "engine/scene/camera.h"

namespace Velmora::Grid {

// Members are set up in the order in which the header declares them, and later ones use earlier
// ones: the board needs m_factory, m_context needs the board, and m_builder needs m_context,
// m_director and m_times. Changing the order of the declarations would hand out members that do
// not exist yet.
GridViewController::GridViewController(const GridViewServices& services, const BoardPlace& place,
                                       GridResolver& resolver, IBoardInput& input)
    : m_services(services),
      m_place(place),
      m_resolver(resolver),
      m_factory(services.viewSettings),
      m_gridView(&CreateBoard(m_factory, resolver)),
      m_context{services.playbackSettings,   *m_gridView,        services.audioDispatcher,
                services.cascadeAudioPlayer, *place.particles,   *place.surroundings,
                resolver.RuleContainer(),    services.debugView, resolver.TokenLayering()},
      m_times(resolver.Layout(), *resolver.ObjectiveModel()),
      m_builder(m_context, m_director, m_times),
      m_input(*m_gridView, services.gestureService, input, services.viewSettings.dragThreshold,
              services.playbackSettings.outwardMovementPosition) {
    ScaleAndCenterGridView();
    m_gridView->FrameEvent.Add(this, &GridViewController::Update);
}

GridViewController::~GridViewController() {
    // The board is an object of the scene and may be gone before its controller.
    if (m_gridView) m_gridView->GetObject().Destroy();
}

GridView& GridViewController::CreateBoard(GridEntityObjectFactory& factory, GridResolver& resolver) {
    auto* board = engine::Instantiate<Grid::GridView>("Prefabs/GridView");
    if (!board) throw engine::DataError("Prefabs/GridView: there is no board to play on");
    board->Setup(factory, resolver.Layout());
    board->PopulateGridEntityViews(resolver.CurrentModel());
    return *board;
}

void GridViewController::Show(const StagesToShow& steps) {
    // The resting model of the move before is out of date now. If it stayed, Update could set the
    // board back to it during a pause between two calls.
    if (steps.isFirst) m_boardAtRest.reset();
    if (steps.isFirst && steps.followsMove && m_selection) m_selection->Destroy();
    m_builder.AddSteps(steps);
    if (!steps.isLast) return;
    if (steps.followsMove) {
        m_builder.ShowInputFeedback(m_resolver);
        ShowSelection();
    }
    if (const GridResolutionStage* last = m_builder.LastStage())
        m_boardAtRest = std::make_unique<GridEntityModel>(last->GridEntityModel());
}

// Only once the board has stopped working on the move. Boosts mark what they picked by themselves.
void GridViewController::ShowSelection() {
    GridRuleContainer& rules = m_resolver.RuleContainer();
    const std::vector<NumericID>& selected = rules.SelectedEntityIDs();
    const engine::TemplateLink& selection = m_services.playbackSettings.selection;
    // Only a single selected piece gets the mark. With none or several, with a boost chosen or
    // without a template, nothing is shown.
    if (selected.size() != 1 || !rules.CurrentBoostData().SelectedBoostID.empty() || !selection) return;
    if (GridEntityView* view = m_gridView->GetGridEntityView(selected.front()))
        m_selection = &selection.Instantiate(&view->GetObject());
}

void GridViewController::Update() {
    // The director goes first, so that a waiting swipe and the check for the end of the playback
    // see the state of this frame.
    m_director.Update(engine::Time::Delta());
    m_input.Update();
    m_slideTime += engine::Time::Delta();
    ScaleAndCenterGridView();
    // The exchange empties the member before Repair runs, so each resting model is used once. The
    // temporary pointer keeps the model alive until the call returns.
    if (m_boardAtRest && !IsPlaying()) m_gridView->Repair(*std::exchange(m_boardAtRest, nullptr));
}

void GridViewController::FinishRewardsAndFreeze() {
    m_director.FinishActions([](const IGridViewAction& action) {
        return dynamic_cast<const GridViewActions::ClaimRewardFromEntityAction*>(&action) != nullptr;
    });
    // The playback clock stands still from here on, so the remaining actions stay where they are.
    m_director.PlaybackSpeedMultiplier = 0;
}

void GridViewController::SlideIn() {
    m_services.audioDispatcher.Play("boardSwitch");
    m_slideTime = 0;
    m_slideFrom = 1;
    m_slideTo = 0;
    // Moves the board out of sight at once. Otherwise it could be seen in the middle until the
    // next frame. SlideOut does not need this, as it starts from the middle.
    ScaleAndCenterGridView();
}

void GridViewController::SlideOut() {
    m_slideTime = 0;
    m_slideFrom = 0;
    m_slideTo = -1;
}

void GridViewController::ScaleAndCenterGridView() {
    const engine::Camera* camera = engine::Camera::Main();
    if (!m_place.area || !camera) return;
    const engine::Rect area = m_place.area->WorldBounds();
    const GridViewSettings& settings = m_services.viewSettings;
    // The smaller ratio wins, so that both sides fit: an area of 18 by 30 for at most 9 by 10
    // cells gives min(2, 3) = 2.
    const float scale = std::min(area.width / static_cast<float>(settings.maximumWidth),
                                 area.height / static_cast<float>(settings.maximumHeight));
    const engine::Vec2 size = m_gridView->Layout().GetDimensions().Size();
    // The position is that of the first cell's middle, hence the size less one. At scale 2, a
    // board of 5 by 3 cells has its first middle (4, 2) away from the centre of the area.
    engine::Vec2 position = area.Center() - (size - engine::Vec2{1, 1}) * (scale / 2);
    // Before any slide m_slideTime is the largest float. The fraction is then held at 1 and the
    // offset is m_slideTo, which is 0.
    const float slide = engine::Eased(engine::Ease::EaseInOutCubic, m_slideFrom, m_slideTo,
                                      engine::Clamp01(m_slideTime / m_services.playbackSettings.boardSlideTime));
    position.x += slide * camera->WorldView().width;
    engine::Object& board = m_gridView->GetObject();
    // This runs every frame because the area may change, but the object is only touched when the
    // result differs.
    if (board.AnchoredPosition() == position && board.Scale().x == scale) return;
    board.SetAnchoredPosition(position);
    board.SetScale(scale);
}

void GridViewController::PlayIdleHint(const GridEntity& entity, engine::Vec3 ripple, bool shouldOffset,
                                      bool shouldPlayAudio) {
    GridEntityView* view = m_gridView ? m_gridView->GetGridEntityView(entity) : nullptr;
    if (!view) return;
    // Without the offset the piece gets a zero vector, and without a dispatcher the hint has no
    // sound.
    view->PlayEffect(std::make_unique<IdleHintTransformEffect>(
        view->Playback().idleHint, shouldOffset ? ripple.XY() : engine::Vec2{},
        shouldPlayAudio ? &m_services.audioDispatcher : nullptr));
    if (auto* glow = view->GetObject().Get<TokenGlow>()) glow->ShowIdleHintGlow(view->Playback().idleHint.Duration());
}

}  // namespace Velmora::Grid
