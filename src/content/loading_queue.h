#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <type_traits>

#include "engine/base/task.h"

namespace Velmora::Content {

// Loading work for the worker threads. What has the higher priority is done first, whenever it was asked for.
class LoadingQueue {
public:
    template <class Function>
    static engine::Task<std::invoke_result_t<Function>> Run(int priority, Function function) {
        engine::TaskSource<std::invoke_result_t<Function>> source;
        Add(priority, [source, function = std::make_shared<Function>(std::move(function))] {
            try {
                source.Complete((*function)());
            } catch (...) { source.Fail(std::current_exception()); }
        });
        return source.GetTask();
    }

private:
    static void Add(int priority, std::function<void()> work);
};

}  // namespace Velmora::Content
