#pragma once

#include <memory>
#include <string>

#include "engine/base/container.h"
#include "engine/base/json_mapping.h"
#include "engine/base/routine.h"
#include "progression/mentioned_names.h"
#include "story/tutorials/tutorial_action_type.h"
#include "story/tutorials/tutorial_restraints.h"

namespace Velmora::Tutorial {

// How a step is run: at once, as a routine that the tutorial waits for, or first the one and then the other.
enum class TutorialInvocationMethod { SYNC, ASYNC, SYNC_THEN_ASYNC };

// Why a tutorial ends before its last step.
enum class TutorialBreak {
    None,
    PlayerKnowsBetter,  // he has shown that he would rather do something else, and is left alone for good
    StageIsGone,        // what it was about has ended; it begins anew another time
};

// One small step of a tutorial: a pointer over a button, a wait for a tap, a word of advice. Made once for each entry
// of the data and run again whenever its tutorial is, so every run sets its state afresh.
class ITutorialAction : public engine::Tracked {
public:
    virtual TutorialActionType ActionType() const = 0;
    virtual TutorialInvocationMethod InvocationMethod() const = 0;
    virtual void InvokeSync() {}
    // A tutorial that is broken off destroys the routine where it stands: what it holds must clean up after itself.
    virtual engine::Routine InvokeAsync() { co_return; }

    // Asked while the tutorial waits for the step. Why it can't end as things are; empty when all is well.
    // A tutorial that is hindered for long steps aside.
    virtual std::string Hindrance() const { return {}; }
    virtual TutorialBreak Break() const { return TutorialBreak::None; }

    virtual void Populate(const engine::JsonValue& data, engine::JsonReader& reader) = 0;
    // What its data refers to by name.
    virtual MentionedNames Mentions() const { return {}; }
};

// Any part of the game may bring steps of its own. Their described fields are what data may say, and services come by
// Inject; those of a scene are looked up when the step runs (SceneService).
//
//     class TutorialActionRingBell : public TutorialAction<TutorialActionRingBell, TutorialActionType::RingBell> {
//     public:
//         void InvokeSync() override { m_bell->Ring(Times); }
//
//     private:
//         int Times = 1;
//         engine::Inject<Bell> m_bell;
//         DESCRIBE(TutorialActionRingBell, (), Times)
//     };
//     REGISTER_TUTORIAL_ACTION(TutorialActionRingBell);   // in the .cpp
template <class Class, TutorialActionType Type, TutorialInvocationMethod Method = TutorialInvocationMethod::SYNC>
class TutorialAction : public ITutorialAction {
public:
    static constexpr TutorialActionType k_type = Type;
    TutorialActionType ActionType() const override { return Type; }
    TutorialInvocationMethod InvocationMethod() const override { return Method; }
    void Populate(const engine::JsonValue& data, engine::JsonReader& reader) override {
        reader.Read(static_cast<Class&>(*this), data);
    }

protected:
    // What it takes from the player or puts before him is noted here, with what undoes it.
    TutorialRestraints& Restraints() const { return *m_restraints; }

private:
    engine::Inject<TutorialRestraints> m_restraints;
};

template <class Class, TutorialActionType Type>
using TutorialWait = TutorialAction<Class, Type, TutorialInvocationMethod::SYNC_THEN_ASYNC>;

// The classes of steps that data can name.
class TutorialActions {
public:
    using Maker = std::unique_ptr<ITutorialAction> (*)();
    static bool Register(TutorialActionType type, Maker maker);
    // None for a type that has no class.
    static std::shared_ptr<ITutorialAction> Make(TutorialActionType type);
};

#define REGISTER_TUTORIAL_ACTION(Class)                                                                       \
    [[maybe_unused]] static const bool k_registered_##Class = ::Velmora::Tutorial::TutorialActions::Register( \
        Class::k_type,                                                                                        \
        []() -> std::unique_ptr<::Velmora::Tutorial::ITutorialAction> { return std::make_unique<Class>(); })

}  // namespace Velmora::Tutorial
