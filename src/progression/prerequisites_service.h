#pragma once

#include <string_view>
#include <vector>

#include "progression/prerequisite_factory.h"

namespace Velmora {

// The one service through which the game asks whether conditions in its data hold. Prerequisites are made anew for each
// question; whoever asks often keeps a built list. Records after the one that decides are not even built.
// The context is the caller's own, if he has one; the standard one stands behind it.
class KZRPrerequisitesService {
public:
    KZRPrerequisitesService(const KZRPrerequisiteEvaluationService& standardContext,
                            const KZRPrerequisiteFactory& factory)
        : m_prerequisiteEvaluationService(standardContext), m_prerequisiteFactory(factory) {}

    const PrerequisiteEvaluationService& EvaluationService() const { return m_prerequisiteEvaluationService; }
    const KZRPrerequisiteFactory& Factory() const { return m_prerequisiteFactory; }

    // An empty list is met, unless told otherwise. Records of unknown types count as met here...
    template <class Raw>
    bool AreAllPrerequisitesMet(const std::vector<Raw>& raws, PrerequisiteEvaluationService* context = nullptr,
                                bool emptyListReturn = true) const {
        if (raws.empty()) return emptyListReturn;
        for (const Raw& raw : raws) {
            if (!IsPrerequisiteMet(raw, context)) return false;
        }
        return true;
    }
    // ...and decide nothing here.
    template <class Raw>
    bool IsAnyPrerequisiteMet(const std::vector<Raw>& raws, PrerequisiteEvaluationService* context = nullptr) const {
        for (const Raw& raw : raws) {
            const auto prerequisite = m_prerequisiteFactory.CreatePrerequisiteFromRawData(raw);
            if (prerequisite && prerequisite->IsMet(StackPrerequisiteEvaluationServices(context))) return true;
        }
        return raws.empty();
    }
    template <class Raw>
    bool IsPrerequisiteMet(const Raw& raw, PrerequisiteEvaluationService* context = nullptr) const {
        const auto prerequisite = m_prerequisiteFactory.CreatePrerequisiteFromRawData(raw);
        return !prerequisite || prerequisite->IsMet(StackPrerequisiteEvaluationServices(context));
    }
    bool AreAllPrerequisitesMet(const PrerequisiteList& prerequisites,
                                PrerequisiteEvaluationService* context = nullptr) const;
    bool IsAnyPrerequisiteMet(const PrerequisiteList& prerequisites,
                              PrerequisiteEvaluationService* context = nullptr) const;

    const PrerequisiteEvaluationService& StackPrerequisiteEvaluationServices(
        PrerequisiteEvaluationService* context) const;

private:
    const PrerequisiteEvaluationService& m_prerequisiteEvaluationService;
    const KZRPrerequisiteFactory& m_prerequisiteFactory;
};

// The same for built lists and any context.
struct KZRPrerequisiteUtils {
    static bool AreAllPrerequisitesMet(const PrerequisiteList& prerequisites,
                                       const PrerequisiteEvaluationService& context);
    static bool IsAnyPrerequisiteMet(const PrerequisiteList& prerequisites,
                                     const PrerequisiteEvaluationService& context);
};

}  // namespace Velmora
