/*
 * Measures the memory of the world's pictures and of the others anew in each frame, and writes the
 * sum and the world's share to a label.
 */
#include "debug/diagnostics/texture_memory_counter.h"

#include "engine/graphics/picture_memory.h"

namespace Velmora {

REGISTER_COMPONENT(TextureMemoryCounter);

void TextureMemoryCounter::Update() {
    const auto megabytes = [](std::int64_t bytes) { return static_cast<double>(bytes) / (1 << 20); };
    const auto others = engine::PictureMemory::Measure(false), world = engine::PictureMemory::Measure(true);
    // The sum decides the colour: 300 MB of others and 100 MB of the world make 400, which is
    // gold.
    const double all = megabytes(others.bytes + world.bytes);
    m_text->SetText(fmt::format("{:.0f} MB of pictures; {} of the world take {:.1f} MB of {:.1f} MB", all,
                                world.textures, megabytes(world.bytes), megabytes(world.bytesAtBest)));
    m_text->SetColor(engine::Color::FromText(GetColorForMemoryUsage(all)).value_or(engine::Color()));
}

}  // namespace Velmora
