#pragma once

#include <exception>
#include <stdexcept>
#include <string>

namespace Velmora::Rivet {

// A failure of the test framework, with the one that led to it.
class RivetException : public std::runtime_error {
public:
    explicit RivetException(const std::string& message = {}, std::exception_ptr cause = nullptr)
        : std::runtime_error(message), m_cause(std::move(cause)) {}
    const std::exception_ptr& Cause() const { return m_cause; }

private:
    std::exception_ptr m_cause;
};

// A step has failed.
class RivetTestActionFailedException : public RivetException {
    using RivetException::RivetException;
};
// A step that another one was made of.
class RivetInnerTestActionFailedException : public RivetException {
    using RivetException::RivetException;
};
class RivetExpectFailedException : public RivetException {
    using RivetException::RivetException;
};
// What was waited for did not happen, or something else did.
class RivetTestEventFailedException : public RivetException {
    using RivetException::RivetException;
};
// There is no such method.
class RivetTestMethodFailedException : public RivetException {
    using RivetException::RivetException;
};
// The tester has had enough.
class RivetTestAbortedException : public RivetException {
    using RivetException::RivetException;
};

}  // namespace Velmora::Rivet
