#pragma once

#include <optional>
#include <string>

#include "backend/transport/service_base.h"
#include "engine/base/event.h"

namespace Velmora {

// Fetches named blocks of settings that somebody keeps at the backend.
class GMClientSettingsService : public ServiceBase {
public:
    using ServiceBase::ServiceBase;

    // None when there is no such block or no way to ask. Throws engine::DataError when the block doesn't fit.
    template <class T>
    engine::Task<std::optional<T>> Get(std::string settingsId) {
        const auto fetching = Fetch(std::move(settingsId));
        const std::optional<engine::JsonValue> data = co_await fetching;
        if (!data) co_return std::nullopt;
        co_return Json::Deserialize<T>(*data, "the client settings");
    }
    template <class T>
    engine::Task<std::optional<T>> Get(const std::string& settingsId, int version) {
        return Get<T>(fmt::format("{0}?version={1}", settingsId, version));
    }

    engine::Event<bool, bool> OnGet;  // was there an error, was it that there is no such block

private:
    engine::Task<std::optional<engine::JsonValue>> Fetch(std::string settingsId);
};

}  // namespace Velmora
