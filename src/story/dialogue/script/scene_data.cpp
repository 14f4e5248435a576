/*
 * Defines the special members of SceneData where IDialogueCommand is a complete type, which the
 * unique_ptrs need to delete their commands.
 */
#include "story/dialogue/script/scene_data.h"

#include "story/dialogue/commands/dialogue_command.h"

namespace Velmora::DialogueSystem {

SceneData::SceneData() = default;
SceneData::SceneData(SceneData&&) noexcept = default;
SceneData& SceneData::operator=(SceneData&&) noexcept = default;
SceneData::~SceneData() = default;

}  // namespace Velmora::DialogueSystem
