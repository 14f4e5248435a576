/*
 * Gathers advice by handing each condition to the maker kept for its type, and joins the results
 * in the order of the conditions.
 */
#include "progression/prerequisite_advice.h"

#include <iterator>

namespace Velmora {

PrerequisiteAdviceList KZRPrerequisiteAdvisor::GetAdviceForPrerequisites(const PrerequisiteList& prerequisites,
                                                                         const ParameterProvider* parameters) const {
    PrerequisiteAdviceList advice;
    for (const PrerequisitePointer& prerequisite : prerequisites) {
        const auto type = prerequisite ? ParsePrerequisiteType(prerequisite->PrerequisiteType()) : std::nullopt;
        const auto maker =
            type ? m_prerequisiteTypeToAdviceDelegate.find(*type) : m_prerequisiteTypeToAdviceDelegate.end();
        // Null conditions, unknown type names and types without a maker all end up here and add
        // nothing.
        if (maker == m_prerequisiteTypeToAdviceDelegate.end()) continue;
        std::ranges::move(maker->second(prerequisite, parameters), std::back_inserter(advice));
    }
    return advice;
}

}  // namespace Velmora
