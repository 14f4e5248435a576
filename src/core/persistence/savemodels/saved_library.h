#pragma once

#include "core/utils/library.h"

namespace Velmora {

// A library inside a saved model: a copy of the model has records of its own.
template <class Value>
class SavedLibrary : public Library<Value> {
public:
    SavedLibrary() = default;
    SavedLibrary(const SavedLibrary& other) : Library<Value>() { CopyFrom(other); }
    SavedLibrary(SavedLibrary&&) noexcept = default;
    SavedLibrary& operator=(SavedLibrary&&) noexcept = default;
    SavedLibrary& operator=(const SavedLibrary& other) {
        if (this == &other) return *this;
        this->Clear();
        CopyFrom(other);
        return *this;
    }

private:
    void CopyFrom(const SavedLibrary& other) {
        for (const Value& entry : other) this->Add(Value(entry));
    }
};

}  // namespace Velmora
