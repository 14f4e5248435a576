#pragma once

#include <string>
#include <vector>

#include "core/finder/object_position_provider.h"

namespace Velmora::HiddenObject {

// Lets tutorials and tests point at things in the picture: "Objects=brass_key:trunk" names them.
class HOGObjectPositionProvider : public ObjectPositionProvider {
public:
    using ObjectPositionProvider::ObjectPositionProvider;
    void ParseParameters(const StringDictionary& parameters) override;

protected:
    std::vector<RectDefinition> GetViewportRectsForObject(engine::Object& object,
                                                          const engine::Camera& camera) const override;
    bool CanHandleSceneObject(const engine::Object& object) const override;

private:
    std::vector<std::string> m_objectNames;
};

}  // namespace Velmora::HiddenObject
