#pragma once

#include <string>
#include <vector>

#include "progression/parameter_provider.h"

namespace Velmora {

class KZREvent;

// The texts of one live event, as its popups show them. A text may speak of others: "{Grand Prize}" stands for the text
// of that name.
class KZREventLocalisationProvider {
public:
    void Init(const KZREvent& event, const std::vector<std::string>& keys);
    void Init(const engine::OrderedMap<std::string, std::string>& texts);

    // All but AddOrReplace are false, with an entry in the log, when they don't fit what is there.
    bool Add(const std::string& key, const std::string& text);
    void AddOrReplace(const std::string& key, const std::string& text);
    void Remove(const std::string& key) { m_localisations.RemoveParameter(key); }
    bool ReplaceKey(const std::string& oldKey, const std::string& newKey);
    bool DuplicateValue(const std::string& key, const std::string& newKey);

    // What the tokens stand for comes first. A missing or empty text says so, unless that is no fault.
    std::string GetLocalisation(const std::string& key, const ParameterProvider* tokens = nullptr,
                                bool warnIfMissing = true, bool warnIfEmpty = true) const;

private:
    ParameterProvider m_localisations;
};

}  // namespace Velmora
