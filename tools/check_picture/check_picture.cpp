#include <cmath>
#include <fstream>
#include <sstream>

#include "engine/base/log.h"
#include "engine/graphics/bitmap.h"

using namespace engine;

// Checks a picture of the game against a list of places and their colours: "X Y #COLOUR what should be there", in a
// 1920x1080 picture from the bottom left. Small differences in shade are allowed.
int main(int count, char** words) {
    if (count != 3) {
        Log::Error("Usage: check_picture PICTURE EXPECTATIONS");
        return 2;
    }
    const auto bytes = Files::Read(words[1]);
    const auto picture = bytes ? Bitmap::FromBytes(*bytes) : std::nullopt;
    std::ifstream expectations(words[2]);
    if (!picture || !expectations) {
        Log::Error("{} or {} can't be read", words[1], words[2]);
        return 2;
    }
    constexpr float k_allowed = 0.12f;
    int wrong = 0, checked = 0;
    for (std::string line; std::getline(expectations, line);) {
        std::istringstream parts(line);
        int x = 0, y = 0;
        std::string colour, what;
        if (!(parts >> x >> y >> colour)) continue;
        std::getline(parts >> std::ws, what);
        const auto expected = Color::FromText(colour);
        const Color found = picture->At(x * picture->width / 1920, y * picture->height / 1080);
        ++checked;
        if (expected && std::abs(expected->r - found.r) < k_allowed && std::abs(expected->g - found.g) < k_allowed &&
            std::abs(expected->b - found.b) < k_allowed) {
            continue;
        }
        ++wrong;
        Log::Error("{}: at {}, {} expected {} ({}), found {}", words[1], x, y, colour, what, found.ToText());
    }
    if (checked == 0) Log::Error("{} expects nothing", words[2]);
    return wrong > 0 || checked == 0 ? 1 : 0;
}
