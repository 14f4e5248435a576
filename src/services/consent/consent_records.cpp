/*
 * Keeps the answers in a store on the device, as one map from category to answer. Answer and Note
 * both go through Change, which edits a copy of the map and writes it back only if it differs.
 * Readers get the stored map itself from Consents, or a copy of one entry from Get.
 */
#include "services/consent/consent_records.h"

#include "engine/base/frame_time.h"

namespace Velmora {

ConsentRecords::ConsentRecords(engine::Preferences& preferences) {
    m_stores.RegisterDeviceStorage<ConsentDataStore>();
    for (const char* category : ConsentCategory::ALL) {
        const std::string key = std::string("consent.") + category;
        if (!preferences.Has(key)) continue;
        if (!Consents() || Get(category).ConsentTimestamp == 0)
            Note(category, static_cast<ConsentType>(preferences.GetInt(key)));
        preferences.Delete(key);
    }
}

void ConsentRecords::Answer(const std::string& category, ConsentType answer) {
    Note(category, answer);
    // Raised after the saving, so listeners already read the new answer. Note on its own raises
    // nothing.
    OnAnswered.Raise(category);
}

void ConsentRecords::Note(const std::string& category, ConsentType answer) {
    Change([&](ConsentMap& consents) {
        consents[category].ConsentType = answer;
        consents[category].SavedOffline = true;
        // One time holds for the whole list.
        for (auto& [name, consent] : consents) consent.ConsentTimestamp = Now();
    });
}

const std::optional<ConsentMap>& ConsentRecords::Consents() const {
    return m_stores.Get<ConsentDataStore>().PlayerConsents();
}

// A category without an entry gives the defaults: Unset, time 0 and version "unset".
ConsentTypeData ConsentRecords::Get(const std::string& category) const {
    const ConsentTypeData* consent = Consents() ? Consents()->Find(category) : nullptr;
    return consent ? *consent : ConsentTypeData();
}

void ConsentRecords::Change(const std::function<void(ConsentMap&)>& change) {
    ConsentMap consents = Consents().value_or(ConsentMap());
    // Gives the function an entry for every category. A first answer to "targeted-ads" thus saves
    // four entries, three of them Unset.
    for (const char* category : ConsentCategory::ALL) consents.emplace(category);
    change(consents);
    // The same answer noted twice within one second changes nothing and isn't written again.
    if (Consents() == consents) return;
    m_stores.Get<ConsentDataStore>().SetPlayerConsents(std::move(consents));
    m_stores.Commit<ConsentDataStore>();
}

std::uint64_t ConsentRecords::Now() const {
    if (m_now) return m_now();
    return static_cast<std::uint64_t>(std::chrono::system_clock::to_time_t(engine::Time::UtcNow()));
}

void ConsentRecords::Delete() {
    m_stores.Delete<ConsentDataStore>();
    // Consents and Change fetch the store without checking for it, so one has to be registered
    // again.
    m_stores.RegisterDeviceStorage<ConsentDataStore>();
}

}  // namespace Velmora
