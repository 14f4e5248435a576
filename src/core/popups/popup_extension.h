#pragma once

namespace Velmora {

// Something that a popup keeps for its maker as long as it lives.
class BasePopupExtension {
public:
    virtual ~BasePopupExtension() = default;
};

}  // namespace Velmora
