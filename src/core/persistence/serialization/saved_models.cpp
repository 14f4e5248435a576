/*
 * Holds one table from a model's saved name to the functions that make, write and read it, filled
 * by registrations and searched on saving and loading.
 */
#include "core/persistence/serialization/saved_models.h"

namespace Velmora {

namespace {

std::map<std::string, SavedModels::Serializer, std::less<>>& Registered() {
    // Built on first use, because registrations run during static initialisation, whose order
    // between source files isn't fixed.
    static std::map<std::string, SavedModels::Serializer, std::less<>> serializers;
    return serializers;
}

}  // namespace

bool SavedModels::Register(const std::string& savedName, Serializer serializer) {
    return Registered().emplace(savedName, std::move(serializer)).second;
}

const std::map<std::string, SavedModels::Serializer, std::less<>>& SavedModels::All() { return Registered(); }

const SavedModels::Serializer* SavedModels::Find(std::string_view savedName) {
    const auto found = Registered().find(savedName);
    return found == Registered().end() ? nullptr : &found->second;
}

}  // namespace Velmora
