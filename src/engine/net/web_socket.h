#pragma once

#include <memory>
#include <stdexcept>
#include <string>

#include "engine/base/task.h"

namespace engine {

// A connection over which texts go both ways, always encrypted and with a checked certificate ("wss://..."). It is
// opened once and never again; a thread of its own works it, and all results arrive on the main thread.
class WebSocket {
public:
    class Cancelled : public std::runtime_error {
    public:
        Cancelled() : std::runtime_error("the connection was given up") {}
    };
    struct Message {
        enum class Kind { Text, Binary, Close };
        Kind kind = Kind::Text;
        std::string text;
    };

    explicit WebSocket(std::string url);
    // Gives up whatever is under way, without a farewell.
    ~WebSocket();

    Task<> Connect();
    bool IsOpen() const;
    // One at a time; a long message arrives whole.
    Task<> Send(std::string text);
    Task<Message> Receive();
    // Says good-bye and waits for the other side to do the same.
    Task<> Close();
    // What is under way ends with Cancelled.
    void Abort();

private:
    class Connection;
    std::shared_ptr<Connection> m_connection;
};

}  // namespace engine
