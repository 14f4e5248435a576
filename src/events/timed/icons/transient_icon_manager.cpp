/*
 * Turns the scheduler's active and inactive events into icons on the panels. A request goes into a
 * waiting list first and leaves it when a panel of the right name has space. Waiting requests are
 * tried again after each new request, when a panel registers and when a panel has closed a gap. An
 * icon is found through the panels, so a request still waiting has none.
 */
#include "events/timed/icons/transient_icon_manager.h"

#include "content/view/cask_self_destruct.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "engine/scene/template.h"

namespace Velmora {

TransientIconManager::TransientIconManager(TriggerableEventController& items,
                                           Content::ContentAbstractionSystem& content, EventNotifier& eventNotifier)
    : m_content(content), m_eventNotifier(eventNotifier) {
    using Keys = TriggerableEventController::Keys;
    items.OnItemsBecomeActiveEvent.Add(this, [this, &items](const Keys& keys) {
        for (const std::string& key : keys) RequestAddIcon(items.GetItemType(key), key);
    });
    items.OnItemsBecomeInactiveEvent.Add(this, [this](const Keys& keys) {
        for (const std::string& key : keys) {
            const TransientIcon* icon = FindIcon(key);
            // Without an icon the request may still be waiting, so the removal is asked for then
            // too.
            if (!icon || !icon->StaysBetweenRuns()) RequestRemoveIcon(key);
        }
    });
}

void TransientIconManager::RequestAddIcon(const std::string& kind, const std::string& id) {
    // An icon that is closing isn't found here, so an item that starts again meanwhile gets a new
    // one.
    if (FindIcon(id) || std::ranges::find(m_waiting, id, &Request::id) != m_waiting.end()) return;
    m_waiting.push_back({kind, id});
    PlaceWaitingIcons();
}

void TransientIconManager::RequestRemoveIcon(const std::string& id) {
    std::erase_if(m_waiting, [&](const Request& request) { return request.id == id; });
    if (TransientIcon* icon = FindIcon(id)) icon->Close();
}

TransientIcon* TransientIconManager::FindIcon(const std::string& id) const {
    for (const TransientIconDisplayPanel* panel : m_panels) {
        for (const auto& icon : panel->PlacedIcons()) {
            if (icon && !icon->IsClosing() && icon->ID() == id) return icon;
        }
    }
    return nullptr;
}

void TransientIconManager::RegisterDisplayPanel(TransientIconDisplayPanel& panel) {
    m_panels.push_back(&panel);
    PlaceWaitingIcons();
}

void TransientIconManager::PlaceWaitingIcons() {
    // The list is emptied before the attempts, and what finds no place is put back in the same
    // order, so the oldest request keeps its turn.
    for (const Request& request : std::exchange(m_waiting, {})) {
        if (!TryPlaceIcon(request)) m_waiting.push_back(request);
    }
}

bool TransientIconManager::TryPlaceIcon(const Request& request) {
    const auto settings = engine::Resources::Record<TransientIconSettings>(TransientIconSettings::k_path);
    const TransientIconSettings::Kind* kind = settings->Kinds.Find(request.kind);
    // True means that the request is done with, not that it has an icon. An unknown kind or a bad
    // template is logged once and dropped rather than tried again at each chance.
    if (!kind) {
        engine::Log::Error("[TransientIcons] {}: {} has no icon for {}", request.id, TransientIconSettings::k_path,
                           request.kind);
        return true;
    }
    for (TransientIconDisplayPanel* panel : m_panels) {
        if (panel->GetIdentifier() != kind->Panel || !panel->HasSpace()) continue;
        if (TransientIcon* icon = CreateTransientIcon(request, kind->Template, *panel->NextPlace()))
            panel->PlaceIcon(*icon);
        return true;
    }
    // Also reached while the panel of that name hasn't registered yet.
    return false;
}

TransientIcon* TransientIconManager::CreateTransientIcon(const Request& request, const std::string& path,
                                                         engine::Object& place) {
    auto key = std::make_shared<Content::CASK>(m_content);
    const auto made = key->LoadAsset<const engine::Template>(path + ".prefab");
    engine::Object* object = made ? &made->Instantiate(&place) : nullptr;
    auto* icon = object ? object->Get<TransientIcon>() : nullptr;
    if (!icon) {
        engine::Log::Error("[TransientIcons] {}: there is no icon in {}.prefab", request.id, path);
        if (object) object->Destroy();
        return nullptr;
    }
    Content::CASKSelfDestruct::AttachCASKAsSelfDestructing(object, std::move(key));
    object->SetName(request.kind + "Icon");  // by which tutorials point at it
    icon->SetID(request.id);
    // This is sent before the caller puts the icon on its panel, so FindIcon doesn't know it yet.
    m_eventNotifier.NotifyListeners({"OnTransientIconCreated", {{"IconType", request.kind}}});
    return icon;
}

}  // namespace Velmora
