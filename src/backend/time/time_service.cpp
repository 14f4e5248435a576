/*
 * Keeps world time as a pair, a time and the device uptime at which it held, and works out the
 * present from how far the uptime has moved since. The constructor takes the pair from the store
 * or else from the device's clock; CheckNetworkTimeAsync replaces it when the backend answers.
 * SetSyncTime writes it twice, to the store for the main thread and to m_reference, which UtcNow
 * reads under the mutex. Focus and connection changes are heard only after CompleteInitialisation.
 */
#include "backend/time/time_service.h"

#include <boost/algorithm/string/predicate.hpp>

#include "backend/transport/connectivity_service.h"
#include "backend/transport/http_request_service.h"
#include "backend/transport/routes.h"
#include "core/log/debug_manager.h"
#include "core/persistence/json/json.h"
#include "engine/base/device/device_uptime.h"
#include "engine/input/input.h"

namespace Velmora {

namespace {

constexpr const char* k_serviceEndpointUrl = "/time/now/utc";
constexpr std::uint32_t k_timeServiceTimeoutSeconds = 5;
constexpr double k_pauseBetweenQuestions = 60;  // seconds
constexpr const char* k_source = "the backend's time";

IDebug& Debug() {
    static const std::shared_ptr<IDebug> log = DebugManager::GetDebug("Velmora.Core.TimeService.TimeService");
    return *log;
}

struct RemoteTimeResponse {
    static constexpr const char* k_contentType = "application/vnd.velmora.time.now-utc.v1+json";
    struct BodyDataModel {
        DateTime time;
        DESCRIBE(BodyDataModel, (), time)
    };
    std::optional<BodyDataModel> data;
    DESCRIBE(RemoteTimeResponse, (), data)
};

// A missing header is let through, since parsing still judges the body. A declared type has to
// match to the letter, parameters included.
bool IsContentTypeCorrect(const engine::Headers& headers) {
    const std::string* contentType = engine::FindHeader(headers, "Content-Type");
    if (!contentType) {
        Debug().Warn(
            "[TimeService - IsContentTypeCorrect] The response had body but did not declare a content type, trying to "
            "convert the response into the Accept type anyway...");
        return true;
    }
    if (*contentType == RemoteTimeResponse::k_contentType) return true;
    Debug().ErrorFormat(
        "[TimeService - IsContentTypeCorrect] The response included Content-Type '{0}' which cannot be accepted. The "
        "expected type is '{1}'",
        *contentType, RemoteTimeResponse::k_contentType);
    return false;
}

// Parsing and conversion are tried apart, so that the log tells broken JSON from JSON without a
// usable time. A DataError from either becomes an empty result.
std::optional<DateTime> GetResponseTimeData(const std::string& body) {
    engine::JsonValue json;
    try {
        json = engine::ParseJson(body, k_source);
    } catch (const engine::DataError& error) {
        Debug().ErrorFormat(
            "[TimeService - GetResponseTimeData] Deserialisation failed! Malformed data! Error: '{0}' - Data: {1}",
            error.what(), body);
        return std::nullopt;
    }
    std::string problem = "there is no time in it";
    try {
        const auto response = Json::Deserialize<RemoteTimeResponse>(json, k_source);
        if (response.data && response.data->time != DateTime::k_min) return response.data->time.ToUtc();
    } catch (const engine::DataError& error) { problem = error.what(); }
    Debug().ErrorFormat(
        "[TimeService - GetResponseTimeData] Data validation failed! Malformed data! Error: '{0}' - Data: {1}", problem,
        body);
    return std::nullopt;
}

const DateTime& Epoch() {
    static const DateTime k_epoch(1970, 1, 1, 0, 0, 0, DateTime::Kind::Utc);
    return k_epoch;
}

// Whole units since 1970, rounded down and then held at 0, because a negative count would become a
// huge unsigned one. 1999 milliseconds after the epoch give 1 second; half a second before it
// gives -1, and so 0.
template <class Unit>
std::uint64_t SinceEpoch(const DateTime& time) {
    return static_cast<std::uint64_t>(std::max<std::int64_t>(0, std::chrono::floor<Unit>(time - Epoch()).count()));
}

template <class Unit>
DateTime EpochPlus(std::uint64_t count) {
    // The largest count that TimeSpan can hold in this unit. A greater one is cut to it before the
    // cast to a signed number and the conversion to TimeSpan, either of which could overflow.
    constexpr auto k_last = static_cast<std::uint64_t>(std::chrono::floor<Unit>(TimeSpan::max()).count());
    return Epoch() + TimeSpan(Unit(static_cast<std::int64_t>(std::min(count, k_last))));
}

}  // namespace

std::int64_t DeviceUptimeProvider::GetUptimeInSeconds() const { return engine::DeviceUptime::Seconds(); }
std::string DeviceUptimeProvider::GetBootId() const { return engine::DeviceUptime::BootId(); }

// The member order in the class matters here: the manager has to exist before it registers the
// store, and the store before the offset handler loads from it.
TimeService::TimeService(ConnectivityService& connectivityService, std::string gameCode,
                         std::shared_ptr<const IDeviceUptimeProvider> deviceUptime)
    : m_gameManagerGameCode(std::move(gameCode)),
      m_deviceUptimeProvider(std::move(deviceUptime)),
      m_connectivityService(connectivityService),
      m_timeDataStore(m_dataStoreManager.RegisterDeviceStorage<TimeDataStore>()),
      m_timeOffsetHandler(m_timeDataStore, m_dataStoreManager) {
    Debug().Verbose("[TimeService] Creating the service...");
    const bool wasRestarted = WasDeviceRestarted();
    Debug().VerboseFormat("[TimeService] Cached time type: {0} - Has been rebooted: {1}",
                          engine::EnumName(m_timeDataStore.TimeType), wasRestarted);
    // Without a stored time, or with an uptime from another start of the device, there is nothing
    // to count from. Otherwise the stored pair goes on with its type.
    if (m_timeDataStore.TimeType == Velmora::TimeType::None || wasRestarted) {
        const DateTime now = DateTime::UtcNow();
        Debug().VerboseFormat("[TimeService] Constructed with local time: {0}", now.ToText());
        SetSyncTime(now, Velmora::TimeType::Local);
    } else {
        m_reference = {m_timeDataStore.TimeAtLastSync, m_timeDataStore.UptimeAtLastSync};
    }
    Debug().Verbose("[TimeService] Service created.");
}

TimeService::~TimeService() {
    engine::Input::FocusEvent().RemoveAll(this);
    m_connectivityService.OnConnectionStatusChanged.RemoveAll(this);
}

// Either sign is enough. If the last session ended at uptime 5000 and the device now says 300, the
// counter has begun anew; once it has passed 5000 again, only the boot id can tell.
bool TimeService::WasDeviceRestarted() const {
    return m_timeDataStore.BootId != m_deviceUptimeProvider->GetBootId() ||
           m_deviceUptimeProvider->GetUptimeInSeconds() < m_timeDataStore.UptimeAtSessionEnd;
}

// The uptime is read once, so that m_reference and the store hold the same pair.
// UptimeAtSessionEnd moves along with it, or else a higher value from before a restart would make
// the next launch see another restart.
void TimeService::SetSyncTime(const DateTime& time, Velmora::TimeType type) {
    const std::int64_t uptime = m_deviceUptimeProvider->GetUptimeInSeconds();
    {
        const std::lock_guard lock(m_mutex);
        m_reference = {time, uptime};
    }
    m_timeDataStore.TimeType = type;
    m_timeDataStore.TimeAtLastSync = time;
    m_timeDataStore.UptimeAtLastSync = m_timeDataStore.UptimeAtSessionEnd = uptime;
    m_timeDataStore.BootId = m_deviceUptimeProvider->GetBootId();
    m_dataStoreManager.Commit<TimeDataStore>();
}

std::int64_t TimeService::CurrentUptime() const {
    return m_deviceUptimeProvider->GetUptimeInSeconds() + m_timeOffsetHandler.Offset();
}

DateTime TimeService::UtcNow() const {
    // Compared without the testers' leaps, which may well go back.
    const std::int64_t uptime = m_deviceUptimeProvider->GetUptimeInSeconds();
    const std::lock_guard lock(m_mutex);
    if (uptime < m_reference.uptime) {
        Debug().Warn(
            "[TimeService - CalculateUptimeInterval] The current uptime is smaller than the uptime at the last sync. "
            "This should have been handled on initialising the service. Synchronising using DateTime.UtcNow");
        // Mended here already, so that this call has something to count from and the next ones
        // don't come this way again before the main thread has updated the store.
        m_reference = {DateTime::UtcNow(), uptime};
        // The store belongs to the main thread.
        engine::MainThread::Post([self = engine::Ref<TimeService>(const_cast<TimeService*>(this))] {
            // The service may be gone by the time this runs.
            if (self) self->SetSyncTime(DateTime::UtcNow(), Velmora::TimeType::Local);
        });
    }
    // A reference of 12:00:00 taken at uptime 1000, an uptime of 1090 and an offset of 3600 give
    // 13:01:30.
    return m_reference.time + std::chrono::seconds(uptime - m_reference.uptime + m_timeOffsetHandler.Offset());
}

engine::Task<> TimeService::CompleteInitialisation() {
    Debug().Verbose("[TimeService] Initialising the service...");
    const engine::Task<> checking = CheckNetworkTimeAsync();
    co_await checking;
    // Removing first keeps a second call from subscribing twice. The subscriptions come after the
    // first question has ended, whether or not it brought a time.
    engine::Input::FocusEvent().RemoveAll(this);
    engine::Input::FocusEvent().Add(this, &TimeService::OnApplicationFocusChanged);
    m_connectivityService.OnConnectionStatusChanged.RemoveAll(this);
    m_connectivityService.OnConnectionStatusChanged.Add(this, &TimeService::OnConnectionStatusChanged);
    Debug().Verbose("[TimeService] Service initialised.");
}

// While a question is under way, another call returns at once without a time; the first one sets
// it when the answer comes.
engine::Task<> TimeService::CheckNetworkTimeAsync() {
    if (m_remoteSync.IsValid() && !m_remoteSync.IsDone()) {
        Debug().Warn(
            "[TimeService - CheckNetworkTimeAsync] Another 'GetRemoteTimeAsync' task is already running, waiting for "
            "that task to finish.");
        co_return;
    }
    const auto fetching = m_remoteSync = GetRemoteTimeAsync();
    const std::optional<DateTime> time = co_await fetching;
    Debug().VerboseFormat("[TimeService - CheckNetworkTimeAsync] Request response - Success: {0} - Time: {1}",
                          time.has_value(), time.value_or(DateTime::k_min).ToText());
    // Without an answer the pair and its type stay, so a Local time is still asked about later.
    if (time) SetSyncTime(*time, Velmora::TimeType::Remote);
}

engine::Task<std::optional<DateTime>> TimeService::GetRemoteTimeAsync() {
    if (!Routes::HasBackend() || !m_connectivityService.ConnectionStatus()) {
        Debug().Verbose("[TimeService - GetRemoteTimeAsync] No connectivity, retry later...");
        co_return std::nullopt;
    }
    HttpRequestBuilder request(Routes::HttpDomain() + k_serviceEndpointUrl, k_timeServiceTimeoutSeconds);
    request.AddHeader("X-Game-Code", m_gameManagerGameCode).AddHeader("Accept", RemoteTimeResponse::k_contentType);
    request.Get();
    HttpResponse response;
    try {
        const auto sending = HttpRequestService::SendAsync(request);
        response = co_await sending;
    } catch (const std::exception& error) {
        // A request that threw is reported with null in place of a response, so that the
        // connectivity service hears of failures as well.
        m_connectivityService.ProcessResponse(request, nullptr, 0);
        Debug().ErrorFormat("[TimeService - GetRemoteTimeAsync] Request failed because of exception: {0}",
                            error.what());
        co_return std::nullopt;
    }
    m_connectivityService.ProcessResponse(request, &response, 0);
    const std::string body = response.Body.value_or("");
    if (!response.Success() || body.empty()) {
        Debug().WarnFormat("[TimeService - GetRemoteTimeAsync] Request failed with error: {0} - response message: {1}",
                           response.ResultCode, body);
        co_return std::nullopt;
    }
    if (!IsContentTypeCorrect(response.Headers)) {
        Debug().Warn("[TimeService - GetRemoteTimeAsync] The response content type cannot be accepted");
        co_return std::nullopt;
    }
    co_return GetResponseTimeData(body);
}

void TimeService::OnApplicationFocusChanged(bool hasFocus) {
    if (hasFocus) return AskUnlessKnown();
    Debug().Verbose(
        "[TimeService - OnApplicationFocusChanged] Putting the application in background, saving TimeDataStore");
    SaveToDatastore();
}

void TimeService::OnConnectionStatusChanged(bool isConnected) {
    // With a backend that is down the connection comes and goes every few seconds.
    if (!isConnected || engine::Time::RealNow() < m_nextQuestion) return;
    // Counted from here whatever the answer. If the connection first returns at 10 seconds, a
    // return at 65 is passed over and one at 75 may ask again. Coming back to the game doesn't
    // wait for this.
    m_nextQuestion = engine::Time::RealNow() + k_pauseBetweenQuestions;
    AskUnlessKnown();
}

// Once the type is Remote this does nothing. Nobody waits for the task: its result arrives through
// SetSyncTime.
void TimeService::AskUnlessKnown() {
    if (TimeType() != Velmora::TimeType::Remote) CheckNetworkTimeAsync().Forget();
}

// Only the end of the session moves; the pair that the clock counts from stays. The later this
// uptime, the more restarts WasDeviceRestarted can tell by the number alone.
void TimeService::SaveToDatastore() {
    m_timeDataStore.UptimeAtSessionEnd = m_deviceUptimeProvider->GetUptimeInSeconds();
    m_dataStoreManager.Commit<TimeDataStore>();
}

void TimeService::Update() { m_timeOffsetHandler.HandleUpdate(engine::Time::UnscaledDelta()); }

std::uint64_t TimeService::ToEpochSeconds(const DateTime& time) { return SinceEpoch<std::chrono::seconds>(time); }
std::uint64_t TimeService::ToEpochMilliseconds(const DateTime& time) {
    return SinceEpoch<std::chrono::milliseconds>(time);
}
DateTime TimeService::EpochSecondsToDateTime(std::uint64_t seconds) { return EpochPlus<std::chrono::seconds>(seconds); }
DateTime TimeService::EpochMillisecondsToDateTime(std::uint64_t milliseconds) {
    return EpochPlus<std::chrono::milliseconds>(milliseconds);
}

}  // namespace Velmora
