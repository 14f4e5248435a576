/*
 * Builds a whole analytics chain for tests, with a listener at its far end. ToldEvents itself
 * plays the player, the provider of the player and the clock, and its members are declared in the
 * order in which they need each other. The service asks for a Listener, which writes what it is
 * sent back into events, user and isOut, where tests read it.
 */
#pragma once

#include <gtest/gtest.h>

#include "analytics/reports/analytics_helper.h"
#include "analytics/signals/declare_signals.h"
#include "engine/base/frame_time.h"

namespace Velmora {

// A player whose story is told to somebody who keeps every word.
struct ToldEvents : testing::Test, IPlayerProvider, IPlayer, ITrustedClock {
    struct Listener : AnalyticsProvider {
        explicit Listener(ToldEvents& test) : told(test) {}
        void SendEvent(const AnalyticsEvent& event) override { told.events.push_back(event); }
        void GdprOptOut(bool isOut) override { told.isOut = isOut; }
        void SetUserProperties(const UserProperties& properties) override {
            // Properties are merged by name, so earlier ones stay until they are told anew.
            for (const auto& [name, value] : properties) told.user[name] = value;
        }
        ToldEvents& told;
    };

    ToldEvents() { DeclareAnalyticsSignals(signals); }
    IPlayer& Player() override { return *this; }
    const std::string& Identifier() const override { return id; }
    void RequestWriteProgressSaveDataToExternal(std::string_view, bool, bool, bool) override {}
    DateTime UtcNow() const override { return now; }

    static AnalyticsSettingsModel Settings(std::vector<std::string> names) {
        AnalyticsSettingsModel settings;
        // One provider with default values, so that there is somebody to tell.
        settings.providers = {{}};
        // A rate of 100 leaves nothing to chance.
        for (std::string& name : names) settings.events.push_back({.eventName = std::move(name), .samplingRate = 100});
        return settings;
    }
    void CountOnly(std::vector<std::string> names) { service.Setup(Settings(std::move(names)), true); }
    std::vector<std::string> Names() const {
        std::vector<std::string> names;
        for (const AnalyticsEvent& event : events) names.push_back(event.Name);
        return names;
    }
    // What the last event says, as a text; "" when it doesn't say that.
    std::string Last(const std::string& property) const {
        // An empty result can mean no event, no such property or an empty value, so comparing with
        // "" doesn't tell these apart.
        const EventValue* value = events.empty() ? nullptr : events.back().Properties.Find(property);
        return value ? ToText(*value) : "";
    }

    const std::string id = "player";
    // Stands still until a test adds to it.
    DateTime now{2030, 5, 1, 20};
    std::vector<AnalyticsEvent> events;
    UserProperties user;
    // Starts as true, so that false proves the listener was told.
    bool isOut = true;

    GameDataModelProvider models{*this};
    ServerSyncedTimeService clock{models, nullptr, this};
    engine::SignalBus signals;
    SessionTracker sessions{models, clock, signals, nullptr};
    LoadingMonitor loads;
    UpdateController updates;
    SceneSettings scenes;
    PerformanceMonitor performance{loads, updates, scenes};
    EventNotifier notifier;
    Core::Context::NavigationContextNames names;
    Content::ResourceCleanupService cleanup{[]() -> engine::Task<> { co_return; }};
    Core::Context::KZRContextListener context{notifier, names, cleanup};
    CurrencyConversionService currencies{
        "", [](std::string) -> engine::Task<std::optional<std::string>> { co_return std::nullopt; }};
    AnalyticsStorage storage{models};
    PlayerStatistics statistics{storage, sessions, clock};
    // The service owns the listener, which refers back to this test. It is declared after events
    // and user, so it is destroyed before them.
    AnalyticsService service{storage, [this](AnalyticsProviderType) { return std::make_unique<Listener>(*this); }};
    AnalyticsHelper helper{service, storage, statistics, sessions, context, performance, currencies};
};

}  // namespace Velmora
