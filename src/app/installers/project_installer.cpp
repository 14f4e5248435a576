/*
 * Fills one container with the game's services, area by area, through the Bind functions, and
 * binds a few services directly in between. At the end the same container goes to the installers
 * that features have registered under the name "Project", so a feature can join without a line
 * here.
 */
#include "app/installers/project_installer.h"

#include "analytics/analytics_bindings.h"
#include "app/startup/backend_configuration.h"
#include "app/startup/exchange_rates.h"
#include "app/startup/startup_bindings.h"
#include "backend/client/backend_bindings.h"
#include "content/content_bindings.h"
#include "core/core_bindings.h"
#include "core/persistence/persistence_bindings.h"
#include "economy/economy_bindings.h"
#include "engine/scene/scene.h"
#include "hidden_object/hidden_object_bindings.h"
#include "match3/game/match3_bindings.h"
#include "match3/tutorials/match_tutorial_bindings.h"
#include "progression/progression_bindings.h"
#include "services/consent/gdpr_service.h"
#include "services/localisation/localisation_manager.h"
#include "story/story_bindings.h"
#include "ui/ui_bindings.h"
#include "world/ui/hub_bindings.h"
#include "world/world_bindings.h"

namespace Velmora {

// The container is changed in place and nothing is returned. A feature registered under a name
// other than "Project" isn't reached by the last call.
void InstallProject(engine::Container& container) {
    BindPersistence(container);
    BindCore(container);
    container.Single<ConsentRecords>();
    container.Single<GdprService>();
    // Made by a factory that leaves its container argument unused and calls the constructor
    // without arguments.
    container.Single<Core::Localisation::LocalisationManager>(
        [](engine::Container&) { return std::make_unique<Core::Localisation::LocalisationManager>(); });
    // Bound under its interface as well, so that users can name IGMConfigProvider and needn't know
    // the class behind it.
    container.Single<Launcher::GMConfigurationKZR>().As<IGMConfigProvider>();
    BindBackend(container);
    Content::BindContent(container);
    BindProgression(container);
    BindEconomy(container);
    BindAnalytics(container);
    BindExchangeRates(container);
    UI::BindUI(container);
    BindStory(container);
    BindTutorials(container);
    MatchThree::BindMatchThree(container);
    MatchThree::BindMatchTutorials(container);
    HiddenObject::BindHiddenObject(container);
    BindWorld(container);
    BindHub(container);
    Core::Initialisation::BindStartup(container);
    // Features bind themselves: REGISTER_INSTALLER(Project, BindSeason).
    engine::Scenes::Install("Project", container);
}

}  // namespace Velmora
