/*
 * Plays the game's server over JSON kept in memory: accounts, inventories, saved states, clans,
 * gifts, offers and files. Answer is the way in: it splits the path, finds the player by the
 * session's token and hands his record to the handler for the first segment. The handlers change
 * players and clans in place and return status, body, headers and content type; an empty type is
 * left for the caller to fill in. Nothing here takes a lock, so the caller must hold one around
 * every use.
 */
#include "stub_players.h"

#include <algorithm>
#include <chrono>

#include <fmt/format.h>

#include "backend/transport/base64.h"
#include "backend/transport/url_utils.h"
#include "core/utils/date_time.h"

namespace Velmora {

namespace {

// Starts behind the leading slash and drops empty segments: /players/p1/ gives players and p1, and
// a lone / gives nothing.
std::vector<std::string> Split(const std::string& path) {
    std::vector<std::string> segments;
    for (std::size_t from = 1; from <= path.size();) {
        const std::size_t to = std::min(path.find('/', from), path.size());
        if (to > from) segments.push_back(path.substr(from, to - from));
        from = to + 1;
    }
    return segments;
}

// The client expects a list of errors, so the single one is wrapped in a list. clientCode tells
// apart refusals that share a status, such as 2001 and 2002 under 422.
StubAnswer Refusal(int status, int clientCode = 0, const std::string& detail = "") {
    return {status, {{"errors", {{{"clientCode", clientCode}, {"detail", detail}, {"status", status}}}}}, {}, ""};
}

// The name must be in lower case, as the server stores them. A missing header looks the same as an
// empty one.
std::string HeaderOf(const StubRequest& request, const std::string& name) {
    const auto found = request.headers.find(name);
    return found == request.headers.end() ? "" : found->second;
}

// A member that is missing or isn't text gives an empty string, so callers need no check of their
// own but can't tell the two apart.
std::string TextOf(const engine::JsonValue& object, const char* name) {
    const auto member = object.find(name);
    return member != object.end() && member->is_string() ? member->get<std::string>() : "";
}

// The token stands for the account: here it never changes.
std::string AccountOf(const engine::JsonValue& body) { return TextOf(body, "auth-token") + TextOf(body, "jwt-token"); }

}  // namespace

// What a client needs before it has a valid token comes first: the time, the renewal of a session
// and the login. All the rest needs both a known token and a game code, else 401.
StubAnswer StubPlayers::Answer(const StubRequest& request) {
    const Segments path = Split(request.path);
    if (path.empty()) return Refusal(404);
    if (request.path == "/time/now/utc") return {200, {{"data", {{"time", Now()}}}}, {}, ""};
    // Here the session's id and secret count instead of the token, which may have expired.
    if (path[0] == "session" && path.size() == 2) return RenewSession(path[1], request);

    const std::string authorization = HeaderOf(request, "authorization");
    const std::string* player = authorization.starts_with("Bearer ") ? PlayerOf(authorization.substr(7)) : nullptr;
    // The token is optional for a login; if there is one, its player may be offered the account
    // that is logged in with.
    if (request.path == "/players/login") return LogIn(request.body, player);
    if (!player || HeaderOf(request, "x-game-code").empty()) return Refusal(401);
    return AnswerPlayer(players[*player], path, request);
}

// Null for an unknown token. The pointer leads into the sessions, so copy the name if they may
// change meanwhile.
const std::string* StubPlayers::PlayerOf(const std::string& token) const {
    const auto session = m_sessions.find(token);
    return session == m_sessions.end() ? nullptr : &session->second;
}

std::string StubPlayers::Now() const {
    return (DateTime::From(std::chrono::system_clock::now()) + FromSeconds(secondsAhead)).ToText();
}

// --- who it is

void StubPlayers::BeginSession(Json& player, Json& answer) {
    // Older tokens of the player stay good, but the session's id and secret are overwritten: only
    // the latest pair can renew.
    const std::string token = NewId("token");
    m_sessions[token] = player["id"].get<std::string>();
    player["session-id"] = NewId("session");
    player["session-secret"] = NewId("secret");
    // An hour from now by the server's clock, which SetClockAhead may have shifted. The time is
    // only announced: PlayerOf doesn't compare it and knows a token as long as it is among the
    // sessions.
    const DateTime end = DateTime::From(std::chrono::system_clock::now()) + FromSeconds(secondsAhead + 3600);
    answer["session-id"] = player["session-id"];
    answer["session-secret"] = player["session-secret"];
    answer["session-token"] = token;
    answer["session-expires"] = end.ToText();
}

// With a network the account decides who it is, without one the device and its secret. A device
// that fits nobody gets a new player, while an account that fits nobody creates none.
StubAnswer StubPlayers::LogIn(const Json& body, const std::string* asking) {
    if (!body.is_object()) return Refusal(422);
    const std::string network = TextOf(body, "social-platform");
    const std::string device = TextOf(body, "device-id");
    Json* player = nullptr;
    for (auto& [id, known] : players.items()) {
        // The empty cases are excluded on purpose: a player without this network gives an empty
        // text, which would equal an empty account.
        const bool isSame =
            network.empty() ? !device.empty() && known["device-id"] == device &&
                                  known["device-secret"] == TextOf(body, "device-secret")
                            : !AccountOf(body).empty() && TextOf(known["social"], network.c_str()) == AccountOf(body);
        if (isSame) player = &known;
    }
    // An account that nobody has may become the asking player's.
    if (!player && !network.empty()) return asking ? StubAnswer{200, {{"player-id", *asking}}, {}, ""} : Refusal(404);
    // One of the lies: whatever device asks, with whatever secret, it is taken for this player,
    // provided that he exists.
    if (network.empty() && !device.empty() && players.contains(lies.takesAllFor)) player = &players[lies.takesAllFor];
    if (!player) {
        // A known device with a wrong secret ends here too. The new player gets another device id
        // and secret than the client sent, so it has to keep those from the answer. The inventory
        // starts at version 0, so the first change must bring version 1.
        const std::string id = NewId("player");
        players[id] = {{"id", id},
                       {"device-id", NewId("device")},
                       {"device-secret", NewId("device-secret")},
                       {"inventory", {{"version", 0}, {"items", Json::array()}}},
                       {"social", Json::object()},
                       {"consents", Json::object()}};
        player = &players[id];
    }
    Json answer{{"player-id", (*player)["id"]}, {"game-code", TextOf(body, "game-code")}};
    // The lie only concerns logins by network. One by device always gets both, as a new player has
    // no other way to learn them.
    if (network.empty() || !lies.namesNoDevice) {
        answer["device-id"] = (*player)["device-id"];
        answer["device-secret"] = (*player)["device-secret"];
    }
    BeginSession(*player, answer);
    answer["links"] = Json::array({Link("self", "/players/" + (*player)["id"].get<std::string>())});
    return {200, answer, {}, ""};
}

// Wants Basic with the Base64 of id:secret from the latest session. Success replaces both, so each
// pair works once, and the next renewal needs the one from this answer.
StubAnswer StubPlayers::RenewSession(const std::string& player, const StubRequest& request) {
    const auto known = players.find(player);
    if (known == players.end()) return Refusal(401);
    const std::string credentials = TextOf(*known, "session-id") + ":" + TextOf(*known, "session-secret");
    if (HeaderOf(request, "authorization") != "Basic " + ToBase64(credentials)) return Refusal(401);
    Json answer = Json::object();
    BeginSession(*known, answer);
    answer["links"] = Json::array({Link("player", "/players/" + player)});
    return {200, answer, {}, ""};
}

// --- what he has

StubAnswer StubPlayers::AnswerPlayer(Json& player, const Segments& path, const StubRequest& request) {
    const std::string id = player["id"];
    // Most areas are open only to their owner. For the id of another player the conditions below
    // don't hold, and the request runs through to the 404 at the end.
    const bool isOwn = path.size() > 1 && path[1] == id;
    if (path[0] == "players" && isOwn) {
        if (path.size() == 2)
            return {200,
                    {{"player-id", id},
                     {"game-code", "kz"},
                     {"links", Json::array({Link("self", request.path), Link("inventory", "/inventory/" + id),
                                            Link("social-networks", request.path + "/social-links")})}},
                    {},
                    ""};
        // The third segment exists: isOwn needs two, and exactly two were answered above.
        if (path[2] == "social-links") {
            Json networks = Json::array();
            for (const char* name : {"facebook", "apple", "facebook-limited"}) {
                const bool isLinked = player["social"].contains(name);
                networks.push_back({{"id", name}, {"name", name}, {"is-linked", isLinked}});
            }
            return {200, {{"networks", networks}}, {}, ""};
        }
        if (path[2] == "social-link" && path.size() == 4) return SocialLink(player, path[3], request);
    }
    if (path[0] == "inventory" && isOwn) return Inventory(player, path, request);
    if (path[0] == "player-state" && isOwn) return State(player, request);
    // Not bound to the asking player: the id stands in the third segment, and profiles of others
    // can be read.
    if (path[0] == "player-profiles" && path.size() == 3) return Profile(path[2], request);
    if (path[0] == "player-summary" && isOwn) return Consents(player, path, request);
    if (path[0] == "player-scores") return Scores(player, path, request);
    if (path[0] == "clans") return Clans(player, path, request);
    if (path[0] == "gifts") return Gifts(player, path, request);
    if (path[0] == "leagues") return League(player, path, request);
    if (path[0] == "giveaways") return Giveaway(player, path, request);
    if (path[0] == "devices") return {200, {{"platform", "android"}, {"token", TextOf(request.body, "token")}}, {}, ""};
    if (path[0] == "client-settings") return {200, {{"data", Json::object()}}, {}, ""};
    if (path[0] == "contentengine") return Offers(path);
    if (path[0] == "dlc") return Content(path, request);
    if (request.path == "/moderation/banned-words")
        return {200, {{"data", {{"en", {"barnacle"}}}}, {"links", Json::array()}}, {}, ""};
    if (request.path == "/moderation/reports")
        return {201,
                {{"data",
                  {{"id", NewId("report")},
                   {"type", "report"},
                   {"attributes", {{"resource-id", request.body["resource_id"]}}},
                   {"links", Json::array()}}}},
                {},
                ""};
    if (path[0] == "promo-codes" && path.size() >= 3) {
        // There is one code; any other is refused with 1002. Three segments only ask about it,
        // longer paths claim it.
        if (path[2] != "LIGHTHOUSE") return Refusal(404, 1002);
        if (path.size() == 3)
            return {200,
                    {{"claimable", {{"claimableStatus", player.contains("claimed") ? 1001 : 0}}},
                     {"promoCode", {{"payload", {{"Coin", 100}}}}}},
                    {},
                    ""};
        // The same 1001 that the question above reports as claimableStatus once the code has been
        // used; before that it says 0.
        if (player.contains("claimed")) return Refusal(422, 1001);
        player["claimed"] = true;
        return {204, {}, {}, ""};
    }
    return Refusal(404);
}

// The list of all offers, then a document for each, and one about the player for each event.
StubAnswer StubPlayers::Offers(const Segments& path) {
    // Holds for the document and for the player's data alike, since both carry the id in the
    // second segment.
    if (path.size() > 1 && !offers.contains(path[1])) return Refusal(404);
    if (path.size() > 2) return {200, {{"links", Json::array()}}, {}, ""};
    if (path.size() == 2) {
        const Json& offer = offers[path[1]];
        const bool isEvent = offer["kind"] == "event";
        // An event gets the empty members of its document in advance, so that an offer need only
        // state what matters to it.
        Json document = isEvent
                            ? Json{{"content", {{"component-views", Json::array()}, {"components", Json::object()}}},
                                   {"assets", Json::array()},
                                   {"locale-text", Json::array()},
                                   {"links", Json::array()}}
                            : Json::object();
        document["content-analytics-id"] = {
            {"experimentId", "none"}, {"packageId", path[1]}, {"segmentId", "all"}, {"experimentLabel", nullptr}};
        // The two kinds differ in form: iteration is a number for events and text for the rest,
        // and the name goes by eventName or otaName.
        if (isEvent)
            document["content-analytics-id"].update(
                {{"iteration", 1}, {"eventName", path[1]}, {"packageInstanceUuid", path[1]}});
        else document["content-analytics-id"].update({{"iteration", "1"}, {"otaName", path[1]}});
        // Comes last, so what the offer itself says wins over the defaults above.
        document.update(offer["document"]);
        return {200, document, {}, TextOf(offer, "content-type")};
    }
    Json events = Json::array(), overTheAir = Json::array();
    for (const auto& [id, offer] : offers.items()) {
        const std::string place = "/contentengine/" + id;
        const std::string start = TextOf(offer, "start-at"), end = TextOf(offer, "end-at");
        // Without dates an offer runs from 2020 to 2099, so it is on now.
        Json reference{{"start-at", start.empty() ? "2020-01-01T00:00:00Z" : start},
                       {"end-at", end.empty() ? "2099-01-01T00:00:00Z" : end},
                       {"links", Json::array({Link("self", place), Link("content", place)})}};
        // Events have a third link, to their id with /player behind it; that is the path with
        // three segments which is answered near the top.
        if (offer["kind"] == "event") {
            reference["content-analytics-id"] = id;
            reference["links"].push_back(Link("player-data", place + "/player"));
        }
        (offer["kind"] == "event" ? events : overTheAir).push_back(reference);
    }
    return {
        200,
        {{"live-ops",
          {{"game-events", events}, {"ota", overTheAir}, {"announcements", Json::array()}, {"shops", Json::array()}}}},
        {},
        ""};
}

StubAnswer StubPlayers::Content(const Segments& path, const StubRequest& request) {
    // updated-at is the time of the last SetContent, so a client can see that the files have
    // changed.
    Json manifest{{"updated-at", filesUpdatedAt}, {"game-code", "kz"}, {"uuid", "all-content"}, {"version-name", "1"}};
    // Three segments ask for the manifest with all its files; other paths get the list of
    // versions, which holds just the one asked for.
    if (path.size() == 3) {
        Json list = Json::array();
        for (const Json& file : files) {
            Json entry{{"device-type", Json::array()},
                       {"language", Json::array()},
                       {"content-scale", Json::array()},
                       {"game-code", "kz"},
                       {"uuid", "file"},
                       {"processed", true}};
            // What the file's own entry says replaces the defaults, which only fill the gaps.
            entry.update(file);
            list.push_back(std::move(entry));
        }
        manifest["dlc-list"] = std::move(list);
        manifest["all-files-processed"] = true;
        return {200, {{"versioned-manifest", manifest}}, {}, ""};
    }
    // Any version is there.
    manifest["version-name"] = UrlUtils::UrlDecode(request.query.substr(request.query.find('=') + 1));
    return {200, {{"versioned-manifests", Json::array({manifest})}}, {}, ""};
}

StubAnswer StubPlayers::Inventory(Json& player, const Segments& path, const StubRequest& request) {
    Json& inventory = player["inventory"];
    if (path.size() == 2)
        return {200,
                {{"items", definitions},
                 {"links",
                  Json::array({Link("items", request.path + "/items"), Link("version", request.path + "/version")})}},
                {},
                ""};
    if (path[2] == "version") return {200, {{"version", inventory["version"]}}, {}, ""};
    if (request.method == "PATCH") {
        // A change must bring exactly the next version: with 4 kept, 5 is taken, while 4 or 6 gets
        // a 409. So a client that worked on an outdated inventory can't overwrite a newer one.
        if (request.body["version"] != inventory["version"].get<int>() + 1) return Refusal(409);
        // The body becomes the inventory as a whole; what it leaves out is gone.
        inventory = request.body;
    }
    return {200, inventory, {}, ""};
}

StubAnswer StubPlayers::State(Json& player, const StubRequest& request) {
    // 404 tells the client that this player has never saved.
    if (request.method == "GET" && !player.contains("state")) return Refusal(404);
    if (request.method == "PUT") {
        const std::string known = player.contains("etag") ? player["etag"].get<std::string>() : "";
        const std::string expected = HeaderOf(request, "if-match");
        // The header carries the tag in quotes, the kept one has none. A save based on an older
        // tag gets 412, so two devices don't overwrite each other unnoticed.
        if (!expected.empty() && expected != "\"" + known + "\"") return Refusal(412);
        // The star means: only if nothing is saved yet. A PUT with neither header is taken without
        // a check.
        if (HeaderOf(request, "if-none-match") == "*" && !known.empty()) return Refusal(412);
        player["state"] = request.body["data"];
        // Each save gets a new tag, even with the same data, so a tag stands for one save and not
        // for its content.
        player["etag"] = NewId("tag");
        player["last_modified"] = Now();
    }
    StubAnswer answer{200, {{"data", player["state"]}, {"last_modified", player["last_modified"]}}, {}, ""};
    // givesNoTags leaves the tag out after a PUT but not on a GET; knowsNoTags leaves it out of
    // both. The checks above go on either way.
    if (!lies.knowsNoTags && (request.method == "GET" || !lies.givesNoTags))
        answer.headers["ETag"] = "\"" + player["etag"].get<std::string>() + "\"";
    return answer;
}

StubAnswer StubPlayers::Profile(const std::string& id, const StubRequest& request) {
    const auto owner = players.find(id);
    if (owner == players.end()) return Refusal(404);
    if (request.method == "PUT") (*owner)["profile"] = request.body["data"];
    if (request.method == "DELETE") owner->erase("profile");
    // PUT and DELETE end here with the time of the change; deleting a profile that isn't there is
    // no error.
    if (request.method != "GET") return {200, {{"updated-at", std::time(nullptr)}}, {}, "application/json"};
    if (!owner->contains("profile")) return Refusal(404);
    return {200, {{"data", (*owner)["profile"]}, {"flagged", false}, {"updated_at", std::time(nullptr)}}, {}, ""};
}

StubAnswer StubPlayers::Consents(Json& player, const Segments& path, const StubRequest& request) {
    if (path[2] == "secret") return {200, {{"secret", "stub-secret"}, {"links", Json::array()}}, {}, ""};
    Json& consents = player["consents"];
    // Four segments bring the player's answer about one service. It is kept as it came, under the
    // name in the path, and the list below reads it from there.
    if (path.size() == 4) {
        consents[path[3]] = request.body;
        return {200, Json::object(), {}, "application/json"};
    }
    // One address serves two questions, and the accept header decides: without consent-list in it,
    // only the page's address is sent.
    if (HeaderOf(request, "accept").find("consent-list") == std::string::npos)
        return {200, {{"consent_url", m_api + "/consent"}, {"consent_timestamp", Now()}}, {}, ""};
    Json list = Json::array();
    // All four are listed, answered or not, so that the client learns what it still has to ask.
    for (const char* service : {"targeted-sales", "terms-of-service", "targeted-ads", "push-notifications"}) {
        const auto answer = consents.find(service);
        const bool isKnown = answer != consents.end();
        // Numbers and truth values come in but text goes out: a timestamp 1700000000 is sent as
        // "1700000000", true as "true". Without an answer it is version "1", time "0" and null for
        // the consent, which differs from a refusal.
        list.push_back(
            {{"service", service},
             {"consent-version", isKnown ? (*answer)["consent-version"] : Json("1")},
             {"timestamp",
              isKnown ? Json(std::to_string((*answer)["consent-timestamp"].get<std::int64_t>())) : Json("0")},
             {"consent-given", !isKnown ? Json(nullptr) : Json((*answer)["consent-given"] == true ? "true" : "false")},
             {"links", Json::array()}});
    }
    return {200, {{"required-consents", list}}, {}, ""};
}

StubAnswer StubPlayers::SocialLink(Json& player, const std::string& network, const StubRequest& request) {
    if (request.method == "DELETE") {
        player["social"].erase(network);
        return {204, {}, {}, ""};
    }
    const std::string account = AccountOf(request.body);
    for (auto& [id, other] : players.items()) {
        // An account belongs to one player at most. Linking one's own again passes, as the player
        // himself is left out of the search.
        if (other["id"] != player["id"] && TextOf(other["social"], network.c_str()) == account) return Refusal(422);
    }
    player["social"][network] = account;
    return {200, Json::object(), {}, ""};
}

// --- other players

StubAnswer StubPlayers::Scores(Json& player, const Segments& path, const StubRequest& request) {
    // The player's own scores are kept and returned as they came; before the first PUT the list is
    // empty. Leaderboards also has two segments and so must be excluded here.
    if (path.size() == 2 && path[1] != "leaderboards") {
        if (request.method == "PUT") player["scores"] = request.body;
        return {200, player.contains("scores") ? player["scores"] : Json{{"scores", Json::array()}}, {}, ""};
    }
    if (path[1] == "clan-ranks") {
        // The clan is taken from the end of the path and is first, whatever its id.
        if (path[2] == "flushing")
            return {200,
                    {{"leaderboard-flush-time", Now()},
                     {"leaderboard-id", "clans"},
                     {"links", Json::array()},
                     {"clan-rank", {{"clan", path.back()}, {"rank", 1}}}},
                    {},
                    ""};
        // Leads the client on to another address under clan-ranks, which the answer below then
        // serves with empty lists.
        if (path.back() == "leaderboards")
            return {
                200,
                {{"data", {{"global", m_api + "/player-scores/clan-ranks/global"}}}, {"leaderboardFlushTime", Now()}},
                {},
                ""};
        return {
            200,
            {{"scores", Json::array()}, {"links", Json::array()}, {"ordering", Json::array()}, {"scoreType", "stars"}},
            {},
            ""};
    }
    if (path.size() == 2) return {200, {{"leaderboards", {{{"id", "stars"}, {"game_code", "kz"}}}}}, {}, ""};
    // Accepted, but not kept: the ranks below don't depend on it.
    if (request.method == "POST") return {204, {}, {}, ""};
    if (path[2] == "flushing")
        return {
            200, {{"leaderboard-flush-time", Now()}, {"player-rank", {{"player", player["id"]}, {"rank", 1}}}}, {}, ""};
    if (path.size() == 3)
        return {200,
                {{"start_at", "2020-01-01T00:00:00Z"}, {"end_at", "2099-01-01T00:00:00Z"}, {"links", Json::array()}},
                {},
                ""};
    // Everybody known gets a place in the order in which the players are stored, with score 0. The
    // rank is the length of the list so far plus one, so it counts 1, 2, 3; currentPlayer marks
    // the one who asks.
    Json ranks = Json::array();
    for (auto& [id, other] : players.items())
        ranks.push_back({{"player", id},
                         {"rank", ranks.size() + 1},
                         {"rankedScore", 0},
                         {"currentPlayer", Json(id) == player["id"]}});
    return {200, {{"scores", ranks}, {"links", Json::array()}}, {}, ""};
}

StubAnswer StubPlayers::League(Json& player, const Segments& path, const StubRequest& request) {
    // Joining only notes the league with the player. That note decides below whether he has a
    // rank.
    if (request.method == "PUT") {
        player["league"] = path[1];
        return {204, {}, {}, ""};
    }
    // Starts at the moment of asking and ends in 2099, so the league is running whenever one
    // looks.
    if (path.size() == 2)
        return {200, {{"startAt", Now()}, {"endAt", "2099-01-01T00:00:00Z"}, {"links", Json::array()}}, {}, ""};
    Json team{{"links", Json::array()}};
    if (player.contains("league")) team["playerRank"] = 1;
    return {200, team, {}, ""};
}

StubAnswer StubPlayers::Giveaway(Json& player, const Segments& path, const StubRequest& request) {
    // Looking it up creates the entry as null, so null means not registered, both for the question
    // and for the registration.
    Json& registration = player["giveaways"][path.back()];
    if (request.method == "GET") return registration.is_null() ? Refusal(404) : StubAnswer{204, {}, {}, ""};
    // Registering twice gives 2001, an address without an @ gives 2002. A refused one leaves the
    // entry null, so the player may try again.
    if (!registration.is_null()) return Refusal(422, 2001);
    if (TextOf(request.body, "email").find('@') == std::string::npos) return Refusal(422, 2002);
    registration = request.body;
    return {204, {}, {}, ""};
}

StubAnswer StubPlayers::Clans(Json& player, const Segments& path, const StubRequest& request) {
    const std::string me = player["id"];
    // The id joins clan and player with a dot, as in c1.p2. The path of an assignment is taken
    // apart at the first dot again, so a clan's id must not contain one.
    const auto assignmentOf = [&](const std::string& clan, const std::string& who) {
        return Json{{"id", clan + "." + who},
                    {"clan", clan},
                    {"player", who},
                    {"type", "clan-assignments"},
                    {"is-owner", clans[clan]["data"]["owner"] == who}};
    };
    if (path.size() == 1 && request.method == "POST") {
        const std::string id = NewId("clan");
        // The founder is the first member and the owner. Id and owner are written after the body
        // was stored, so they replace what a client may have sent under these names.
        clans[id] = {{"data", request.body}, {"members", {me}}, {"requests", Json::object()}, {"gifts", Json::array()}};
        clans[id]["data"]["id"] = id;
        clans[id]["data"]["owner"] = me;
        return {201, {{"data", clans[id]["data"]}}, {}, ""};
    }
    // The words recommend, assignments and requests are checked before the second segment is taken
    // for a clan's id; behind that lookup they would end in a 404.
    if (path.size() == 1 || path[1] == "recommend") {
        Json list = Json::array();
        for (auto& [id, clan] : clans.items()) list.push_back({{"data", clan["data"]}});
        return {200, {{"data", list}}, {}, ""};
    }
    if (path[1] == "assignments" && path.size() == 3) {
        for (auto& [id, clan] : clans.items()) {
            const Json& members = clan["members"];
            // The first clan that has him as a member is the answer; no clan at all is a 404.
            if (std::find(members.begin(), members.end(), Json(path[2])) != members.end())
                return {200, {{"data", assignmentOf(id, path[2])}}, {}, ""};
        }
        return Refusal(404);
    }
    // Requests are kept with the clans, so finding those of one player means going through all of
    // them.
    if (path[1] == "requests" && path.size() == 3) {
        Json list = Json::array();
        for (auto& [id, clan] : clans.items())
            for (const Json& wish : clan["requests"])
                if (wish["requester"] == path[2]) list.push_back(wish);
        return {200, {{"data", list}}, {}, ""};
    }
    const auto found = clans.find(path[1]);
    if (found == clans.end()) return Refusal(404);
    Json& clan = *found;
    if (path.size() == 2) {
        if (request.method == "PATCH") {
            // null stands for unchanged, so a member can be replaced but not cleared this way.
            for (auto& [name, value] : request.body.items())
                if (!value.is_null()) clan["data"][name] = value;
        }
        return {200, {{"data", clan["data"]}}, {}, ""};
    }
    const std::string& what = path[2];
    Json& members = clan["members"];
    const auto remove = [&members](const std::string& who) {
        members.erase(std::remove(members.begin(), members.end(), Json(who)), members.end());
    };
    if (what == "join") {
        // Removing him first keeps a member who joins again from being listed twice.
        remove(me);
        members.push_back(me);
        return {200, {{"data", assignmentOf(path[1], me)}}, {}, ""};
    }
    if (what == "leave") {
        remove(me);
        return {204, {}, {}, ""};
    }
    if (what == "assignments") {
        if (path.size() == 3) {
            Json list = Json::array();
            for (const Json& member : members) list.push_back(assignmentOf(path[1], member));
            return {200, {{"data", list}}, {}, ""};
        }
        // From c1.p2 this leaves p2. Without a dot, find gives npos, and adding 1 makes that 0, so
        // the whole segment counts as the player.
        const std::string who = path[3].substr(path[3].find('.') + 1);
        if (path.size() == 4) return {200, {{"data", assignmentOf(path[1], who)}}, {}, ""};
        if (path[4] == "kick") remove(who);
        // There is one owner, so naming another takes the place from the last; is-owner in the
        // assignments follows from it.
        if (path[4] == "promote") clan["data"]["owner"] = who;
        return {204, {}, {}, ""};
    }
    if (what == "request-to-join") {
        const std::string id = NewId("request");
        // Kept by id, so the calls under requests can find, accept or decline it. He isn't a
        // member until then.
        clan["requests"][id] = {{"id", id}, {"clan", path[1]}, {"requester", me}, {"type", "clan-requests"}};
        return {200, {{"data", clan["requests"][id]}}, {}, ""};
    }
    if (what == "requests") {
        if (path.size() == 3) {
            Json list = Json::array();
            for (const auto& [id, wish] : clan["requests"].items()) list.push_back(wish);
            return {200, {{"data", list}}, {}, ""};
        }
        if (!clan["requests"].contains(path[3])) return Refusal(404);
        // A copy, because the entry is erased below while the requester is still needed.
        const Json wish = clan["requests"][path[3]];
        if (path.size() == 4) return {200, {{"data", wish}}, {}, ""};
        // The request is used up either way. Any word but decline in the fifth segment accepts it.
        clan["requests"].erase(path[3]);
        if (path[4] == "decline") return {204, {}, {}, ""};
        members.push_back(wish["requester"]);
        return {200, {{"data", assignmentOf(path[1], wish["requester"])}}, {}, ""};
    }
    if (what == "gift-requests") {
        // Longer paths, which concern a single gift request, are accepted without any change.
        if (path.size() > 3) return {204, {}, {}, ""};
        if (request.method == "POST") {
            // The client sends gift_data with an underscore, but it is kept and returned as
            // gift-data with a hyphen.
            const Json& wanted = request.body["data"]["attributes"];
            clan["gifts"].push_back(
                {{"id", NewId("gift")},
                 {"type", "gift-requests"},
                 {"attributes", {{"clan-id", path[1]}, {"player-id", me}, {"gift-data", wanted["gift_data"]}}}});
            return {200, {{"data", clan["gifts"].back()}}, {}, ""};
        }
        return {200, {{"data", clan["gifts"]}}, {}, ""};
    }
    return Refusal(404);
}

StubAnswer StubPlayers::Gifts(Json& player, const Segments& path, const StubRequest& request) {
    Json& gifts = player["gifts"];
    // A player who never got a gift has none stored; the list makes the answer [] instead of null.
    if (!gifts.is_array()) gifts = Json::array();
    if (request.method == "POST") {
        Json created = Json::array(), missing = Json::array();
        for (const Json& recipient : request.body["recipients"]) {
            const auto other = players.find(recipient.get<std::string>());
            // Unknown recipients don't stop the rest: they are listed under not-found, and the
            // answer is still a 200.
            if (other == players.end()) {
                missing.push_back(recipient);
                continue;
            }
            // The gift goes into the recipient's record, where his own GET finds it; the sender
            // only learns the id.
            const std::string id = NewId("gift");
            (*other)["gifts"].push_back({{"id", id},
                                         {"collected", false},
                                         {"sender", {{"id", player["id"]}}},
                                         {"gift_data", request.body["payload"]}});
            created.push_back({{"id", id}, {"player-id", recipient}, {"collected", false}});
        }
        return {200, {{"not-found", missing}, {"gifts", created}}, {}, ""};
    }
    // Deleting takes the gift out of the player's own list for good, so a second time gives 404.
    if (request.method == "DELETE") {
        const auto gift =
            std::find_if(gifts.begin(), gifts.end(), [&](const Json& each) { return each["id"] == path.back(); });
        if (gift == gifts.end()) return Refusal(404);
        gifts.erase(gift);
        return {200, Json::object(), {}, ""};
    }
    return {200, {{"assigned", gifts}}, {}, ""};
}

}  // namespace Velmora
