#pragma once

#include <string>
#include <vector>

#include "content/content_abstraction_system.h"
#include "core/utils/event_notifier.h"
#include "events/timed/icons/transient_icon_display_panel.h"
#include "events/timed/triggerable_event_controller.h"

namespace Velmora {

// Where the icon of a kind stands at home, and its template in the game's content.
struct TransientIconSettings {
    static constexpr const char* k_path = "Settings/TransientIcons";
    struct Kind {
        std::string Panel;  // "left" or "right"
        std::string Template;
        DESCRIBE(Kind, (), Panel, Template)
    };
    engine::OrderedMap<std::string, Kind> Kinds;  // those of the scheduler by the names of their TriggerableType
    DESCRIBE(TransientIconSettings, (), Kinds)
};

// Has an icon beside the world for everything that is on. What the scheduler runs gets one by itself for as long as it
// is active; events with a plan of their own ask for theirs. An icon that finds no place waits until one is free.
class TransientIconManager : public engine::Tracked {
public:
    TransientIconManager(TriggerableEventController& items, Content::ContentAbstractionSystem& content,
                         EventNotifier& eventNotifier);

    // Nothing happens when it is there already.
    void RequestAddIcon(const std::string& kind, const std::string& id);
    void RequestAddIcon(TriggerableType type, const std::string& id) {
        RequestAddIcon(std::string(engine::EnumName(type)), id);
    }
    void RequestRemoveIcon(const std::string& id);
    // None while it isn't there, or waits for a place.
    TransientIcon* FindIcon(const std::string& id) const;

    // --- for the panels
    void RegisterDisplayPanel(TransientIconDisplayPanel& panel);
    void UnRegisterDisplayPanel(TransientIconDisplayPanel& panel) { std::erase(m_panels, &panel); }
    void PlaceWaitingIcons();

private:
    struct Request {
        std::string kind;
        std::string id;
    };

    // False when it has to wait.
    bool TryPlaceIcon(const Request& request);
    TransientIcon* CreateTransientIcon(const Request& request, const std::string& path, engine::Object& place);

    Content::ContentAbstractionSystem& m_content;
    EventNotifier& m_eventNotifier;
    std::vector<TransientIconDisplayPanel*> m_panels;
    std::vector<Request> m_waiting;
};

}  // namespace Velmora
