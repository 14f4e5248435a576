#pragma once

#include <functional>
#include <string>
#include <vector>

#include <gtest/gtest.h>

#include "backend/transport/http_request_service.h"
#include "engine/app/frame.h"
#include "engine/base/container.h"
#include "engine/base/frame_time.h"

namespace Velmora {

// Answers requests without a network, and notes them. Each test says what comes back, how late, or what breaks.
class FakeBackend : public IHttpRequestProvider {
public:
    struct Reply {
        int status = 200;  // 0: nobody answers
        std::string body;
        std::string contentType = "application/json";
        engine::Headers headers;
        double seconds = 0;     // until it comes
        std::string exception;  // the request can't even be sent
    };
    engine::Task<std::shared_ptr<HttpResponseBase>> SendRequestAsync(
        std::shared_ptr<IHttpRequestHandler> handler) override {
        const HttpRequestTemplate& request = handler->RequestDetails;
        requests.push_back({request, engine::Time::RealNow()});
        Reply reply = answer(request);
        if (reply.seconds > 0) co_await engine::RealSeconds(reply.seconds);
        if (!reply.exception.empty()) throw std::runtime_error(reply.exception);
        if (!reply.contentType.empty()) reply.headers["Content-Type"] = reply.contentType;
        handler->HandleResponse(reply.status, reply.status != 0, reply.status < 400, reply.headers, reply.body, 5);
        co_return handler->Response;
    }

    struct Sent {
        HttpRequestTemplate request;
        double time;
    };
    std::vector<Sent> requests;
    std::function<Reply(const HttpRequestTemplate&)> answer = [](const auto&) { return Reply{}; };
};

// Lets time pass in frames while requests go to the fake.
class BackendTest : public testing::Test {
protected:
    BackendTest() {
        engine::Time::Reset();
        HttpRequestService::SetProvider(backend);
    }
    ~BackendTest() override { HttpRequestService::SetProvider(nullptr); }
    void TearDown() override { engine::Frame::EndAll(); }

    void Play(double seconds) {
        for (double time = 0; time < seconds; time += k_frame) Step();
    }
    void Step() {
        // Workers don't live by the game's time.
        engine::WorkerPool::WaitUntilIdle();
        engine::Frame::Step(k_frame, project);
    }
    // Plays until the work is done; what it threw comes out here.
    template <class T>
    T Finish(const engine::Task<T>& task, double longest = 60) {
        for (double time = 0; time < longest && !task.IsDone(); time += k_frame) Step();
        if (!task.IsDone()) throw std::runtime_error("the task never ended");
        return task.Result();
    }

    static constexpr double k_frame = 1.0 / 20;
    engine::Container project{"the game"};
    std::shared_ptr<FakeBackend> backend = std::make_shared<FakeBackend>();
};

}  // namespace Velmora
