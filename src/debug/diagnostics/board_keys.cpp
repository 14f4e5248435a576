#include "board/view/playback/mapped_time_model.h"
#include "board/view/views/grid_debug_view.h"
#include "debug/framework/debug_menu_service.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"

namespace Velmora {

namespace {

// Lets testers see why the board moves, while it moves: F3 draws what matched, F4 where pieces went, and F5 lets the
// log tell what each piece waits for.
class BoardKeys : public engine::IUpdatable {
public:
    BoardKeys(Grid::GridDebugView& view, const DebugMenuService& menu) : m_view(view), m_menu(menu) {}

    void Update() override {
        if (!m_menu.HearsKeys()) return;
        if (engine::Input::WasKeyPressed("F3")) m_view.SetShowsConnections(!m_view.ShowsConnections());
        if (engine::Input::WasKeyPressed("F4")) m_view.SetShowsMovements(!m_view.ShowsMovements());
        if (engine::Input::WasKeyPressed("F5")) Grid::MappedTimeModel::s_tellsWhy ^= true;
    }

private:
    Grid::GridDebugView& m_view;
    const DebugMenuService& m_menu;
};

void BindBoardKeys(engine::Container& container) { container.Single<BoardKeys>().AtStart(); }
REGISTER_INSTALLER(MatchGame, BindBoardKeys);

}  // namespace

}  // namespace Velmora
