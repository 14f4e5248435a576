#include "core/popups/popup_manager.h"
#include "debug/framework/debug_menu_items.h"
#include "debug/framework/debug_menu_service.h"
#include "debug/framework/debug_travel.h"
#include "engine/base/resources.h"

namespace Velmora {

namespace {

std::string LastPartOf(const std::string& path) { return path.substr(path.rfind('/') + 1); }

// Every scene of the game, those for trying things out included.
class ScenesPage : public DebugPage {
public:
    explicit ScenesPage(DebugTravel& travel) : m_travel(travel) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginGrid();
        for (const std::string& scene : engine::Resources::List("Scenes"))
            items.AddButton(LastPartOf(scene), [this, scene] { m_travel.GoTo(scene); });
        items.AddButton("Start the game again", [this] { m_travel.StartGameAgain(); });
    }

private:
    DebugTravel& m_travel;
};
REGISTER_DEBUG_PAGE(ScenesPage);

// Every popup, as its template has it: what code would fill in stays empty.
class PopupsPage : public DebugPage {
public:
    PopupsPage(PopupManager& popups, engine::Container& scene, DebugMenuService& menu)
        : m_popups(popups), m_scene(scene), m_menu(menu) {}

    void Populate(DebugMenuItems& items) override {
        items.AddFilter("Name");
        items.BeginGrid();
        const std::string folder = "Prefabs/UI/Popups/";
        for (const std::string& path : engine::Resources::List(folder)) {
            // Folders below hold what this menu is made of, and popups that are nothing without their event.
            if (path.find('/', folder.size()) == std::string::npos)
                items.AddButton(LastPartOf(path), [this, path] { Open(path); });
        }
    }

private:
    // Some templates are only what others begin with; the log says so, and the menu stays.
    void Open(const std::string& path) {
        AbstractPopupController* popup = ExtendedPopupFactory<AbstractPopupController>(m_scene, path).Create();
        if (!popup) return;
        m_menu.CloseDebugMenu();
        m_popups.EnqueuePopup(*popup);
    }

    PopupManager& m_popups;
    engine::Container& m_scene;
    DebugMenuService& m_menu;
};
REGISTER_DEBUG_PAGE(PopupsPage);

}  // namespace

}  // namespace Velmora
