#pragma once

#include "engine/base/event.h"

namespace Velmora {

enum class PermissionState { Undetermined, Granted, Denied };

// Base of whoever asks the player for one of the platform's permissions.
class PermissionService {
public:
    virtual ~PermissionService() = default;

    engine::Event<PermissionState> OnPermissionChangedEvent;

    virtual PermissionState Response() const = 0;
    virtual bool IsPermissionRequestPermitted() const = 0;
    virtual bool ShouldAskPermission() const = 0;
    // False when the player was not asked.
    virtual bool TryAskPermission() = 0;

    bool HasResponse() const { return Response() != PermissionState::Undetermined; }
    bool PermissionGranted() const { return Response() == PermissionState::Granted; }
    bool PermissionDenied() const { return Response() == PermissionState::Denied; }
};

}  // namespace Velmora
