/*
 * Maps the JSON that goes over the chat's connection. The three requests preset their command in
 * message, and only a message to send needs more before it goes out: its text. GMChatMessage and
 * GMChatMessageType have no presets and describe chat messages themselves.
 */
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/json_mapping.h"

namespace Velmora {

// What is said over the chat's connection.
struct GetConnectionCountRequest {
    std::string message = "countconnections";
    DESCRIBE(GetConnectionCountRequest, (), message)
};
struct GetHistoryRequest {
    std::string message = "requesthistory";
    DESCRIBE(GetHistoryRequest, (), message)
};
struct SendMessageRequest {
    struct Data {
        std::string message;
        DESCRIBE(Data, (), message)
    };
    // The outer message is the command and the inner one the text, so saying "hi" gives
    // {"message":"sendmessage","data":{"message":"hi"}}.
    std::string message = "sendmessage";
    Data data;
    DESCRIBE(SendMessageRequest, (), message, data)
};

struct GMChatMessage {
    std::string message;
    std::uint64_t time_sent = 0;
    std::string player_id, message_type, message_id;
    bool flagged = false, hidden = false;
    DESCRIBE(GMChatMessage, (), message, time_sent, player_id, message_type, message_id, flagged, hidden)
};
// Has just the message_type that GMChatMessage has too, so the kind can be read without the rest.
struct GMChatMessageType {
    std::string message_type;
    DESCRIBE(GMChatMessageType, (), message_type)
};

}  // namespace Velmora
