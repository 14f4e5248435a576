#pragma once

#include <string>
#include <vector>

#include "backend/models/content_models.h"

namespace Velmora {

// What the backend client tells the backend about this game. Where the backend is, the client knows itself.
class IGMConfigProvider {
public:
    virtual ~IGMConfigProvider() = default;
    virtual const std::string& GameCode() const = 0;
    virtual const std::string& DefaultLanguage() const = 0;
    virtual const std::vector<std::string>& FallbackLanguages() const = 0;
    virtual VendorType Vendor() const = 0;
    virtual const std::string& ClientVersion() const = 0;
    virtual const std::string& Scale() const = 0;
};

}  // namespace Velmora
