// Draws the common letters of a font ahead of the game: draw_letters FONT.ttf FONT.letters
#include <cstdio>

#include "engine/base/files.h"
#include "engine/graphics/letter_picture.h"

using namespace engine;

int main(int count, char** words) {
    if (count != 3) {
        std::fprintf(stderr, "draw_letters FONT.ttf FONT.letters\n");
        return 2;
    }
    const auto bytes = Files::Read(words[1]);
    const FT_Library library = OpenLetterLibrary();
    const FT_Face face = bytes ? OpenFace(library, *bytes) : nullptr;
    if (!face) {
        std::fprintf(stderr, "%s: expected a font, found %s\n", words[1], bytes ? "something else" : "no file");
        return 1;
    }
    LetterPictures letters;
    const auto draw = [&](char32_t first, char32_t last) {
        for (char32_t character = first; character <= last; ++character) {
            const unsigned index = FT_Get_Char_Index(face, character);
            if (index) letters.try_emplace(index, DrawLetter(face, index));
        }
    };
    draw(U' ', U'~');
    draw(U'\u00A0', U'\u00FF');  // the accents of western Europe
    draw(U'\u0152', U'\u0153');  // Œ and œ
    draw(U'\u2013', U'\u2026');  // dashes, quotation marks, dots
    FT_Done_FreeType(library);  // with its face
    return Files::Write(words[2], PackLetters(letters)) ? 0 : 1;
}
