#pragma once

#include <typeindex>
#include <typeinfo>

#include "engine/base/task.h"

namespace Velmora {

// A piece of behaviour that a type of event adds to its events, such as a leaderboard.
class EventModule {
public:
    EventModule() = default;
    EventModule(const EventModule&) = delete;
    EventModule& operator=(const EventModule&) = delete;
    virtual ~EventModule() = default;

    virtual void Initialise() {}
    virtual void Update() {}
    // An event has one module of each; of classes that do the same job only one can be added.
    virtual std::type_index GetBaseType() const { return typeid(*this); }

protected:
    // Asks the backend, unless the same question is under way: then its answer counts for both.
    template <class T, class Ask>
    static engine::Task<T> AskOnce(engine::Task<T>& underWay, Ask ask) {
        if (!underWay.IsValid() || underWay.IsDone()) underWay = ask();
        return underWay;
    }
};

}  // namespace Velmora
