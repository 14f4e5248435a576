/*
 * Keeps one live event: UpdateData takes in its catalogue entry, Initialise lets the type register
 * what it brings and builds goals and course from that, and Update moves both on. What the player
 * has done isn't kept in the event but in a record of the current save, which SavedData finds by
 * the event's id. UpdateData therefore has to come first.
 */
#include "events/live/kzr_event.h"

#include <algorithm>

#include "backend/time/time_service.h"
#include "engine/base/files.h"
#include "engine/graphics/bitmap.h"
#include "events/live/boards/league_leaderboard_module.h"
#include "events/live/event_log.h"
#include "events/live/event_service.h"
#include "events/live/event_times.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

namespace {

// "T[SHELLS]": an event that ships with the game names its texts, one from outside brings them.
bool IsTextKey(const std::string& text) {
    // The length is tested first, so text[1] is there to be read. "T[A]" with its four characters
    // is a key; "T[]" with three is plain text, as is whatever has a space in it.
    return text.size() > 3 && text[1] == '[' && text.back() == ']' && text.find(' ') == text.npos;
}

}  // namespace

// The inbox gets a function instead of a record, because the id is still empty here and the record
// changes with the save. m_fsm is built with m_inbox and so must stay declared after it.
KZREvent::KZREvent(std::string eventType, EventService& service)
    : m_eventType(std::move(eventType)),
      m_service(service),
      m_inbox([this]() -> SavedDataNotificationInbox& { return GetSavedDataOfType<SavedDataNotificationInbox>(); },
              [this] { NoteProgress(); }),
      m_progress(*this),
      m_fsm(m_eventType, m_inbox) {}

KZREvent::~KZREvent() = default;

// --- its data

bool KZREvent::UpdateData(const EventModel& entry) {
    m_id = entry.ContentId;
    m_playerData = entry.PlayerData;
    m_analyticsData = entry.ContentAnalyticsId;
    m_analyticsId = entry.GetAnalyticsId();

    const auto start = ParseEventTime(entry.StartAt), end = ParseEventTime(entry.EndAt);
    // Both times must be valid before either is stored, so a new start never meets an old end.
    if (!start || !end) {
        EventLog().ErrorFormat("[EventService] The event '{}' has no valid times: '{}' to '{}'", m_id, entry.StartAt,
                               entry.EndAt);
        return false;
    }
    m_startTime = *start;
    m_endTime = *end;
    m_texts.clear();
    for (const auto& text : entry.LocaleText) m_texts[text.rel] = text.text;

    const auto addComponents = [this](const auto& named) { return AddComponents(named.second); };
    if (!AddComponents(entry.Content.componentViews)) return false;
    if (!std::ranges::all_of(entry.Content.components, addComponents)) return false;
    // Proxies were built from the former components; the next GetComponentProxyByType makes them
    // anew. Pointers to the old ones end here.
    m_componentProxies.clear();
    // Before that its type hasn't said yet what rules may compare.
    if (m_isInitialised) m_progress.Initialise();
    return true;
}

bool KZREvent::AddComponents(const std::vector<engine::JsonValue>& list) {
    for (const engine::JsonValue& json : list) {
        auto component = ComponentFactory::CreateComponent(m_id, json);
        if (!component) return false;
        // A later component of the same type and "rel" takes the place of the earlier one.
        m_components[component->type][component->rel] = component;
    }
    return true;
}

std::string KZREvent::GetLocalisedText(const std::string& rel) const {
    const std::string* text = m_texts.Find(rel);
    if (!text) return {};
    return IsTextKey(*text) ? LocalisationUtils::GetLocalisedTextFromKey(*text) : *text;
}

engine::Path KZREvent::GetAssetPath(const std::string& rel) const { return m_service.GetAssetPath(m_id, rel); }

std::optional<std::string> KZREvent::GetJSONAsset(const std::string& rel) const {
    const engine::Path path = GetAssetPath(rel);
    return path.empty() ? std::nullopt : engine::Files::Read(path);
}

engine::SpriteRef KZREvent::GetSpriteAsset(const std::string& rel) const {
    const auto bytes = GetJSONAsset(rel);
    // A missing file and bytes that are no image both end as a null sprite.
    const auto image = bytes ? engine::Bitmap::FromBytes(*bytes) : std::nullopt;
    return image ? engine::Sprite::FromTexture(engine::Texture::FromBitmap(*image, rel)) : nullptr;
}

// --- its course

EventSavedData& KZREvent::SavedData() const {
    EventsPlayerState& save = m_service.PlayerState();
    // Another generation means that another save was loaded; keeping the old record would send
    // progress to the wrong save.
    if (!m_savedData || m_saveGeneration != save.Generation()) {
        m_savedData = save.GetOrCreateEventData(m_id);
        m_saveGeneration = save.Generation();
    }
    return *m_savedData;
}

void KZREvent::NoteProgress() const { m_service.ProgressedEvent.Raise(); }

bool KZREvent::IsInCategory(EventStateCategory category) const {
    const FSMState* state = CurrentState();
    return state && state->Category == category;
}

// The order matters: goal rules copy their formulas when m_progress is initialised, so rule
// functions must be registered by then, and the course needs its states.
void KZREvent::Initialise() {
    RegisterModules();
    RegisterStates();
    RegisterRuleFunctions();
    m_isInitialised = true;
    m_progress.Initialise();
    m_fsm.Initialise();
    for (const auto& module : m_modules) module->Initialise();
}

// Goals and rewards go first, so that their news is in the inbox before the course asks whether
// any is pending.
void KZREvent::Update() {
    m_progress.Update();
    m_fsm.Update();
    for (const auto& module : m_modules) module->Update();
}

void KZREvent::AddModule(std::unique_ptr<EventModule> module) {
    const std::type_index type = module->GetBaseType();
    // Two different classes with the same base type clash as well. The refused module is destroyed
    // on return.
    if (std::ranges::any_of(m_modules, [type](const auto& known) { return known->GetBaseType() == type; })) {
        const EventModule& second = *module;
        return EventLog().ErrorFormat("[EventService] Module with base type {} already added to event {}",
                                      engine::TypeNameOf(typeid(second)), m_eventType);
    }
    m_modules.push_back(std::move(module));
}

void KZREvent::RegisterStates() {
    using enum EventStateCategory;
    // The states follow each other in one line, and none leads back; Terminated has no way out.
    AddInitialState(k_loadingStateId, Loading, {{[this] { return IsDefaultEventLoaded(); }, k_announcementStateId}});
    AddState(k_announcementStateId, Announcement, {{[this] { return IsDefaultEventStarted(); }, k_activeStateId}});
    AddState(k_activeStateId, Active, {{[this] { return IsDefaultEventEnded(); }, k_endingStateId}});
    AddState(k_endingStateId, Ending, {{[this] { return CanTerminateDefaultEvent(); }, k_terminatedStateId}});
    AddState(k_terminatedStateId, Terminated, {});
}

bool KZREvent::IsDefaultEventLoaded() const {
    const auto* leaderboard = GetModule<LeagueLeaderboardModule>();
    // Without a leaderboard there is nothing to wait for, and loading ends at once.
    return !leaderboard || leaderboard->HasJoined();
}

// Strictly later: with a start at 10:00:00 the event is still announced at that very moment, and
// active only after it.
bool KZREvent::IsDefaultEventStarted() const { return m_service.UtcNow() > m_startTime; }
bool KZREvent::IsDefaultEventEnded() const { return m_service.UtcNow() > m_endTime; }

}  // namespace Velmora
