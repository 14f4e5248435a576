/*
 * Translates between the enums for platform, quality and locale and the short names that stand for
 * them in pack names. The translation goes by position: an enum value is the index of its name in
 * the k_permutations array of its class, so enums and arrays must be changed together and in the
 * same order. The universal names are kept out of those arrays, since no enum value stands for
 * them.
 */
#pragma once

#include <algorithm>
#include <array>
#include <string_view>
#include <utility>

#include "engine/base/describe.h"

namespace Velmora::Content {

// InvalidPlatform must stay last: its value 4 is the number of names in k_permutations, and that
// is what a failed search yields.
enum class ContentPlatform { iOS, Android, Windows, OSX, InvalidPlatform };
DESCRIBE_ENUM(ContentPlatform, iOS, Android, Windows, OSX, InvalidPlatform)

// A larger value is a lower quality.
enum class ContentQuality { High, Medium, Low };
DESCRIBE_ENUM(ContentQuality, High, Medium, Low)

enum class ContentLocale {
    // Both arrays of LocaleUtils have an entry for each of these twelve, so a new language needs
    // one in each, at the same place.
    English,
    French,
    Italian,
    German,
    Spanish,
    SpanishLatinAmerican,
    PortugueseBrazilian,
    Russian,
    Korean,
    Japanese,
    ChineseSimplified,
    ChineseTraditional
};
DESCRIBE_ENUM(ContentLocale, English, French, Italian, German, Spanish, SpanishLatinAmerican, PortugueseBrazilian,
              Russian, Korean, Japanese, ChineseSimplified, ChineseTraditional)

// How platforms, qualities and locales are called in the names of packs.
class PlatformUtils {
public:
    static constexpr std::string_view k_iOSPermutation = "IOS", k_androidPermutation = "ANDROID",
                                      k_windowsPermutation = "WINDOWS", k_OSXPermutation = "OSX",
                                      k_universalPermutation = "ALL", k_nativePermutation = "NATIVE";
    static constexpr std::array k_permutations{k_iOSPermutation, k_androidPermutation, k_windowsPermutation,
                                               k_OSXPermutation};
    // Content is made for one platform, which the desktop game uses as well.
    static constexpr ContentPlatform NativePlatform = ContentPlatform::Android;

    static std::string_view GetPermutationForContentPlatform(ContentPlatform platform) {
        const auto index = static_cast<std::size_t>(platform);
        // InvalidPlatform is index 4 and gets an empty name.
        return index < k_permutations.size() ? k_permutations[index] : std::string_view{};
    }
    static ContentPlatform GetContentPlatformForPermutation(std::string_view name) {
        // NATIVE isn't in the array and must be caught before the search. "WINDOWS" is found at 2,
        // which is Windows; "ALL" isn't found and becomes InvalidPlatform.
        if (name == k_nativePermutation) return NativePlatform;
        const auto found = std::find(k_permutations.begin(), k_permutations.end(), name);
        return static_cast<ContentPlatform>(found - k_permutations.begin());  // the end is InvalidPlatform
    }
};

class QualityUtils {
public:
    static constexpr std::string_view k_highPermutation = "HI", k_mediumPermutation = "ME", k_lowPermutation = "LO",
                                      k_universalPermutation = "ANY";
    static constexpr std::array k_permutations{k_highPermutation, k_mediumPermutation, k_lowPermutation};

    static std::string_view GetPermutationForContentQuality(ContentQuality quality) {
        const auto index = static_cast<std::size_t>(quality);
        return index < k_permutations.size() ? k_permutations[index] : std::string_view{};
    }
    // The larger value is the lower quality, hence max: of High (0) and Low (2) it picks Low.
    static ContentQuality Lowest(ContentQuality a, ContentQuality b) { return std::max(a, b); }
    static ContentQuality Highest(ContentQuality a, ContentQuality b) { return std::min(a, b); }
};

class LocaleUtils {
public:
    static constexpr ContentLocale k_defaultLocale = ContentLocale::English;
    static constexpr std::string_view k_universalPermutation = "UNI";
    // In the order of ContentLocale.
    static constexpr std::array<std::string_view, 12> k_permutations{"EN",   "FR", "IT", "DE", "ES",     "ES419",
                                                                     "PTBR", "RU", "KO", "JA", "ZHHANS", "ZHHANT"};
    static constexpr std::array<std::string_view, 12> k_languageCodes{"en",    "fr", "it", "de", "es",      "es-419",
                                                                      "pt_BR", "ru", "ko", "ja", "zh_Hans", "zh_Hant"};

    // Languages without content of their own get the default locale's.
    static ContentLocale GetContentLocaleForLocalisationManagerSupportedLanguage(std::string_view languageCode) {
        // The code must match exactly: "zh_Hans" is at 10 and gives ChineseSimplified, while
        // "pt-BR" with a hyphen isn't found and gives English.
        const auto found = std::find(k_languageCodes.begin(), k_languageCodes.end(), languageCode);
        return found == k_languageCodes.end() ? k_defaultLocale
                                              : static_cast<ContentLocale>(found - k_languageCodes.begin());
    }
    static std::string_view GetPermutationForContentLocale(ContentLocale locale) {
        // at() throws std::out_of_range for a value beyond the array, where the platform and
        // quality lookups give an empty name.
        return k_permutations.at(static_cast<std::size_t>(locale));
    }
};

}  // namespace Velmora::Content
