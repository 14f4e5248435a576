#pragma once

#include <functional>
#include <string>

#include "content/packs/permutation_names.h"
#include "content/packs/permutations.h"

namespace Velmora::Content {

// Decides how good the pictures may be on this device.
class IClientQualityResolver {
public:
    virtual ~IClientQualityResolver() = default;
    virtual void InitForPlatform(ContentPlatform platform) = 0;
    virtual ContentQuality GetClientQuality() = 0;
};

// Knows which variants of packs this device wants.
class ClientPermutationSetManager {
public:
    // The language is asked for as a code, such as "en" or "pt_BR".
    using LanguageCode = std::function<std::string()>;

    ClientPermutationSetManager(IClientQualityResolver& clientQualityResolver, LanguageCode currentLanguage)
        : m_clientQualityResolver(clientQualityResolver), m_currentLanguage(std::move(currentLanguage)) {
        m_clientQualityResolver.InitForPlatform(NativePlatform());
        ActivePermutations = CreateDefaultPermutationSet();
    }

    PermutationSet ActivePermutations;

    ContentPlatform NativePlatform() const { return PlatformUtils::NativePlatform; }
    ContentQuality NativeQuality() const { return m_clientQualityResolver.GetClientQuality(); }
    ContentLocale NativeLocale() const {
        return m_currentLanguage
                   ? LocaleUtils::GetContentLocaleForLocalisationManagerSupportedLanguage(m_currentLanguage())
                   : LocaleUtils::k_defaultLocale;
    }
    PermutationSet CreateDefaultPermutationSet() const {
        PermutationSet set;
        set.Version().SetName(VersionUtils::CurrentVersion());
        set.Platform().SetName(PlatformUtils::GetPermutationForContentPlatform(NativePlatform()));
        set.Quality().SetName(QualityUtils::GetPermutationForContentQuality(NativeQuality()));
        set.Locale().SetName(LocaleUtils::GetPermutationForContentLocale(NativeLocale()));
        return set;
    }
    // Packs that are known already stay as they are.
    void ChangeLocale(ContentLocale locale) {
        ActivePermutations.Locale().SetName(LocaleUtils::GetPermutationForContentLocale(locale));
    }

private:
    IClientQualityResolver& m_clientQualityResolver;
    LanguageCode m_currentLanguage;
};

}  // namespace Velmora::Content
