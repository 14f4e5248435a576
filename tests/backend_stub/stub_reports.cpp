/*
 * Answers the report batches that a game sends: reports of a new batch are kept and, if a show
 * function is given, turned into one line of text each. A repeated batch gets the same 200.
 */
#include "stub_reports.h"

#include <fmt/format.h>

#include "engine/base/json_mapping.h"

namespace Velmora {

StubAnswer StubReports::Take(const StubRequest& request, const Show& show) {
    // The path is part of the key, so one batch name on two paths counts twice.
    const bool isNew = m_batches.insert(request.path + request.body.at("batch").get<std::string>()).second;
    if (!isNew) return {200, engine::JsonValue::object(), {}, ""};
    for (const engine::JsonValue& report : request.body.at("reports")) {
        m_reports.push_back(report);
        if (!show) continue;
        std::string text = "    " + report.value("event", std::string());
        const auto& told = report.contains("properties") ? report["properties"] : report;
        for (const auto& [name, value] : told.items()) text += fmt::format("  {}={}", name, engine::FormatJson(value));
        show(text);
    }
    return {200, engine::JsonValue::object(), {}, ""};
}

}  // namespace Velmora
