/*
 * Turns the fake's request into the one the in-memory players take, and their answer back into a
 * Reply. Header names are lowered on the way in, so the lookup of "accept" works however the
 * sender wrote it.
 */
#pragma once

#include <boost/algorithm/string/case_conv.hpp>

#include "engine/net/uri.h"
#include "fake_backend.h"
#include "backend_stub/stub_players.h"

namespace Velmora {

// Lets players who are only kept in memory answer a request, without a network.
inline FakeBackend::Reply Ask(StubPlayers& players, const HttpRequestTemplate& request) {
    const auto uri = engine::Uri::Parse(request.Url);
    StubRequest asked{request.Method, uri.path, uri.query, {}, {}};
    for (const auto& [name, value] : request.Headers) asked.headers[boost::algorithm::to_lower_copy(name)] = value;
    if (request.Body && !request.Body->empty()) asked.body = engine::ParseJson(*request.Body, request.Url);
    const StubAnswer answer = players.Answer(asked);
    // An answer that names no type gets the one the request accepts. Without that header the type
    // stays empty, and the fake then adds no Content-Type.
    const std::string type = answer.contentType.empty() ? asked.headers["accept"] : answer.contentType;
    return {.status = answer.status,
            .body = answer.body.is_null() ? "" : engine::FormatJson(answer.body),
            .contentType = type,
            .headers = {answer.headers.begin(), answer.headers.end()}};
}

}  // namespace Velmora
