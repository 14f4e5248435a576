#pragma once

#include <string>

#include "engine/base/container.h"
#include "engine/base/routine.h"

namespace Velmora::Content {

// Holds a feature back until what it needs is on the device, and keeps it there for as long as the feature lasts.
// Whoever fetches content binds one; without it all content is there from the beginning.
class IContentGate {
public:
    virtual ~IContentGate() = default;
    // Ends when all is there, maybe at once. The player can only have it tried again.
    virtual engine::Routine Pass(std::string dependency) = 0;
    virtual void Leave(const std::string& dependency) = 0;
};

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

private:
    IContentGate* m_gate;
    std::string m_dependency;
};

}  // namespace Velmora::Content
