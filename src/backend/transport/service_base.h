#pragma once

#include <string>
#include <string_view>

#include "backend/transport/data_store.h"
#include "backend/transport/responses.h"
#include "backend/transport/route_dispatcher.h"

namespace Velmora {

class GameManagerService;
class TimeService;

// What every backend service stands on: sends a route and makes a record of the answer. A failure is a record too,
// never an exception.
//
//     m_routeDispatcher->Add(RouteKeys::GetClan, MethodType::GET, "/clans/" + id, AuthType::SessionAuth, {...});
//     const auto performing = PerformManagedRoute(RouteKeys::GetClan);
//     const ResponseLinks links = co_await performing;
//     co_return DataResponse(links.Model<ClanModel>(), links);
class ServiceBase {
public:
    ServiceBase(GameManagerService* gameManagerService, TimeService* timeService, RouteDispatcher* routeDispatcher,
                DataStore* dataStore)
        : m_gameManagerService(gameManagerService),
          m_timeService(timeService),
          m_routeDispatcher(routeDispatcher),
          m_dataStore(dataStore) {}
    virtual ~ServiceBase() = default;

    // The answer is filed in the data store, and comes with its links.
    engine::Task<ResponseLinks> PerformManagedRoute(RouteKeys routeKey, RouteRequest request = {});

    // The answer is read into a response record of its own, and not filed.
    template <class T>
    engine::Task<T> PerformManagedRoute(RouteDefinition route, RouteRequest request = {}) {
        const auto sending = Send(std::move(route), std::move(request));
        const Answer answer = co_await sending;
        if (answer.WasError) co_return BuildErrorResponse<T>(answer.StatusCode, answer.ErrorMessage);
        T response;
        // Shared, since a worker may still read it when the game ends.
        const auto text = std::make_shared<const std::string>(answer.text);
        try {
            if (text->size() > k_longestReadAtOnce) {
                const auto reading = engine::OnWorker([text] { return Json::Deserialize<T>(*text, k_source); });
                response = co_await reading;
            } else if (!text->empty()) {
                response = Json::Deserialize<T>(*text, k_source);
            }
        } catch (const engine::DataError& error) {
            LogBadData(error, *text);
            response = BuildErrorResponse<T>(0, k_parsingError);
            co_return response;
        }
        static_cast<BaseResponse&>(response) = answer;
        co_return response;
    }

    // A request that carries a record.
    template <class Model>
    static RouteRequest WithModel(std::string_view contentType, const Model& model, RouteRequest request = {}) {
        request.outboundContentType = contentType;
        request.body = Json::Serialize(model);
        return request;
    }

    template <class T>
    static DataResponse<T> BuildDefaultOfflineResponse() {
        return DataResponse<T>(T{}, BuildErrorResponse<ResponseLinks>(0, k_offlineError));
    }

protected:
    // Why a request failed. Everybody logs it, and half an answer may be half a login: secrets are left out.
    static std::string MessageOf(const HttpResponse& response);

    static constexpr const char* k_offlineError = "Could not perform the request in offline mode";

    GameManagerService* m_gameManagerService;
    TimeService* m_timeService;
    RouteDispatcher* m_routeDispatcher;
    DataStore* m_dataStore;

private:
    static constexpr const char* k_source = "the backend's answer";
    static constexpr std::size_t k_longestReadAtOnce = 50'000;  // longer texts would hold up a frame
    static constexpr const char* k_parsingError =
        "An error occurred parsing the provided JSON. Look at the console for more details";

    struct Answer : BaseResponse {
        std::string text;
    };
    engine::Task<Answer> Send(RouteDefinition route, RouteRequest request);
    static void LogBadData(const engine::DataError& error, const std::string& text);
};

}  // namespace Velmora
