/*
 * Sets out what a permission service must answer and do, and derives three yes-or-no questions
 * from the one state that Response() gives.
 */
#pragma once

#include "engine/base/describe.h"
#include "engine/base/event.h"

namespace Velmora {

enum class PermissionState { Undetermined, Granted, Denied };
DESCRIBE_ENUM(PermissionState, Undetermined, Granted, Denied)

// Base of services that ask the player for a permission of the platform.
class PermissionService {
public:
    virtual ~PermissionService() = default;

    engine::Event<PermissionState> OnPermissionChangedEvent;

    virtual PermissionState Response() const = 0;
    virtual bool IsPermissionRequestPermitted() const = 0;
    virtual bool ShouldAskPermission() const = 0;
    virtual bool TryAskPermission() = 0;

    // Nothing is stored here; each call asks Response() anew. While that is Undetermined all three
    // are false, so !PermissionGranted() doesn't mean that the player refused.
    bool HasResponse() const { return Response() != PermissionState::Undetermined; }
    bool PermissionGranted() const { return Response() == PermissionState::Granted; }
    bool PermissionDenied() const { return Response() == PermissionState::Denied; }
};

}  // namespace Velmora
