#pragma once

#include <exception>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/base/task.h"

namespace Velmora {

// What the parts of the game do while it comes up. Each part supplies its share where it binds its services:
//
//     container.Get<StartupWork>().At("LoadWorld", [&container] { return LoadWorld(container); });
//
// The names of the steps, and when their turn comes, stand in app/startup/startup_steps.cpp.
class StartupWork {
public:
    using BindsItself = void;
    using Work = std::function<engine::Task<>()>;

    void At(const std::string& step, Work work) { m_work[step].push_back(std::move(work)); }
    // For work that is done when the call returns.
    void CallAt(const std::string& step, std::function<void()> work) {
        At(step, [work = std::move(work)]() -> engine::Task<> {
            work();
            co_return;
        });
    }

    bool HasWorkAt(const std::string& step) const { return m_work.Find(step) != nullptr; }
    // One share after the other, in the order in which they were supplied. A share that fails doesn't keep the others
    // from their turn; the first failure is reported at the end.
    engine::Task<> Run(std::string step) const {
        const std::vector<Work>* found = m_work.Find(step);
        if (!found) co_return;
        std::exception_ptr failure;
        for (const Work& work : std::vector<Work>(*found)) {
            try {
                const engine::Task<> running = work();
                co_await running;
            } catch (...) {
                if (!failure) failure = std::current_exception();
            }
        }
        if (failure) std::rethrow_exception(failure);
    }

private:
    engine::OrderedMap<std::string, std::vector<Work>> m_work;
};

}  // namespace Velmora
