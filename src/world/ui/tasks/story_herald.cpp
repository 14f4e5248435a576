/*
 * Plays a banner from start to end in one coroutine. Play instantiates the template for the kind
 * under the popup manager's object, fills in its texts, waits for the animation and destroys it,
 * so whoever awaits it goes on when the banner is gone.
 */
#include "world/ui/tasks/story_herald.h"

#include "engine/scene/scene.h"

namespace Velmora {

REGISTER_COMPONENT(StoryHerald);

namespace {

const char* TemplateOf(StoryHerald::Kind kind) {
    switch (kind) {
        case StoryHerald::Kind::ChapterComplete: return "Prefabs/UI/WorldBuilder/ChapterCompleteHerald";
        case StoryHerald::Kind::EpisodeComplete: return "Prefabs/UI/WorldBuilder/EpisodeCompleteHerald";
        default: return "Prefabs/UI/WorldBuilder/EpisodeIntroHerald";
    }
}

}  // namespace

engine::Routine StoryHerald::Play(Kind kind, std::string text, std::string name) {
    engine::Object& layer = engine::Scenes::Active().GetContainer().Get<PopupManager>().GetObject();
    const engine::Ref<StoryHerald> herald = engine::Instantiate<StoryHerald>(TemplateOf(kind), &layer);
    if (!herald) co_return;
    herald->Init();
    herald->SetText(text);
    if (herald->m_nameText) herald->m_nameText->SetText(name);
    co_await herald->PlayHeraldRoutine();
    // The banner may have been destroyed during the wait, so the reference is tested again.
    if (herald) herald->GetObject().Destroy();
}

}  // namespace Velmora
