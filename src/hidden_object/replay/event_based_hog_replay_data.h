#pragma once

#include <string>

#include "engine/base/ordered_map.h"
#include "engine/graphics/sprite.h"

namespace Velmora::HiddenObject {

// What an event brings for one of its scenes, which the story's files don't know.
struct EventBasedHOGReplayData {
    std::string LevelID;
    engine::SpriteRef Thumbnail;
    std::string CaseNameLocKey;
};

// Events tell here how their scenes look in the replay list.
class EventBasedHOGReplayDataProvider {
public:
    void RegisterEventHOGReplay(const std::string& levelId, engine::SpriteRef thumbnail, std::string caseNameLocKey) {
        m_replayData[levelId] = {levelId, std::move(thumbnail), std::move(caseNameLocKey)};
    }
    // None for scenes of the story.
    const EventBasedHOGReplayData* TryGetEventBasedHOGReplayData(const std::string& levelId) const {
        return m_replayData.Find(levelId);
    }

private:
    engine::OrderedMap<std::string, EventBasedHOGReplayData> m_replayData;
};

}  // namespace Velmora::HiddenObject
