#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/base/container.h"
#include "engine/base/routine.h"

namespace Velmora::Content {

// Holds a feature back until what it needs is on the device, and keeps it there for as long as the feature lasts.
// ContentNeeds knows what stands behind the names. A game whose package holds everything has no gate.
class IContentGate {
public:
    enum class Outcome { Passed, Cancelled };

    virtual ~IContentGate() = default;
    // Ends when all is there, maybe at once. The player can only have it tried again.
    virtual engine::Routine Pass(std::string dependency) = 0;
    // The same where he may also give up.
    virtual engine::Routine TryPass(std::string dependency, std::shared_ptr<Outcome> /*outcome*/) {
        return Pass(std::move(dependency));
    }
    virtual void Leave(const std::string& dependency) = 0;

    // For features that wait without holding anybody up, such as an event that appears once its pictures are there:
    // they ask whether all is there, and may have it fetched before everything that nobody waits for.
    virtual bool IsThere(const std::string& /*dependency*/) { return true; }
    virtual void Fetch(const std::string& /*dependency*/) {}

    // Bytes that are still to come; 0 also while nobody knows.
    virtual std::int64_t RemainingDownloadSize() const { return 0; }
};

// Whether all is on the device; what isn't is fetched, so that asking again later will do.
inline bool IsThereOrFetched(IContentGate* gate, const std::string& dependency) {
    if (!gate || gate->IsThere(dependency)) return true;
    gate->Fetch(dependency);
    return false;
}

// One stay behind the gate.
//
//     const GatedStay stay(m_gate.Find(), "Dialogue_E01C01T01");
//     co_await stay.Begin();
class GatedStay {
public:
    GatedStay(IContentGate* gate, std::string dependency) : m_gate(gate), m_dependency(std::move(dependency)) {}
    ~GatedStay() {
        if (m_gate) m_gate->Leave(m_dependency);
    }
    GatedStay(const GatedStay&) = delete;
    GatedStay& operator=(const GatedStay&) = delete;

    engine::Routine Begin() const {
        if (m_gate) co_await m_gate->Pass(m_dependency);
    }
    // For what can be left and gone on with later: the player needn't wait for it.
    engine::Routine TryBegin() const {
        if (m_gate) co_await m_gate->TryPass(m_dependency, m_outcome);
    }
    bool HasBegun() const { return *m_outcome == IContentGate::Outcome::Passed; }

private:
    IContentGate* m_gate;
    std::string m_dependency;
    std::shared_ptr<IContentGate::Outcome> m_outcome =
        std::make_shared<IContentGate::Outcome>(IContentGate::Outcome::Passed);
};

}  // namespace Velmora::Content
