/*
 * Gathers notes from JSON readers in one list for the whole process, guarded by a mutex and filled
 * only while a flag is up that the object's constructor raises and its destructor lowers.
 */
#include "engine/base/passed_over.h"

#include <atomic>
#include <mutex>

#include <fmt/format.h>

#include "engine/base/json_mapping.h"

namespace engine {

namespace {

std::atomic<bool> s_isKept = false;
std::mutex s_placesMutex;
std::vector<std::string> s_places;

}  // namespace

PassedOver::PassedOver() { s_isKept = true; }

PassedOver::~PassedOver() {
    s_isKept = false;
    const std::lock_guard guard(s_placesMutex);
    s_places.clear();
}

std::vector<std::string> PassedOver::Places() const {
    const std::lock_guard guard(s_placesMutex);
    return s_places;
}

void PassedOver::Note(const JsonReader& reader, const TypeInfo& type) {
    // Spares readers the lock and the formatting when nobody collects.
    if (!s_isKept) return;
    const std::lock_guard guard(s_placesMutex);
    s_places.push_back(fmt::format("{}: {} has no field of this name", reader.Place(), type.ShortName()));
}

}  // namespace engine
