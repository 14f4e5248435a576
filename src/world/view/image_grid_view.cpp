/*
 * Lays the ground from one template: the constructor checks the model and loads the template, then
 * CreateViews makes an object for each place of the grid and lets its ImageGridTileController name
 * it and give it a picture. Pictures are taken from ImagePaths in the order of the loops, row by
 * row from the bottom, so the list must be sorted that way.
 */
#include "world/view/image_grid_view.h"

#include "core/utils/log_utils.h"
#include "engine/ui/sprite_renderer.h"
#include "world/view/world_builder_resource_utils.h"

namespace Velmora {

REGISTER_COMPONENT(ImageGridTileController);

namespace {

// Cuts out the ending wherever it stands: "Grass_Resource" becomes "Grass".
std::string IdentifierOf(std::string imagePath) {
    constexpr std::string_view k_ending = "_Resource";
    for (auto at = imagePath.find(k_ending); at != std::string::npos; at = imagePath.find(k_ending))
        imagePath.erase(at, k_ending.size());
    return imagePath;
}

}  // namespace

// An object without a renderer still gets its name.
void ImageGridTileController::Initialise(const std::string& assetIdentifier, Content::CASK& content) {
    GetObject().SetName(assetIdentifier);
    auto* renderer = Get<engine::SpriteRenderer>();
    if (!renderer) return;
    // A picture in the library goes before one of the same name in the content.
    const bool isOwn = engine::PictureLibrary::Exists(assetIdentifier);
    renderer->SetSprite(isOwn ? engine::PictureLibrary::Find(assetIdentifier)
                              : content.LoadAsset<const engine::Sprite>(
                                    WorldBuilderResourceUtils::ResolveTerrainVirtualPath(assetIdentifier)));
}

ImageGridView::ImageGridView(engine::Object& root, const ImageGridModel& model, Content::CASK& content) {
    // Multiplied in 64 bits, so large sizes don't overflow. Pictures beyond Width times Height are
    // left unused.
    if (std::ssize(model.ImagePaths) < std::int64_t{model.Width} * model.Height) {
        LogUtils::WarningLog("The tile map size exceeds the available tiles.");
        return;
    }
    using Utils = WorldBuilderResourceUtils;
    const std::string path = Utils::ResolveWorldEntityVirtualPath(Utils::TerrainTemplateResourceID);
    if (const auto tile = content.LoadAsset<const engine::Template>(path)) CreateViews(root, model, *tile, content);
    else LogUtils::ErrorLog("The ground can't be laid: " + path + " is missing");
}

void ImageGridView::CreateViews(engine::Object& root, const ImageGridModel& model, const engine::Template& tile,
                                Content::CASK& content) {
    // Advances without a check of its own and relies on the constructor's count. With left -1 and
    // Width 3, x runs over -1, 0 and 1, and the fourth picture begins the next row.
    auto image = model.ImagePaths.begin();
    const auto& [left, bottom] = model.WorldOriginOffset;
    for (int y = bottom; y < bottom + model.Height; ++y) {
        for (int x = left; x < left + model.Width; ++x) {
            engine::Object& object = tile.Instantiate(&root);
            object.SetLocalPosition(engine::Vec3(GetTilePosition(x, y, model.TileWidth, model.TileHeight)));
            auto* controller = object.Get<ImageGridTileController>();
            // The template may come without the controller.
            if (!controller) controller = &object.Add<ImageGridTileController>();
            controller->Initialise(IdentifierOf(*image++), content);
        }
    }
}

}  // namespace Velmora
