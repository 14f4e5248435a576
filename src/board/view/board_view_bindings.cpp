/*
 * Registers what the board pictures need with the container: three settings records, one cascade
 * audio player, one debug view and the factory that is handed out as IGridViewControllerFactory.
 */
#include "board/view/board_view_bindings.h"

#include "board/view/grid_view_controller.h"
#include "board/view/views/grid_debug_view.h"
#include "core/utils/bind_record.h"

namespace Velmora::Grid {

void BindBoardView(engine::Container& container) {
    BindRecord<PlaybackSettings>(container, "Settings/BoardPlayback");
    BindRecord<GridViewSettings>(container, "Settings/BoardLooks");
    BindRecord<CascadeAudioPlayer::Settings>(container, "Settings/CascadeAudio");
    container.Single<CascadeAudioPlayer>();
    // Built by its own function, because its settings come straight from the resources.
    container.Single<GridDebugView>([](engine::Container&) {
        return std::make_unique<GridDebugView>(
            *engine::Resources::Record<GridDebugView::Settings>("Settings/GridDebugView"));
    });
    container.Single<GridViewControllerFactory>().As<IGridViewControllerFactory>();
}

}  // namespace Velmora::Grid
