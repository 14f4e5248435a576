#pragma once

#include <vector>

#include "progression/prerequisite_provider.h"
#include "progression/raw_prerequisite.h"

namespace Velmora {

// Turns records of data into live prerequisites.
class KZRPrerequisiteFactory {
public:
    explicit KZRPrerequisiteFactory(IPrerequisiteProvider& provider) : m_provider(provider) {}
    IPrerequisiteProvider& Provider() const { return m_provider; }

    // Never none: the record's fallbacks stand in. Throws engine::DataError when the data does not fit the type.
    PrerequisitePointer CreatePrerequisiteFromRawData(const RawPrerequisite& raw) const;
    PrerequisiteList CreatePrerequisitesFromRawData(const std::vector<RawPrerequisite>& raws) const;
    // None for a type that nobody knows.
    PrerequisitePointer CreatePrerequisiteFromRawData(const TypedPrerequisite& raw) const;

private:
    IPrerequisiteProvider& m_provider;
};

}  // namespace Velmora
