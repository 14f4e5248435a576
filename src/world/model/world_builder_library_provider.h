#pragma once

#include "world/model/choice_selection_information.h"
#include "world/model/world_choices.h"
#include "world/model/world_resources.h"

namespace Velmora {

class IWorldContent;

// All that data says about the world's choices: eight files, read once when somebody first asks, and never changed.
// What a file gets wrong is named in the log; the rest of it stands.
class WorldBuilderLibraryProvider {
public:
    static constexpr const char* k_resourceDataLibraryVirtualFile = "WORLD/WorldBuilderResourceLibraryGame.bytes";
    static constexpr const char* k_resourceDataLibraryJSONVirtualFile = "WORLD/WorldBuilderResourceLibrary.json";
    static constexpr const char* k_nodeOptionLibraryVirtualFile = "WORLD/WorldBuilderNodeOptionLibrary.json";
    static constexpr const char* k_optionLibraryVirtualFile = "WORLD/WorldBuilderOptionLibrary.json";
    static constexpr const char* k_choiceSetLibraryVirtualFileName = "WORLD/ChoiceSetLibrary.json";
    static constexpr const char* k_nodeGroupLibraryVirtualFileName = "WORLD/NodeGroupLibrary.json";
    static constexpr const char* k_choiceCollectionLibraryVirtualFileName = "WORLD/ChoiceCollectionLibrary.json";
    static constexpr const char* k_choicePrerequisuteLibraryVirtualFileName = "WORLD/ChoiceRawPrerequisiteLibrary.json";
    static constexpr const char* k_choiceSelectionInformationLibraryVirtualFileName =
        "WORLD/ChoiceSelectionInformation.json";

    explicit WorldBuilderLibraryProvider(IWorldContent& content);

    WorldBuilderResourceDataLibrary ResourceDataLibrary;
    WorldBuilderNodeOptionLibrary NodeOptionLibrary;
    WorldBuilderOptionLibrary OptionLibrary;
    Velmora::ChoiceCollectionLibrary ChoiceCollectionLibrary;
    Velmora::ChoiceRawPrerequisiteLibrary ChoiceRawPrerequisiteLibrary;
    Velmora::ChoiceSetLibrary ChoiceSetLibrary;
    Velmora::NodeGroupLibrary NodeGroupLibrary;
    Velmora::ChoiceSelectionInformationLibrary ChoiceSelectionInformationLibrary;
};

}  // namespace Velmora
