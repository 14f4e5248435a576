#pragma once

#include <memory>
#include <string>

#include "engine/base/container.h"
#include "engine/base/resources.h"

namespace Velmora {

// Lets services ask for a record that designers fill by its class: `Board(GridViewSettings& settings)`.
template <class Record>
void BindRecord(engine::Container& container, const std::string& path) {
    container.Single<Record>(
        [path](engine::Container&) { return std::make_unique<Record>(*engine::Resources::Record<Record>(path)); });
}

}  // namespace Velmora
