#pragma once

// What game classes do for the test suites: they let suites call them, and tell what has happened.
//
//     void ScreenCoveringController::OnCreated() {
//         LET_TESTS_CALL(this);                                       // its methods are listed in game_methods.cpp
//     }
//     TELL_TESTS(Rivet::RivetEventDefs::Tutorial::TutorialStarted{.TutorialID = id});
//
// Only builds with the switch RIVET have either of them; in the players' game nothing is left of these lines.
#ifdef RIVET

#include "autotest/hooks/rivet_event_defs.h"
#include "autotest/hooks/rivet_registrar.h"

#define LET_TESTS_CALL(object) ::Velmora::Rivet::RivetRegistrar::RegisterInstance(object)
#define TELL_TESTS(...) ::Velmora::Rivet::RivetEvents::PostEvent(__VA_ARGS__)

#else

#define LET_TESTS_CALL(object) static_cast<void>(0)
#define TELL_TESTS(...) static_cast<void>(0)

#endif
