/*
 * Makes a sender the first time a name is asked for and hands out the same one afterwards. With an
 * address, a new sender also gets a first envelope and is hooked to the work done at closing.
 * SetKey goes through Get too, so it may come before any other use of the name.
 */
#include "analytics/reports/sending/report_senders.h"

#include <random>

#include "core/utils/build_info.h"
#include "engine/app/last_work.h"

namespace Velmora {

ReportSender& ReportSenders::Get(const std::string& name) {
    const auto [entry, isNew] = m_senders.try_emplace(name, m_address, name);
    ReportSender& sender = entry->second;
    if (!isNew || m_address.empty()) return sender;
    // SetKey calls Get again for this name. The entry is already in the map, so the inner call
    // returns at once instead of recursing.
    SetKey(name, "");
    engine::LastWork::AskingEvent().Add(&sender, [&sender](std::vector<engine::Task<>>& work) {
        if (sender.IsOpen()) work.push_back(sender.Send());
    });
    return sender;
}

void ReportSenders::SetKey(const std::string& name, const std::string& key) {
    Get(name).SetEnvelope({{"key", key}, {"device", Device()}, {"version", BuildManager::Data().ApplicationVersion}});
}

// Tells the reports of one device from those of others; by itself it says nothing about the player.
std::string ReportSenders::Device() {
    constexpr const char* k_device = "reportDevice";
    if (!m_preferences.Has(k_device)) {
        std::random_device random;
        // Each draw is padded to eight digits: 0x1f and 0x2 give "0000001f00000002".
        m_preferences.SetText(k_device, fmt::format("{:08x}{:08x}", random(), random()));
    }
    return m_preferences.GetText(k_device);
}

void ReportSenders::Update() {
    for (auto& [name, sender] : m_senders) sender.Update();
}

}  // namespace Velmora
