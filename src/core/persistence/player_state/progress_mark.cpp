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

// Other services keep records in the save that may have been made by looking at them.
bool HoldsAnything(const engine::JsonValue& block) {
    return block.is_structured() ? std::any_of(block.begin(), block.end(), HoldsAnything) : !block.is_null();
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
    for (const auto& [name, block] : save.internalData) {
        if (name != PlayerDataObj::k_saveNumber && HoldsAnything(block)) sum += Hash(name + engine::FormatJson(block));
    }
    return {fmt::format("{:016x}", sum), save.SaveNumber()};
}

}  // namespace Velmora
