/*
 * Sets the main loop's frame rate once, at construction, from the application settings.
 */
#include "app/startup/application_controller.h"

#include "engine/app/main_loop.h"

namespace Velmora {

ApplicationController::ApplicationController(ApplicationDataProvider& applicationDataProvider) {
    engine::MainLoop::SetFrameRate(applicationDataProvider.FrameRate());
}

}  // namespace Velmora
