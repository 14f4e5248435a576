/*
 * Keeps the path of scenes and popups that the player is in. The listener takes popup notices and
 * scene events, looks up their names, and adds an item to the stack or takes one away; what has no
 * name leaves the stack as it is. The text is put together only when a snapshot is asked for.
 */
#include "analytics/navigation_context.h"

#include <algorithm>

#include "core/utils/log_utils.h"

namespace Velmora::Core::Context {

std::string NavigationContextNames::ClassOf(const AbstractPopupController& popup) {
    const std::string type = engine::TypeNameOf(typeid(popup));
    // "A.B.ShopPopup" gives "ShopPopup". Without a dot rfind gives npos, and npos + 1 wraps to 0,
    // so the whole name stays.
    return type.substr(type.rfind('.') + 1);
}

std::optional<PopupNotice> PopupNotice::From(const EventNotifierArgs& args) {
    const bool isShown = args.EventID == "onPopupShown";
    if (!isShown && args.EventID != "onPopupClosed") return std::nullopt;
    const std::any* value = args.Parameters.Find("Popup");
    // This cast gives null unless the value was stored as exactly AbstractPopupController*; a
    // pointer to a derived class doesn't match.
    const auto* popup = value ? std::any_cast<AbstractPopupController*>(value) : nullptr;
    return popup && *popup ? std::optional(PopupNotice{**popup, isShown}) : std::nullopt;
}

void ContextStack::Add(ContextItem item) {
    if (item.type == ContextItem::Type::RootScene) m_items.clear();
    m_items.push_back(std::move(item));
}

void ContextStack::Remove(const ContextItem& item) {
    if (item.type == ContextItem::Type::RootScene) return;
    // Searched from the top, so of two equal items the later one goes.
    const auto found =
        std::find_if(m_items.rbegin(), m_items.rend(), [&](const ContextItem& other) { return other.IsSame(item); });
    if (found == m_items.rend())
        return LogUtils::WarningLog("Tried to remove context item that is not in the list: " + item.id);
    // base() lies one past the found item, hence the prev. Removing b from a/b/c leaves a.
    m_items.erase(std::prev(found.base()), m_items.end());
}

bool ContextStack::Has(const ContextItem& item) const {
    return std::any_of(m_items.begin(), m_items.end(), [&](const ContextItem& other) { return other.IsSame(item); });
}

std::string ContextStack::BuildText() const {
    std::string text;
    for (const ContextItem& item : m_items) {
        text += item.id + "/";
        if (!item.properties) continue;
        for (const std::string& property : item.properties()) text += property + "/";
    }
    // Takes off the last slash. With no items npos + 1 is 0 again, and nothing is erased.
    text.erase(text.find_last_not_of('/') + 1);
    return text;
}

KZRContextListener::KZRContextListener(EventNotifier& eventNotifier, NavigationContextNames& names,
                                       Content::ResourceCleanupService& cleanup)
    : m_names(names), m_cleanup(cleanup) {
    eventNotifier.AddListener(this, &KZRContextListener::OnEvent);
    engine::Scenes::LoadedEvent().Add(this, &KZRContextListener::OnSceneLoaded);
    engine::Scenes::UnloadedEvent().Add(this, &KZRContextListener::OnSceneUnloaded);
}

KZRContextListener::~KZRContextListener() {
    engine::Scenes::LoadedEvent().RemoveAll(this);
    engine::Scenes::UnloadedEvent().RemoveAll(this);
}

void KZRContextListener::OnEvent(const EventNotifierArgs& args) {
    const auto notice = PopupNotice::From(args);
    const std::string* id = notice ? m_names.NameOf(notice->popup) : nullptr;
    if (!id) return;
    std::vector<std::string> properties;
    for (const auto& [name, property] : notice->popup.GetAnalyticsProperties()) properties.push_back(property);
    // The suffix is part of the id, so a popup must give the same one on closing as on showing, or
    // Remove won't find it. The properties are copied, for the item stays after this notice is
    // over.
    ContextItem item{ContextItem::Type::Popup, *id + notice->popup.GetAnalyticsNameSuffix(),
                     [properties] { return properties; }};
    if (notice->isShown) m_stack.Add(std::move(item));
    else m_stack.Remove(item);
}

void KZRContextListener::OnSceneLoaded(engine::Scene& scene, engine::SceneMode mode) {
    m_cleanup.PerformCleanupNow();
    const std::string* id = m_names.scenes.Find(scene.Name());
    if (!id) return;
    const auto type = mode == engine::SceneMode::Single ? ContextItem::Type::RootScene : ContextItem::Type::AddedScene;
    // For a scene that nobody has described this is an empty function, which BuildText skips. It's
    // copied here, so a later Describe counts only from the next load.
    m_stack.Add({type, *id, m_sceneProperties[scene.Name()]});
}

void KZRContextListener::OnSceneUnloaded(const std::string& path) {
    m_cleanup.PerformCleanupNow();
    const std::string* id = m_names.scenes.Find(path.substr(path.rfind('/') + 1));
    // A root scene leaves when the next one takes its place, which has happened or is about to.
    const ContextItem item{ContextItem::Type::AddedScene, id ? *id : "", {}};
    // Asked first, because Remove would log a warning for a scene that a new root has already
    // cleared away.
    if (id && m_stack.Has(item)) m_stack.Remove(item);
}

}  // namespace Velmora::Core::Context
