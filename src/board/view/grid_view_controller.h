#pragma once

#include <limits>
#include <memory>

#include "board/play/board_view_interfaces.h"
#include "board/view/grid_input_listener.h"
#include "board/view/playback/playback_builder.h"
#include "board/view/views/grid_entity_object_factory.h"

namespace Velmora::Grid {

// What all boards of a scene share.
struct GridViewServices {
    GestureService& gestureService;
    AudioDispatcher& audioDispatcher;
    CascadeAudioPlayer& cascadeAudioPlayer;
    const PlaybackSettings& playbackSettings;
    const GridViewSettings& viewSettings;
    GridDebugView* debugView = nullptr;  // may be missing
};

// The place of a board on the screen, and what stands around it.
struct BoardPlace {
    engine::Ref<engine::Object> area;  // the board fills this rectangle
    engine::Ref<ParticleSystemManager> particles;
    IBoardSurroundings* surroundings = nullptr;
};

// One board on the screen, with everything that plays on it.
class GridViewController final : public IGridViewController, public engine::Tracked {
public:
    GridViewController(const GridViewServices& services, const BoardPlace& place, GridResolver& resolver,
                       IBoardInput& input);
    ~GridViewController() override;

    void Show(const StagesToShow& steps) override;
    bool IsPlaying() const override { return !m_builder.IsComplete() || m_director.IsPlaying(); }
    bool IsReadyForInput() const override { return m_builder.IsSettled(); }
    bool IsBusy(GridIndex index) const override {
        return m_times.HasActionAtTimeAndIndex(m_director.CurrentPlaybackTime(), index);
    }
    void FinishRewardsAndFreeze() override;
    void SlideIn() override;
    void SlideOut() override;
    bool IsSliding() const override { return m_slideTime < m_services.playbackSettings.boardSlideTime; }
    const engine::Tracked* GridView() const override { return m_gridView.Get(); }
    void PlayIdleHint(const GridEntity& entity, engine::Vec3 ripple, bool shouldOffset, bool shouldPlayAudio) override;

    const GridInputListener& Input() const { return m_input; }

private:
    static Grid::GridView& CreateBoard(GridEntityObjectFactory& factory, GridResolver& resolver);
    void Update();
    void ShowSelection();
    // Fits the largest board that there may be into the area, and puts this one into its middle.
    void ScaleAndCenterGridView();

    const GridViewServices m_services;
    const BoardPlace m_place;
    GridResolver& m_resolver;
    GridEntityObjectFactory m_factory;
    engine::Ref<Grid::GridView> m_gridView;
    PlaybackContext m_context;
    GridDirector m_director;
    MappedTimeModel m_times;
    PlaybackBuilder m_builder;
    GridInputListener m_input;
    // How the board stands when everything has been shown.
    std::unique_ptr<GridEntityModel> m_boardAtRest;
    engine::Ref<engine::Object> m_selection;

    float m_slideTime = std::numeric_limits<float>::max();
    float m_slideFrom = 0, m_slideTo = 0;  // in widths of the screen
};

// Makes the boards of the match scene. The scene says where they go before the first one is made.
class GridViewControllerFactory final : public IGridViewControllerFactory {
public:
    GridViewControllerFactory(GestureService& gestureService, AudioDispatcher& audioDispatcher,
                              CascadeAudioPlayer& cascadeAudioPlayer, const PlaybackSettings& playbackSettings,
                              const GridViewSettings& viewSettings, GridDebugView* debugView)
        : m_services{gestureService, audioDispatcher, cascadeAudioPlayer, playbackSettings, viewSettings, debugView} {}

    void SetPlace(BoardPlace place) { m_place = std::move(place); }
    std::unique_ptr<IGridViewController> Create(GridResolver& resolver, IBoardInput& input) override {
        return std::make_unique<GridViewController>(m_services, m_place, resolver, input);
    }

private:
    const GridViewServices m_services;
    BoardPlace m_place;
};

}  // namespace Velmora::Grid
