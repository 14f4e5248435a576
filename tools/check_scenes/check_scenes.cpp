// Is every hidden-object picture fair? Lays the things over each other as the game does, lists how much of each can be
// seen, and fails for those that nobody could find or tell apart. Run it from the project's folder:
//
//     check_scenes              all pictures, with a line for each thing that is wrong
//     check_scenes Attic        one of them, with a line for each thing, the best hidden first

#include <cmath>
#include <map>

#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "engine/scene/template.h"
#include "hidden_object/view/scene_items_container.h"
#include "pack_pictures/rasteriser.h"
#include "services/localisation/languages.h"

namespace {

using engine::Log;
using engine::Resources;
using engine::Vec2;
using Velmora::HiddenObject::SceneItem;
using Velmora::HiddenObject::SceneItemsContainer;

constexpr const char* k_scenes = "HiddenObject";
constexpr int k_width = 2400, k_height = 1440;
constexpr double k_smallestShare = 1 / 3.0;
// A fingertip, when the player has come as close as possible.
constexpr int k_smallestSide = 48;
// What no phone cuts off and no name or button covers, from the picture's middle.
constexpr engine::Rect k_free{-930, -350, 1860, 865};

// How much of a thing can be seen, and where.
struct Sight {
    SceneItem item;
    int pixels = 0, visiblePixels = 0;
    int left = k_width, top = k_height, right = 0, bottom = 0;

    double Share() const { return pixels > 0 ? static_cast<double>(visiblePixels) / pixels : 0; }
    int ShorterSide() const { return std::max(0, std::min(right - left, bottom - top)); }
    bool IsFree() const {
        const auto at = [](int x, int y) {
            return Vec2{static_cast<float>(x - k_width / 2), static_cast<float>(k_height / 2 - y)};
        };
        return k_free.United(engine::Rect::FromCorners(at(left, bottom), at(right, top))) == k_free;
    }
};

// Remembers for each pixel of the scene which thing lies on top.
class Pile {
public:
    void Add(const SceneItem& item, const Raster& picture) {
        m_sights.push_back({item});
        const Surface layer = Place(item, picture);
        const unsigned char* pixels = cairo_image_surface_get_data(layer.get());
        const int row = cairo_image_surface_get_stride(layer.get());
        for (int y = 0; y < k_height; ++y) {
            for (int x = 0; x < k_width; ++x) {
                if (pixels[y * row + x] < 128) continue;
                m_onTop[Index(x, y)] = static_cast<int>(m_sights.size());
                ++m_sights.back().pixels;
            }
        }
    }

    std::vector<Sight> Look() {
        for (int y = 0; y < k_height; ++y) {
            for (int x = 0; x < k_width; ++x) {
                const int thing = m_onTop[Index(x, y)];
                if (thing == 0) continue;
                Sight& sight = m_sights[static_cast<std::size_t>(thing - 1)];
                ++sight.visiblePixels;
                sight.left = std::min(sight.left, x);
                sight.right = std::max(sight.right, x + 1);
                sight.top = std::min(sight.top, y);
                sight.bottom = std::max(sight.bottom, y + 1);
            }
        }
        return m_sights;
    }

private:
    static std::size_t Index(int x, int y) { return static_cast<std::size_t>(y * k_width + x); }

    static Surface Place(const SceneItem& item, const Raster& picture) {
        Surface layer(cairo_image_surface_create(CAIRO_FORMAT_A8, k_width, k_height));
        cairo_t* canvas = cairo_create(layer.get());
        cairo_translate(canvas, k_width / 2.0 + item.at.x, k_height / 2.0 - item.at.y);
        cairo_rotate(canvas, -item.rotation * M_PI / 180);
        cairo_scale(canvas, item.flip ? -item.scale : item.scale, item.scale);
        cairo_set_source_surface(canvas, picture.surface.get(), -picture.width / 2.0, -picture.height / 2.0);
        cairo_paint(canvas);
        cairo_destroy(canvas);
        cairo_surface_flush(layer.get());
        return layer;
    }

