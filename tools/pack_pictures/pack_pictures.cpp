// Turns the drawings below one folder into the pictures that the game loads.
// Every folder of SVG files becomes one texture with an index beside it; see README.md.

#include <atomic>
#include <cstring>
#include <map>
#include <stdexcept>

#include "engine/base/files.h"
#include "engine/base/json_mapping.h"
#include "engine/base/log.h"
#include "engine/base/worker_pool.h"
#include "engine/graphics/packed_picture.h"
#include "engine/graphics/picture_index.h"
#include "rasteriser.h"
#include "sheet.h"

using engine::Log;
using engine::Path;

namespace {

constexpr int k_largestSheet = 4096;
// A picture with more pixels keeps a texture of its own: few scenes show two of them, and nobody should load the rest.
constexpr int k_largestShared = 512 * 512;
// Edges are repeated outwards, so that blending between pixels never reaches a neighbour.
constexpr int k_margin = 2;

// atlases.json: what differs from the rule, by folder.
struct FolderOptions {
    float scale = 1;          // pixels for a unit
    bool isApart = false;     // every picture keeps a texture of its own: few of them are ever seen together
    int cheaperVersions = 0;  // of pictures that stand apart: for what is seen from afar, each half as wide and high
    DESCRIBE(FolderOptions, (), scale, isApart, cheaperVersions)
};

// sprites.json in a folder: what a drawing can't say itself, by picture.
struct PictureOptions {
    std::vector<float> border;
    engine::Vec2 pivot{0.5f, 0.5f};
    DESCRIBE(PictureOptions, (), border, pivot)
};

// The index with a mark of everything it was made from.
struct MarkedIndex : engine::PictureIndex {
    std::string madeFrom;
    DESCRIBE(MarkedIndex, (engine::PictureIndex), madeFrom)
};

// All that is known about one source folder on its way through Pack. FindFolders fills it, Draw
// puts each raster in the slot with the index of its drawing, and WriteFolder reads the result.
// The flag is atomic because several workers may set it at once.
struct Folder {
    std::string name;  // its path below the source folder
    FolderOptions options;
    engine::OrderedMap<std::string, PictureOptions> pictureOptions;
    std::vector<Path> drawings;
    std::vector<Raster> rasters;
    std::string madeFrom;
    std::atomic<bool> isBroken = false;
};

// Without a text to read, the options keep the values they came with, so both option files may be
// absent.
template <class T>
void ReadOptions(T& options, const Path& path) {
    if (const auto text = engine::Files::Read(path)) {
        engine::JsonReader(path.string())
            .RefuseUnknownMembers()
            .Read(options, engine::ParseJson(*text, path.string()))
            .ThrowProblems();
    }
}

// Changes with the content of the folder, with its options and with this program.
std::string Fingerprint(const Folder& folder, const Path& source, const std::string& program) {
    // This is 64-bit FNV-1a, which relies on unsigned overflow. It only has to notice changes.
    std::uint64_t hash = 14695981039346656037u;
    const auto add = [&hash](std::string_view text) {
        // Without the cast, characters above 127 could be negative and would flip the upper bits
        // of the hash as well.
        for (const char c : text) hash = (hash ^ static_cast<unsigned char>(c)) * 1099511628211u;
    };
    add(program);
    add(fmt::format("{} {} {}", folder.options.scale, folder.options.isApart, folder.options.cheaperVersions));
    add(engine::Files::Read(source / folder.name / "sprites.json").value_or(""));
    for (const Path& drawing : folder.drawings) {
        // The name counts too, because the index lists pictures by it: renaming a drawing must
        // make the folder anew.
        add(drawing.filename().string());
        add(engine::Files::Read(drawing).value_or(""));
    }
    return fmt::format("{:016x}", hash);
}

// True only if the old index can be read, carries the same mark and all its page files still
// exist. A folder written with a broken drawing has an empty mark, which never equals a
// fingerprint of 16 digits.
bool IsUnchanged(const Folder& folder, const Path& output) {
    const Path path = output / (folder.name + ".json");
    const auto text = engine::Files::Read(path);
    if (!text) return false;
    try {
        const auto index = engine::FromJson<MarkedIndex>(engine::ParseJson(*text, path.string()), path.string());
        // Pages are named relative to the index, so they are looked up in its own folder.
        const auto exists = [&](const auto& page) { return std::filesystem::exists(path.parent_path() / page.file); };
        return index.madeFrom == folder.madeFrom && std::all_of(index.pages.begin(), index.pages.end(), exists);
    } catch (const std::exception&) {
        return false;  // made anew below
    }
}

// The place is the corner of the box with its margin, so the box must be 2 * k_margin wider and
// higher than the raster. WriteSheets asks for boxes of that size.
void CopyWithMargin(const Raster& raster, cairo_surface_t* sheet, const Place& place) {
    const unsigned char* from = cairo_image_surface_get_data(raster.surface.get());
    unsigned char* to = cairo_image_surface_get_data(sheet);
    // Rows may be padded, so steps between them use the stride and not the width times 4.
    const int fromRow = cairo_image_surface_get_stride(raster.surface.get()),
              toRow = cairo_image_surface_get_stride(sheet);
    for (int y = -k_margin; y < raster.height + k_margin; ++y) {
        const unsigned char* source = from + std::clamp(y, 0, raster.height - 1) * fromRow;
        // With place.y = 10 the margin fills rows 10 and 11, and the first row of the picture
        // lands on row 12. Clamping the source repeats the nearest edge pixel, in the corners too.
        unsigned char* target = to + (place.y + k_margin + y) * toRow + place.x * 4;
        for (int x = -k_margin; x < raster.width + k_margin; ++x, target += 4)
            std::memcpy(target, source + std::clamp(x, 0, raster.width - 1) * 4, 4);
    }
}

// The box around everything that isn't clear, with a pixel to fade out in.
engine::Rect FindVisible(const Raster& raster) {
    const unsigned char* pixels = cairo_image_surface_get_data(raster.surface.get());
    const int row = cairo_image_surface_get_stride(raster.surface.get());
    // Starts inside out, so that the first visible pixel sets all four sides.
    int left = raster.width, top = raster.height, right = 0, bottom = 0;
    for (int y = 0; y < raster.height; ++y) {
        for (int x = 0; x < raster.width; ++x) {
            std::uint32_t pixel = 0;
            std::memcpy(&pixel, pixels + y * row + x * 4, 4);
            // Colours are premultiplied, so a fully clear pixel is zero in all four bytes.
            if (pixel == 0) continue;
            // Right and bottom are exclusive, hence + 2: a single pixel at x = 5 gives 4 to 7,
            // which is the pixel and one more on either side. The limits of the raster are applied
            // after the loops.
            left = std::min(left, x - 1);
            right = std::max(right, x + 2);
            top = std::min(top, y - 1);
            bottom = std::max(bottom, y + 2);
        }
    }
    const engine::Vec2 low{static_cast<float>(std::max(left, 0)), static_cast<float>(std::max(top, 0))};
    const engine::Vec2 high{static_cast<float>(std::min(right, raster.width)),
                            static_cast<float>(std::min(bottom, raster.height))};
    // If no pixel was visible, right is still 0 and the box is empty.
    return right > 0 ? engine::Rect::FromCorners(low, high) : engine::Rect{};
}

// Fills in what holds wherever the picture ends up. The place starts at the origin, which suits a
// texture of its own; WriteSheets moves it. The page is left to the callers. Place and visible box
// are in pixels, the size is in the units of the drawing.
engine::PictureIndex::Picture Describe(const Folder& folder, std::size_t i) {
    const Raster& raster = folder.rasters[i];
    engine::PictureIndex::Picture picture;
    picture.place = {0, 0, static_cast<float>(raster.width), static_cast<float>(raster.height)};
    picture.visible = FindVisible(raster);
    picture.size = raster.size;
    if (const PictureOptions* options = folder.pictureOptions.Find(folder.drawings[i].stem().string())) {
        picture.border = options->border;
        picture.pivot = options->pivot;
    }
    return picture;
}

// WriteFolder and WriteSheets both ask this, with opposite answers, so each drawn raster is
// written by exactly one of them. A picture of 512 x 512 is still shared, one of 513 x 512 is not.
bool StandsApart(const Folder& folder, const Raster& raster) {
    return folder.options.isApart || raster.width * raster.height > k_largestShared;
}

// Red first and the bottom row first. Here and there they are premultiplied.
std::vector<std::uint8_t> PixelsOf(cairo_surface_t* surface) {
    const int width = cairo_image_surface_get_width(surface), height = cairo_image_surface_get_height(surface);
    std::vector<std::uint8_t> pixels;
    pixels.reserve(static_cast<std::size_t>(width) * static_cast<std::size_t>(height) * 4);
    for (int y = height - 1; y >= 0; --y) {
        const unsigned char* row = cairo_image_surface_get_data(surface) + y * cairo_image_surface_get_stride(surface);
        for (int x = 0; x < width; ++x) {
            std::uint32_t pixel = 0;
            std::memcpy(&pixel, row + x * 4, 4);
            // Cairo keeps a pixel as one 32-bit number with alpha on top, then red, green and
            // blue. 0x80402010 becomes the bytes 40 20 10 80, whatever the byte order of the
            // machine.
            for (const int shift : {16, 8, 0, 24}) pixels.push_back(static_cast<std::uint8_t>(pixel >> shift));
        }
    }
    return pixels;
}

void Write(const Path& file, cairo_surface_t* surface) {
    const int width = cairo_image_surface_get_width(surface), height = cairo_image_surface_get_height(surface);
    const std::vector<std::uint8_t> pixels = PixelsOf(surface);
    if (!engine::Files::Write(file, engine::PackedPicture::Pack(width, height, pixels.data())))
        throw std::runtime_error(file.string() + " could not be written");
}

// A page's number is its position in index.pages, so callers must take the size of the list before
// they add the page.
void AddPage(MarkedIndex& index, const Path& folder, cairo_surface_t* surface, const std::string& file) {
    Write(folder / file, surface);
    index.pages.push_back({file, cairo_image_surface_get_width(surface), cairo_image_surface_get_height(surface)});
}

Surface Shrink(cairo_surface_t* surface, int times) {
    const int width = cairo_image_surface_get_width(surface), height = cairo_image_surface_get_height(surface);
    // Rounds down, but never to nothing: 3 pixels shrunk 4 times still give 1.
    Surface small = MakeSurface(std::max(width / times, 1), std::max(height / times, 1));
    cairo_t* drawing = cairo_create(small.get());
    cairo_scale(drawing, 1.0 / times, 1.0 / times);
    cairo_set_source_surface(drawing, surface, 0, 0);
    // Filter and extend belong to the source pattern, so they are set after the source. Padding
    // keeps the filter from mixing clear pixels into the edges.
    cairo_pattern_set_filter(cairo_get_source(drawing), CAIRO_FILTER_BEST);
    cairo_pattern_set_extend(cairo_get_source(drawing), CAIRO_EXTEND_PAD);
    cairo_paint(drawing);
    cairo_destroy(drawing);
    // The pixels are read directly afterwards, so pending drawing has to be finished first.
    cairo_surface_flush(small.get());
    return small;
}

// Works on the page added last, so it must directly follow its AddPage. Version 1 is shrunk 2
// times and version 2 is shrunk 4 times, each from the full picture. For a page
// "trees/oak.picture" they go to "trees/LOD1/oak.picture" and "trees/LOD2/oak.picture".
void AddCheaperVersions(MarkedIndex& index, const Path& folder, cairo_surface_t* surface, int count) {
    const Path file = folder / index.pages.back().file;
    for (int version = 1; version <= count; ++version)
        Write(file.parent_path() / fmt::format("LOD{}", version) / file.filename(),
              Shrink(surface, 1 << version).get());
    index.pages.back().cheaperVersions = count;
}

// Puts the small pictures together. `folder` is where the index goes.
void WriteSheets(const Folder& source, const Path& folder, MarkedIndex& index) {
    // Position k in `small`, `boxes` and `places` means the same picture; small[k] leads back to
    // its raster and drawing.
    std::vector<std::size_t> small;
    std::vector<SheetSize> boxes;
    for (std::size_t i = 0; i < source.rasters.size(); ++i) {
        const Raster& raster = source.rasters[i];
        // A raster without a surface is a drawing that failed; it gets no entry in the index.
        if (!raster.surface || StandsApart(source, raster)) continue;
        small.push_back(i);
        boxes.push_back({raster.width + 2 * k_margin, raster.height + 2 * k_margin});
    }
    if (small.empty()) return;
    std::vector<Place> places;
    std::vector<Surface> sheets;
    for (const SheetSize& size : Arrange(boxes, k_largestSheet, places))
        sheets.push_back(MakeSurface(size.width, size.height));

    // Pictures that stand apart already have pages, so sheet numbers are shifted past them. With 3
    // such pages, sheet 0 becomes page 3. The last loop adds the sheets in the same order, which
    // keeps these numbers right.
    const int firstPage = static_cast<int>(index.pages.size());
    for (std::size_t i = 0; i < small.size(); ++i) {
        const Place& place = places[i];
        CopyWithMargin(source.rasters[small[i]], sheets[static_cast<std::size_t>(place.sheet)].get(), place);
        auto picture = Describe(source, small[i]);
        picture.page = firstPage + place.sheet;
        // The place in the index leaves out the margin, so only the picture itself is shown.
        picture.place.x = static_cast<float>(place.x + k_margin);
        picture.place.y = static_cast<float>(place.y + k_margin);
        index.pictures[source.drawings[small[i]].stem().string()] = picture;
    }
    const std::string name = Path(source.name).filename().string();
    for (std::size_t i = 0; i < sheets.size(); ++i) {
        // The pixels were written behind cairo's back, and it has to be told.
        cairo_surface_mark_dirty(sheets[i].get());
        // The first sheet has the plain name and the second ends in 2: "trees.picture",
        // "trees2.picture".
        AddPage(index, folder, sheets[i].get(), fmt::format("{}{}.picture", name, i == 0 ? "" : std::to_string(i + 1)));
    }
}

// Writes pictures that stand apart, then the sheets, and the index last. If a picture can't be
// written, the exception leaves before the index is replaced.
void WriteFolder(const Folder& source, const Path& output) {
    MarkedIndex index;
    // A folder with a broken drawing is tried again, and complains again, until it is mended.
    if (!source.isBroken) index.madeFrom = source.madeFrom;
    const Path folder = (output / source.name).parent_path();
    for (std::size_t i = 0; i < source.rasters.size(); ++i) {
        const Raster& raster = source.rasters[i];
        if (!raster.surface || !StandsApart(source, raster)) continue;
        const std::string name = source.drawings[i].stem().string();
        auto picture = Describe(source, i);
        // Taken before AddPage, while the size of the list is still the number of the new page.
        picture.page = static_cast<int>(index.pages.size());
        index.pictures[name] = picture;
        AddPage(index, folder, raster.surface.get(),
                fmt::format("{}/{}.picture", Path(source.name).filename().string(), name));
        AddCheaperVersions(index, folder, raster.surface.get(), source.options.cheaperVersions);
    }
    WriteSheets(source, folder, index);
    const std::string text = engine::FormatJson(engine::ToJson(index), true);
    if (!engine::Files::Write(output / (source.name + ".json"), text))
        throw std::runtime_error("The index could not be written");
}

std::vector<std::unique_ptr<Folder>> FindFolders(const Path& source, const std::string& program) {
    engine::OrderedMap<std::string, FolderOptions> options;
    ReadOptions(options, source / "atlases.json");
    // Groups the drawings by the folder they lie in directly; folders further down get entries of
    // their own. The map also puts the folders in order of name.
    std::map<std::string, std::unique_ptr<Folder>> folders;
    for (const Path& file : engine::Files::ListBelow(source)) {
        if (file.extension() != ".svg") continue;
        const std::string name = file.parent_path().lexically_relative(source).string();
        auto& folder = folders[name];
        if (!folder) folder = std::make_unique<Folder>();
        folder->name = name;
        folder->drawings.push_back(file);
    }
    std::vector<std::unique_ptr<Folder>> found;
    for (auto& [name, folder] : folders) {
        if (const FolderOptions* own = options.Find(name)) folder->options = *own;
        ReadOptions(folder->pictureOptions, source / name / "sprites.json");
        // Sized before any job starts, so that each one can fill its own slot while the vector
        // stays where it is.
        folder->rasters.resize(folder->drawings.size());
        // Must come after the options are set, since they are part of the mark.
        folder->madeFrom = Fingerprint(*folder, source, program);
        found.push_back(std::move(folder));
    }
    return found;
}

// Runs on a worker. A failure is logged and kept within its drawing: the slot stays without a
// surface, the other drawings go on, and the folder counts as broken.
void Draw(Folder& folder, std::size_t i) {
    try {
        folder.rasters[i] = Rasterise(folder.drawings[i], folder.options.scale);
    } catch (const std::exception& exception) {
        folder.isBroken = true;
        Log::Error("{}", exception.what());
    }
}

// Works in two rounds: first all drawings of the changed folders are drawn, then each folder is
// written by one job. Returns whether no folder broke, which also holds if nothing had changed.
bool Pack(const Path& source, const Path& output, const Path& program) {
    // The time of the program file goes into each fingerprint, so a newly built program makes all
    // folders anew.
    const auto madeAt = std::filesystem::last_write_time(program).time_since_epoch().count();
    auto folders = FindFolders(source, std::to_string(madeAt));
    std::erase_if(folders, [&](const auto& folder) { return IsUnchanged(*folder, output); });
    for (const auto& folder : folders) {
        for (std::size_t i = 0; i < folder->drawings.size(); ++i)
            engine::WorkerPool::Run([&folder, i] { Draw(*folder, i); });
    }
    // WriteFolder reads all rasters of its folder and the flag, so no drawing may still be under
    // way.
    engine::WorkerPool::WaitUntilIdle();
    for (const auto& folder : folders) {
        engine::WorkerPool::Run([&folder, &output] {
            try {
                WriteFolder(*folder, output);
            } catch (const std::exception& exception) {
                folder->isBroken = true;
                Log::Error("{}: {}", folder->name, exception.what());
            }
        });
    }
    engine::WorkerPool::WaitUntilIdle();
    engine::WorkerPool::Stop();
    return std::none_of(folders.begin(), folders.end(), [](const auto& folder) { return folder->isBroken.load(); });
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 3) {
        fmt::print(stderr, "pack_pictures SOURCE OUTPUT\n");
        return 2;
    }
    try {
        // On Linux this link leads to the running program, wherever it was started from. The exit
        // code is 0 for success, 1 for a failure and 2 for wrong arguments.
        return Pack(arguments[1], arguments[2], std::filesystem::read_symlink("/proc/self/exe")) ? 0 : 1;
    } catch (const std::exception& exception) {
        Log::Error("{}", exception.what());
        return 1;
    }
}
