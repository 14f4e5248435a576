/*
 * Cuts a text into runs of letters, looks each run up in the word list in small letters, and
 * overwrites the ones it finds with dashes.
 */
#include "services/support/bad_word_filter.h"

#include <algorithm>

#include "engine/base/resources.h"
#include "engine/base/utf8.h"

namespace Velmora {

namespace {

// Without the program's language, which knows only English letters: accents follow their letter in the same distance.
char32_t Small(char32_t character) {
    // Capitals lie 32 below their small letters in both ranges: 'A' is 65 and 'a' 97, 0xC9 (É)
    // becomes 0xE9 (é).
    const bool isCapital = (character >= 'A' && character <= 'Z') || (character >= 0xC0 && character <= 0xDE);
    return isCapital ? character + 32 : character;
}
bool IsLetter(char32_t character) {
    const char32_t small = Small(character);
    return (small >= 'a' && small <= 'z') || character >= 0xC0;
}

}  // namespace

std::string BadWordFilter::FilterText(const std::string& text) const {
    const auto list = engine::Resources::Record<List>(List::k_path);
    std::u32string characters = engine::FromUtf8(text);
    for (auto word = characters.begin(); word != characters.end();) {
        // After the last word both searches give the end, so the run is empty and the loop stops.
        word = std::find_if(word, characters.end(), IsLetter);
        const auto end = std::find_if_not(word, characters.end(), IsLetter);
        std::u32string small(word, end);
        std::ranges::transform(small, small.begin(), Small);
        // One dash for each character: the length stays the same, and so word and end stay valid.
        if (std::ranges::count(list->words, engine::ToUtf8(small))) std::fill(word, end, U'-');
        word = end;
    }
    return engine::ToUtf8(characters);
}

}  // namespace Velmora
