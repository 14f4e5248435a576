#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/base/json_value.h"

namespace Velmora {

struct StubRequest {
    std::string method, path, query;
    std::map<std::string, std::string> headers;  // names in lower case
    engine::JsonValue body;
};
struct StubAnswer {
    int status = 200;
    engine::JsonValue body;
    std::map<std::string, std::string> headers;
    std::string contentType;  // empty: what the request accepts
};

// What is wrong with answers that look good.
struct StubLies {
    bool namesNoDevice = false;    // to somebody who comes by a social account
    std::string takesAllFor;       // this player, whatever device logs in
    bool givesNoTags = false;      // for saves that arrive
    bool knowsNoTags = false;      // at all
    bool linksInTheClear = false;  // without encryption
};

// What the stub knows and how it answers each route. One thread at a time.
class StubPlayers {
public:
    explicit StubPlayers(std::string api) : m_api(std::move(api)) {}
    StubAnswer Answer(const StubRequest& request);

    void ExpireSessions() { m_sessions.clear(); }
    const std::string* PlayerOf(const std::string& token) const;

    engine::JsonValue players = engine::JsonValue::object();  // by id
    engine::JsonValue clans = engine::JsonValue::object();
    engine::JsonValue definitions = engine::JsonValue::array();
    double secondsAhead = 0;
    StubLies lies;
    // What the operators offer, by id: live events, settings and files over the air, as the backend's documents.
    //
    //     {"lives": {"kind": "ota", "document": {"type": "json", "data": {"type": "kz.lives-settings-model.v2",
    //                                            "payload": {"Priority": 1, "MaxLives": 9}}}},
    //      "regatta": {"kind": "event", "content-type": "application/vnd.velmora.events.regatta+json",
    //                  "start-at": "2027-01-01T00:00:00Z", "document": {"content": {...}, "assets": [...]}}}
    engine::JsonValue offers = engine::JsonValue::object();
    // The files of the game's content: [{"file-name": "a.zip", "link": "http://...", "md5": "...", "size": 10}]
    engine::JsonValue files = engine::JsonValue::array();
    std::string filesUpdatedAt = "2027-01-01T00:00:00Z";

private:
    using Json = engine::JsonValue;
    using Segments = std::vector<std::string>;

    StubAnswer LogIn(const Json& body, const std::string* asking);
    StubAnswer RenewSession(const std::string& player, const StubRequest& request);
    StubAnswer AnswerPlayer(Json& player, const Segments& path, const StubRequest& request);
    StubAnswer Content(const Segments& path, const StubRequest& request);
    StubAnswer Offers(const Segments& path);
    StubAnswer Inventory(Json& player, const Segments& path, const StubRequest& request);
    StubAnswer State(Json& player, const StubRequest& request);
    StubAnswer Profile(const std::string& id, const StubRequest& request);
    StubAnswer Consents(Json& player, const Segments& path, const StubRequest& request);
    StubAnswer SocialLink(Json& player, const std::string& network, const StubRequest& request);
    StubAnswer Scores(Json& player, const Segments& path, const StubRequest& request);
    StubAnswer League(Json& player, const Segments& path, const StubRequest& request);
    StubAnswer Giveaway(Json& player, const Segments& path, const StubRequest& request);
    StubAnswer Clans(Json& player, const Segments& path, const StubRequest& request);
    StubAnswer Gifts(Json& player, const Segments& path, const StubRequest& request);

    void BeginSession(Json& player, Json& answer);
    std::string NewId(const std::string& kind) { return kind + "-" + std::to_string(++m_lastId); }
    std::string Now() const;
    Json Link(const std::string& rel, const std::string& path) const {
        const std::string address = m_api + path;
        return {{"rel", rel}, {"href", lies.linksInTheClear ? "http" + address.substr(5) : address}};
    }

    const std::string m_api;
    int m_lastId = 0;
    std::map<std::string, std::string> m_sessions;  // tokens to players
};

}  // namespace Velmora
