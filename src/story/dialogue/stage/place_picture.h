#pragma once

#include <string>

#include "engine/base/ordered_map.h"
#include "engine/scene/component.h"

namespace Velmora::DialogueSystem {

// What the story's world looks like at the moment. There is none where dialogues are only tried.
class IWorldLooks {
public:
    virtual ~IWorldLooks() = default;
    // "STOVE_TILED" at the place "STOVE"; empty for places that the world doesn't have.
    virtual std::string GetCurrentResourceID(const std::string& nodeID) const = 0;
    // "Day" or "Night".
    virtual const std::string& GetAmbience() const = 0;
};

// Lets a picture in a dialogue or a film agree with the world: it shows the stove that the player has chosen, and the
// night while it is night. Each background in DIALOGUES/BACKGROUNDS has some.
class PlacePicture : public engine::Component {
protected:
    void OnCreated() override;

private:
    const std::string* FindPicture() const;

    std::string m_place;  // empty: the time of day
    // What the world shows -> the picture, or none where nothing is to be seen. The first stands for all others, too.
    engine::OrderedMap<std::string, std::string> m_looks;
    engine::Inject<IWorldLooks> m_world;
    DESCRIBE(PlacePicture, (engine::Component), m_place, m_looks)
};

}  // namespace Velmora::DialogueSystem
