#pragma once

#include <memory>
#include <string>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "content/dlc/catalog/content_catalog_model.h"
#include "engine/graphics/sprite.h"
#include "events/live/course/fsm_module.h"
#include "events/live/data/event_component.h"
#include "events/live/event_module.h"
#include "events/live/progress/progress_module.h"
#include "events/live/saved/event_saved_data.h"

namespace Velmora {

class EventService;

// A live event: what the catalogue says of it, where it is in its course, and what the player has done in it. Each type
// of event is a class that registers itself; the media type in the catalogue tells which one an event belongs to.
//
//     class Regatta : public KZREvent {
//     public:
//         static constexpr const char* k_typeAndVersion = "regatta.event.kz.v1.0";
//         explicit Regatta(EventService& service) : KZREvent("Regatta", service) {}
//         bool HasCompleted() override { return AreAllGoalsComplete(); }
//     };
//     REGISTER_EVENT(Regatta);                    // in a .cpp
class KZREvent : public engine::Tracked {
public:
    // The states of an event whose type has none of its own.
    static constexpr const char* k_loadingStateId = "LoadingState";
    static constexpr const char* k_announcementStateId = "AnnouncementState";
    static constexpr const char* k_activeStateId = "ActiveState";
    static constexpr const char* k_endingStateId = "EndingState";
    static constexpr const char* k_terminatedStateId = "TerminatedState";

    KZREvent(std::string eventType, EventService& service);
    ~KZREvent() override;
    KZREvent(const KZREvent&) = delete;
    KZREvent& operator=(const KZREvent&) = delete;

    const std::string& Id() const { return m_id; }
    // What data calls this type of event, "SeasonPassEvent".
    const std::string& EventType() const { return m_eventType; }
    DateTime StartTime() const { return m_startTime; }
    DateTime EndTime() const { return m_endTime; }
    // Where the backend keeps what belongs to this player in the event.
    const EventPlayerDataModel& PlayerData() const { return m_playerData; }
    const AnalyticsModelEvent& AnalyticsData() const { return m_analyticsData; }
    const std::string& AnalyticsId() const { return m_analyticsId; }

    // --- its data

    // In the order of the catalogue. Valid until the catalogue changes, like all that follows.
    template <class T>
    std::vector<const T*> GetComponentsByType() const {
        std::vector<const T*> found;
        const auto* components = m_components.Find(T::k_typeAndVersion);
        if (!components) return found;
        for (const auto& [rel, component] : *components) found.push_back(static_cast<const T*>(component.get()));
        return found;
    }
    // None when there is no such data.
    template <class T>
    const T* TryGetFirstComponentByType() const {
        const auto* components = m_components.Find(T::k_typeAndVersion);
        return components ? static_cast<const T*>(components->begin()->second.get()) : nullptr;
    }
    template <class T>
    const T* TryGetComponentByTypeAndId(const std::string& rel) const {
        const auto* components = m_components.Find(T::k_typeAndVersion);
        const auto* component = components ? components->Find(rel) : nullptr;
        return component ? static_cast<const T*>(component->get()) : nullptr;
    }
    // See event_proxies.h. None when the event has no data of the kind that it reads.
    template <class T>
    const T* GetComponentProxyByType() {
        const auto known = m_componentProxies.find(typeid(T));
        if (known != m_componentProxies.end()) return static_cast<const T*>(known->second.get());
        if (!m_components.contains(T::Component::k_typeAndVersion)) return nullptr;
        const auto proxy = std::make_shared<T>(*this);
        m_componentProxies.emplace(typeid(T), proxy);
        return proxy.get();
    }

    // All its texts as the catalogue has them.
    const engine::OrderedMap<std::string, std::string>& LocaleTexts() const { return m_texts; }
    // A text of the event in the player's language. Empty when there is none.
    std::string GetLocalisedText(const std::string& rel) const;
    // Where one of its files lies, and what is in there. None for files that are no such thing, or aren't there.
    engine::Path GetAssetPath(const std::string& rel) const;
    std::optional<std::string> GetJSONAsset(const std::string& rel) const;
    // Read anew each time.
    engine::SpriteRef GetSpriteAsset(const std::string& rel) const;

