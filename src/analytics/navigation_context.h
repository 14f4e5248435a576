#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "content/resource_cleanup_service.h"
#include "core/popups/abstract_popup_controller.h"
#include "core/utils/event_notifier.h"
#include "engine/scene/scene.h"

namespace Velmora::Core::Context {

// Names for the places of the game, in "Settings/NavigationContext". What isn't listed is no place.
struct NavigationContextNames {
    engine::OrderedMap<std::string, std::string> popups;  // by the popup's class
    engine::OrderedMap<std::string, std::string> scenes;  // by the scene's name

    const std::string* NameOf(const AbstractPopupController& popup) const { return popups.Find(ClassOf(popup)); }
    static std::string ClassOf(const AbstractPopupController& popup);
    DESCRIBE(NavigationContextNames, (), popups, scenes)
};

// What the notice board tells of a popup that has come or gone.
struct PopupNotice {
    const AbstractPopupController& popup;
    bool isShown;

    // None for all other notices.
    static std::optional<PopupNotice> From(const EventNotifierArgs& args);
};

// Something that the player is in at the moment.
struct ContextItem {
    enum class Type { RootScene, AddedScene, Popup };
    // What stands behind the name, such as the level that is played there. Scenes are asked each time.
    using Properties = std::function<std::vector<std::string>()>;

    Type type;
    std::string id;
    Properties properties;

    bool IsSame(const ContextItem& other) const { return type == other.type && id == other.id; }
};

// Scenes and popups as they lie over each other, the bottom first.
class ContextStack {
public:
    // A new root scene clears everything that was there.
    void Add(ContextItem item);
    // Also takes away what came after it. Root scenes only leave for another one.
    void Remove(const ContextItem& item);
    bool Has(const ContextItem& item) const;
    // "match_game/12/level_complete_popup"
    std::string BuildText() const;

private:
    std::vector<ContextItem> m_items;
};

// Knows where in the game the player is, as a path that analytics adds to its events.
class KZRContextListener : public engine::Tracked {
public:
    KZRContextListener(EventNotifier& eventNotifier, NavigationContextNames& names,
                       Content::ResourceCleanupService& cleanup);
    ~KZRContextListener() override;

    std::string GetCurrentSnapshot() const { return m_stack.BuildText(); }
    // For whoever knows more about a scene than its name.
    void Describe(const std::string& sceneName, ContextItem::Properties properties) {
        m_sceneProperties[sceneName] = std::move(properties);
    }

private:
    void OnEvent(const EventNotifierArgs& args);
    void OnSceneLoaded(engine::Scene& scene, engine::SceneMode mode);
    void OnSceneUnloaded(const std::string& path);

    NavigationContextNames& m_names;
    Content::ResourceCleanupService& m_cleanup;
    std::map<std::string, ContextItem::Properties> m_sceneProperties;
    ContextStack m_stack;
};

}  // namespace Velmora::Core::Context
