#pragma once

#include "core/audio/audio_dispatcher.h"
#include "engine/animation/clip_player.h"
#include "match3/flow/level_complete_popup.h"

namespace Velmora::MatchThree {

// A won level sounds soft when the rewards come. Then Vadi claps, if she is the friend who stands there, until she has
// done so a few times or the player goes on. Her clips play the sound of each clap.
class VadiClappingSfxController : public engine::Component {
protected:
    void OnStart() override;

private:
    void Clap();

    std::string m_introSoundEventName;
    engine::Ref<engine::ClipPlayer> m_friend;
    engine::OrderedMap<std::string, std::shared_ptr<const engine::Clip>> m_clappingAnimations;  // by the picture of her
    engine::ClipHandle m_clapping;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    DESCRIBE(VadiClappingSfxController, (engine::Component), m_introSoundEventName, m_friend, m_clappingAnimations)
};

}  // namespace Velmora::MatchThree