    // --- the player in it

    // See event_saved_data.h.
    template <class T>
    T& GetSavedDataOfType() const {
        return SavedData().template GetSavedDataOfType<T>();
    }
    // To be called after such a record has changed and mustn't be lost.
    void NoteProgress() const;
    const InboxModule& Inbox() const { return m_inbox; }
    const ProgressModule& Progress() const { return m_progress; }
    bool AreAllGoalsComplete() const { return m_progress.AreAllGoalsComplete(); }
    // None before the event is initialised.
    const FSMState* CurrentState() const { return m_fsm.CurrentState(); }
    bool IsInCategory(EventStateCategory category) const;
    // What a type of event has added, such as a leaderboard; found by its own class and by those above. None otherwise.
    template <class T>
    T* GetModule() const {
        for (const auto& module : m_modules) {
            if (auto* found = dynamic_cast<T*>(module.get())) return found;
        }
        return nullptr;
    }

    // The player has done all that there was to do.
    virtual bool HasCompleted() = 0;

    // --- what the service calls

    // False when the entry can't be used; the log then says why.
    bool UpdateData(const EventModel& entry);
    void Initialise();
    // One step: goals and rewards, the course, and whatever the type has added.
    void Update();

protected:
    // --- what a type of event brings along; all before its course begins

    virtual void RegisterModules() {}
    // Without states of its own an event begins and ends at its times, and is over when its news were seen.
    virtual void RegisterStates();
    virtual void RegisterRuleFunctions() {}

    // Refuses a second one of its base type.
    void AddModule(std::unique_ptr<EventModule> module);
    void AddInitialState(const std::string& id, EventStateCategory category, FSMModule::Transitions transitions) {
        m_fsm.AddInitialState(id, category, std::move(transitions));
    }
    void AddState(const std::string& id, EventStateCategory category, FSMModule::Transitions transitions) {
        m_fsm.AddState(id, category, {}, std::move(transitions));
    }
    void AddState(const std::string& id, EventStateCategory category, FSMState::Callbacks callbacks,
                  FSMModule::Transitions transitions) {
        m_fsm.AddState(id, category, std::move(callbacks), std::move(transitions));
    }
    RuleFunctions& Functions() { return m_progress.Functions(); }
    void AddGoalsCompletionRule(std::function<bool()> rule) { m_progress.AddGoalsCompletionRule(std::move(rule)); }

    EventService& Service() const { return m_service; }
    bool IsDefaultEventLoaded() const;
    bool IsDefaultEventStarted() const;
    bool IsDefaultEventEnded() const;
    bool CanTerminateDefaultEvent() const { return !m_inbox.HasPendingNotifications(); }

private:
    using Components = engine::OrderedMap<std::string, ComponentFactory::Component>;  // by their "rel"

    EventSavedData& SavedData() const;
    bool AddComponents(const std::vector<engine::JsonValue>& list);

    const std::string m_eventType;
    EventService& m_service;

    std::string m_id, m_analyticsId;
    DateTime m_startTime, m_endTime;
    EventPlayerDataModel m_playerData;
    AnalyticsModelEvent m_analyticsData;
    engine::OrderedMap<std::string, std::string> m_texts;
    engine::OrderedMap<std::string, Components> m_components;  // by kind
    std::unordered_map<std::type_index, std::shared_ptr<void>> m_componentProxies;

    InboxModule m_inbox;
    ProgressModule m_progress;
    FSMModule m_fsm;
    std::vector<std::unique_ptr<EventModule>> m_modules;
    bool m_isInitialised = false;
    // Goals look there many times a second.
    mutable std::shared_ptr<EventSavedData> m_savedData;
    mutable int m_saveGeneration = 0;  // of the save that it belongs to
};

}  // namespace Velmora
