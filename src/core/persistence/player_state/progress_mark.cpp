#include "core/persistence/player_state/progress_mark.h"

#include <fmt/format.h>

#include "core/persistence/serialization/saved_models.h"

namespace Velmora {

namespace {

// Models that this build doesn't know count, whatever they hold. Others only come into the save when somebody asks for
// them, and say nothing while they are as new.
bool IsProgress(const std::string& name, const engine::JsonValue& model) {
    const SavedModels::Serializer* serializer = SavedModels::Find(name);
    if (!serializer) return true;
    return serializer->savedAs == SavedAs::Progress && serializer->getSerializableObject(*serializer->make()) != model;
}

// The same in every build, unlike std::hash.
std::uint64_t Hash(std::string_view text) {
    std::uint64_t hash = 0xcbf29ce484222325;
    for (const char letter : text) hash = (hash ^ static_cast<unsigned char>(letter)) * 0x100000001b3;
    return hash;
}

}  // namespace

ProgressMark ProgressMark::Of(const PlayerDataObj& save) {
    std::uint64_t sum = 0;  // the same in whatever order the models stand
    for (const auto& [name, model] : save.m_typesDictionary) {
        if (IsProgress(name, model)) sum += Hash(name + engine::FormatJson(model));
    }
    return {fmt::format("{:016x}", sum), save.SaveNumber()};
}

}  // namespace Velmora
