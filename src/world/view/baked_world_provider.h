#pragma once

#include <string>

#include "engine/base/ordered_map.h"
#include "world/view/world_entity_view.h"

namespace Velmora {

// The part of the world that is always there. Some places may have their look built in already, so that it need not be
// made when the world is entered.
class BakedWorldProvider : public engine::Component {
public:
    // None when there is no such place here.
    WorldEntityView* TryGetEntity(const std::string& entityID) const {
        const auto* found = m_worldEntityMap.Find(entityID);
        return found ? found->Get() : nullptr;
    }

private:
    engine::OrderedMap<std::string, engine::Ref<WorldEntityView>> m_worldEntityMap;
    DESCRIBE(BakedWorldProvider, (engine::Component), m_worldEntityMap)
};

}  // namespace Velmora
