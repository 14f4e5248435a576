/*
 * Puts names together from three lists and a weighted choice of formats, and gives each one out
 * only once. A name may hold the key of a text, which Localised replaces when it is shown, so the
 * stored name doesn't depend on the language.
 */
#include "events/league/random_bot_name_provider.h"

#include "core/utils/text_format.h"
#include "engine/base/resources.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

namespace {

std::string Pick(const std::vector<std::string>& list, RandomNumberProvider& random) {
    // An empty list takes a number too, so that the next ones don't change.
    const int drawn = random.Next(std::max(1, static_cast<int>(list.size())));
    return list.empty() ? std::string() : list[static_cast<std::size_t>(drawn)];
}

}  // namespace

RandomBotNameProvider::RandomBotNameProvider(RandomNumberProvider& random)
    : m_random(random), m_names(engine::Resources::Record<BotNames>(BotNames::k_path)) {
    const auto formatters = engine::Resources::Record<BotNameFormatters>(BotNameFormatters::k_path);
    for (const auto& formatter : formatters->BotFormatters) m_formats.AddItem(formatter.FormatString, formatter.Chance);
}

std::string RandomBotNameProvider::Draw() {
    std::vector<engine::JsonValue> parts;
    // One part is drawn from every list, whichever the format uses, so the number of draws here
    // stays the same.
    for (const auto* list : {&m_names->FirstNames, &m_names->LastNames, &m_names->NounsAndNicknames})
        parts.emplace_back(Pick(*list, m_random));
    return FormatText(m_formats.GetRandomItem(m_random), parts);
}

std::string RandomBotNameProvider::Next() {
    constexpr int k_mostTries = 200;
    std::string name = Draw();
    for (int tries = 1; m_usedNames.contains(name) && tries < k_mostTries; ++tries) name = Draw();
    // There are more opponents than names.
    const std::string drawn = name;
    // If "Marit" is taken, this gives "Marit 2", then "Marit 3".
    for (int number = 2; m_usedNames.contains(name); ++number) name = fmt::format("{} {}", drawn, number);
    m_usedNames.insert(name);
    return name;
}

std::string RandomBotNameProvider::Localised(const std::string& name) {
    const std::size_t bracket = name.find('['), end = name.find(']');
    if (bracket == std::string::npos || bracket == 0 || end == std::string::npos || end < bracket) return name;
    // The key begins one character before the bracket, with its L: in "Marit L[OF_GREY_SKERRY]"
    // the bracket is at 7, so 17 characters are taken from 6. A bracket at 0 has nothing before it
    // and is left as it is.
    const std::string key = name.substr(bracket - 1, end - bracket + 2);
    return name.substr(0, bracket - 1) + LocalisationUtils::GetLocalisedTextFromKey(key) + name.substr(end + 1);
}

}  // namespace Velmora
