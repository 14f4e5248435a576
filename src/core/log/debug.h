#pragma once

#include <exception>
#include <string>
#include <string_view>

#include <fmt/format.h>

#include "engine/scene/object.h"

namespace Velmora {

// Checks that cost nothing in the game; a development build may supply a provider that stops on them.
class IAssertProvider {
public:
    virtual ~IAssertProvider() = default;
    virtual void IsTrue(bool condition, std::string_view message = {}) = 0;
    virtual void IsFalse(bool condition, std::string_view message = {}) = 0;
    virtual void IsNotNull(const void* value, std::string_view message = {}) = 0;
};

class EngineAssertProvider : public IAssertProvider {
public:
    void IsTrue(bool, std::string_view) override {}
    void IsFalse(bool, std::string_view) override {}
    void IsNotNull(const void*, std::string_view) override {}
};

// A message about an object of a scene; the log entry names it.
struct EngineObjectPair {
    std::string Message;
    const engine::Object* EngineObject = nullptr;

    operator std::string() const { return EngineObject ? Message + " (" + EngineObject->Path() + ")" : Message; }
};

// The log of one class of the shared libraries, with levels that can be set class by class.
// Messages begin with the class and method: "[ConnectivityService - ProcessResponse] connected".
// Callable from any thread.
class IDebug {
public:
    virtual ~IDebug() = default;

    virtual IAssertProvider& Assert() = 0;
    virtual bool IsVerboseEnabled() const = 0;
    virtual bool IsErrorEnabled() const = 0;

    virtual void Verbose(const std::string& message) = 0;
    virtual void Debug(const std::string& message) = 0;
    virtual void Info(const std::string& message, const std::exception* exception = nullptr) = 0;
    virtual void Warn(const std::string& message, const std::exception* exception = nullptr) = 0;
    virtual void Error(const std::string& message, const std::exception* exception = nullptr) = 0;
    virtual void Fatal(const std::string& message) = 0;

    // Nothing is formatted when nobody would read it.
    template <class... Args>
    void VerboseFormat(fmt::format_string<Args...> format, Args&&... args) {
        if (IsVerboseEnabled()) Verbose(fmt::format(format, std::forward<Args>(args)...));
    }
    template <class... Args>
    void DebugFormat(fmt::format_string<Args...> format, Args&&... args) {
        Debug(fmt::format(format, std::forward<Args>(args)...));
    }
    template <class... Args>
    void InfoFormat(fmt::format_string<Args...> format, Args&&... args) {
        Info(fmt::format(format, std::forward<Args>(args)...));
    }
    template <class... Args>
    void WarnFormat(fmt::format_string<Args...> format, Args&&... args) {
        Warn(fmt::format(format, std::forward<Args>(args)...));
    }
    template <class... Args>
    void ErrorFormat(fmt::format_string<Args...> format, Args&&... args) {
        Error(fmt::format(format, std::forward<Args>(args)...));
    }
    template <class... Args>
    void FatalFormat(fmt::format_string<Args...> format, Args&&... args) {
        Fatal(fmt::format(format, std::forward<Args>(args)...));
    }
};

}  // namespace Velmora