    std::vector<int> m_onTop = std::vector<int>(static_cast<std::size_t>(k_width) * k_height);
    std::vector<Sight> m_sights;
};

std::vector<Sight> LookAt(const SceneItemsContainer& scene) {
    Pile pile;
    for (const SceneItem& item : scene.Things()) {
        const std::string name = item.picture.empty() ? item.id : item.picture;
        pile.Add(item, Rasterise(engine::Path("assets/pictures") / scene.Folder() / (name + ".svg"), 1));
    }
    std::vector<Sight> sights = pile.Look();
    std::erase_if(sights, [](const Sight& sight) { return sight.item.decor; });
    std::stable_sort(sights.begin(), sights.end(),
                     [](const Sight& a, const Sight& b) { return a.Share() < b.Share(); });
    return sights;
}

std::string FindFault(const Sight& sight) {
    if (sight.Share() < k_smallestShare) return fmt::format("only {:.0f}% of it can be seen", sight.Share() * 100);
    if (sight.ShorterSide() < k_smallestSide)
        return fmt::format("what can be seen is {} units wide, expected {}", sight.ShorterSide(), k_smallestSide);
    if (!sight.IsFree()) return "it lies below the interface or beside the screen";
    return {};
}

// Two things of one scene with the same name, or one without: in any language.
int CountWrongNames(const std::string& scene, const std::vector<Sight>& sights) {
    int wrong = 0;
    for (const std::string code : {"en", "de", "fr", "es", "it"}) {
        const auto texts = Velmora::Core::Localisation::LanguageDefinition("", code, {}).GetLocalisationStrings();
        std::map<std::string, std::string> known;
        for (const Sight& sight : sights) {
            std::string key = "B[" + sight.item.id + "]";
            std::transform(key.begin(), key.end(), key.begin(), [](unsigned char c) { return std::toupper(c); });
            const auto found = texts.find(key);
            const std::string text = found == texts.end() ? std::string() : found->second;
            const auto [other, isNew] = known.try_emplace(text, sight.item.id);
            if (text.empty()) Log::Error("{}: {} has no {}", scene, code, key);
            else if (!isNew)
                Log::Error("{}: {} and {} are both \"{}\" in {}", scene, other->second, sight.item.id, text, code);
            if (text.empty() || !isNew) ++wrong;
        }
    }
    return wrong;
}

// Gives the number of faults.
int Check(const std::string& path, bool listsAll) {
    const engine::Template* found = engine::Template::Load(path);
    const auto scene = found ? found->Peek<SceneItemsContainer>() : nullptr;
    if (!scene || scene->Things().empty()) return 0;  // a part that scenes are made of
    const std::vector<Sight> sights = LookAt(*scene);
    int wrong = CountWrongNames(path, sights);
    for (const Sight& sight : sights) {
        const std::string fault = FindFault(sight);
        if (!fault.empty()) {
            Log::Error("{}: {}: {}", path, sight.item.id, fault);
            ++wrong;
        }
        if (listsAll) fmt::print("{:4.0f}%  {:4} units  {}\n", sight.Share() * 100, sight.ShorterSide(), sight.item.id);
    }
    fmt::print("{}: {} things, {} faults\n", path, sights.size(), wrong);
    return wrong;
}

}  // namespace

int main(int count, char** names) {
    engine::Folders::Set("assets", "assets", "assets");
    Resources::AddRoot("assets/resources");
    std::vector<std::string> scenes;
    for (int i = 1; i < count; ++i) scenes.push_back(fmt::format("{}/{}", k_scenes, names[i]));
    const bool listsAll = !scenes.empty();
    if (!listsAll) scenes = Resources::List(k_scenes);
    try {
        int wrong = 0;
        for (const std::string& scene : scenes) wrong += Check(scene, listsAll);
        return wrong > 0 ? 1 : 0;
    } catch (const std::exception& exception) {
        Log::Error("{}", exception.what());
        return 1;
    }
}
