#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "progression/parameter_provider.h"
#include "progression/prerequisite.h"
#include "progression/prerequisite_type.h"

// What the player can do about something that is locked: a message, and the way to what unlocks it.

namespace Velmora {

enum class KZRPrerequisiteProgressionActions { NoAction, ViewSpecialOffer, ViewTokenAndShopEvent };
DESCRIBE_ENUM(KZRPrerequisiteProgressionActions, NoAction, ViewSpecialOffer, ViewTokenAndShopEvent)

class IPrerequisiteAdvice {
public:
    virtual ~IPrerequisiteAdvice() = default;
    // What it is about.
    virtual const IPrerequisite& SourcePrerequisite() const = 0;
    virtual std::string Message() const = 0;
    virtual std::string ActionKey() const = 0;
};
using PrerequisiteAdviceList = std::vector<std::shared_ptr<IPrerequisiteAdvice>>;

// An advice that leads somewhere also has one of these. Whoever takes the player there asks for them, not for the
// action key: events of different kinds share one.
struct IViewSpecialOfferProgressionActionParameters {
    virtual ~IViewSpecialOfferProgressionActionParameters() = default;
    virtual const std::string& OfferID() const = 0;
};
struct IViewTokenAndShopEventProgressionActionParameters {
    virtual ~IViewTokenAndShopEventProgressionActionParameters() = default;
    virtual const std::string& InstanceID() const = 0;
    virtual const std::string& ChoiceID() const = 0;
};
struct IViewSeasonPassEventProgressionActionParameters {
    virtual ~IViewSeasonPassEventProgressionActionParameters() = default;
    virtual const std::string& InstanceID() const = 0;
    virtual int Tier() const = 0;
};

// Only a message; what leads somewhere derives from it.
class KZRPrerequisiteAdvice : public IPrerequisiteAdvice {
public:
    KZRPrerequisiteAdvice(PrerequisitePointer sourcePrerequisite, std::string message)
        : m_sourcePrerequisite(std::move(sourcePrerequisite)), m_message(std::move(message)) {}

    const IPrerequisite& SourcePrerequisite() const override { return *m_sourcePrerequisite; }
    std::string Message() const override { return m_message; }
    std::string ActionKey() const override { return std::string(engine::EnumName(ProgressionAction())); }
    virtual KZRPrerequisiteProgressionActions ProgressionAction() const {
        return KZRPrerequisiteProgressionActions::NoAction;
    }

private:
    PrerequisitePointer m_sourcePrerequisite;
    std::string m_message;
};

// Knows for each type of condition how to advise on it. Conditions are not judged here: bring those that are in the
// way.
class KZRPrerequisiteAdvisor {
public:
    // The parameters are those of the thing that is locked; none when it has none.
    using PrerequisiteAdviceDelegate =
        std::function<PrerequisiteAdviceList(const PrerequisitePointer&, const ParameterProvider*)>;

    virtual ~KZRPrerequisiteAdvisor() = default;

    // Whoever owns the offers, events or other things that unlock something brings the advice on them.
    void SetAdviceDelegate(PrerequisiteType type, PrerequisiteAdviceDelegate maker) {
        m_prerequisiteTypeToAdviceDelegate[type] = std::move(maker);
    }
    bool CanAdviseOnPrerequisiteType(PrerequisiteType type) const {
        return m_prerequisiteTypeToAdviceDelegate.contains(type);
    }
    PrerequisiteAdviceList GetAdviceForPrerequisites(const PrerequisiteList& prerequisites,
                                                     const ParameterProvider* parameters = nullptr) const;

private:
    std::unordered_map<PrerequisiteType, PrerequisiteAdviceDelegate> m_prerequisiteTypeToAdviceDelegate;
};

}  // namespace Velmora
