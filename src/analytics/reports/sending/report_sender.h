#pragma once

#include <memory>
#include <string>

#include "engine/base/container.h"
#include "engine/base/event.h"
#include "engine/base/json_value.h"
#include "engine/base/task.h"

namespace Velmora {

// Brings reports to one of the services that wait for them: gathers them on the disk, also while there is no net, and
// sends them in batches, beside the main thread. Without an address, or before the player has agreed, it keeps and
// sends nothing.
class ReportSender : public engine::Tracked {
public:
    // The name tells reports for different services apart, on the disk and in the address.
    ReportSender(const std::string& address, const std::string& name);
    ~ReportSender() override;

    // What goes with each batch, such as the key that the service has given out.
    void SetEnvelope(engine::JsonValue envelope) { m_envelope = std::move(envelope); }
    void SetIsAllowed(bool isAllowed) { m_isAllowed = isAllowed; }
    bool IsOpen() const { return m_outbox && m_isAllowed; }

    // With the time, in milliseconds since 1970.
    void Add(engine::JsonValue report);
    // For every frame: sends now and then.
    void Update();
    // Everything that waits, for as long as the service takes it.
    engine::Task<> Send();
    // What the service has answered.
    engine::Event<const engine::JsonValue&> AnsweredEvent;

private:
    class Outbox;  // shared with the workers

    engine::Task<bool> SendOldest();

    const std::string m_url;
    std::shared_ptr<Outbox> m_outbox;  // none without an address
    engine::JsonValue m_envelope = engine::JsonValue::object();
    bool m_isAllowed = false;
    bool m_isSending = false;
    double m_nextSending = 0;  // real time
    double m_pause;            // seconds
};

}  // namespace Velmora
