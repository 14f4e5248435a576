/*
 * Fills all libraries while the provider is constructed, each from its own file of the content.
 * The resource list is tried in binary form first and in JSON after that; the others have one form
 * only.
 */
#include "world/model/world_builder_library_provider.h"

#include "core/utils/log_utils.h"
#include "world/model/binary_resource_library.h"
#include "world/model/world_content.h"

namespace Velmora {

namespace {

// A file that can't be loaded leaves the library as it was, here empty, and the loading goes on
// with the next one.
template <class Library>
void Load(Library& library, IWorldContent& content, const char* path) {
    auto loaded = content.LoadRecord<Library>(path);
    if (loaded) library = std::move(*loaded);
    else LogUtils::ErrorLog(fmt::format("{} is missing", path));
}

}  // namespace

WorldBuilderLibraryProvider::WorldBuilderLibraryProvider(IWorldContent& content) {
    // The packing of large worlds turns this file into bytes that read faster.
    const auto bytes = content.LoadAllBytes(k_resourceDataLibraryVirtualFile);
    // Missing bytes and unreadable bytes both lead to the JSON file. A binary list that was read
    // but has no entries still counts as found.
    if (auto library = bytes ? ReadBinaryResourceLibrary(*bytes, k_resourceDataLibraryVirtualFile) : std::nullopt) {
        ResourceDataLibrary = std::move(*library);
    } else {
        Load(ResourceDataLibrary, content, k_resourceDataLibraryJSONVirtualFile);
    }
    Load(NodeOptionLibrary, content, k_nodeOptionLibraryVirtualFile);
    Load(OptionLibrary, content, k_optionLibraryVirtualFile);
    Load(ChoiceSetLibrary, content, k_choiceSetLibraryVirtualFileName);
    Load(NodeGroupLibrary, content, k_nodeGroupLibraryVirtualFileName);
    Load(ChoiceCollectionLibrary, content, k_choiceCollectionLibraryVirtualFileName);
    Load(ChoiceRawPrerequisiteLibrary, content, k_choicePrerequisuteLibraryVirtualFileName);
    Load(ChoiceSelectionInformationLibrary, content, k_choiceSelectionInformationLibraryVirtualFileName);
}

}  // namespace Velmora
