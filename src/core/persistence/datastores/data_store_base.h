#pragma once

#include <string>
#include <utility>

#include "core/persistence/json/naming.h"
#include "engine/base/event.h"
#include "engine/base/json_mapping.h"

namespace Velmora {

// Base of the small records that services keep on the device: one class a store, one file a store class.
// Values are changed through SetField, so that changes are heard:
//
//     class LanguageDataStore : public DataStoreBase {
//     public:
//         void SetLanguage(std::string code) { SetField(m_language, std::move(code), "Language"); }
//     ...
//         DESCRIBE(LanguageDataStore, (), m_language)
//     };
//
// A store with `static constexpr bool k_isUnencrypted = true;` is kept as plain text. The class's full name names the
// file; one that was moved keeps its old name with k_typeName.
class DataStoreBase {
public:
    using Naming = PropertyNames;

    virtual ~DataStoreBase() = default;

    // The store and the name of the property that has a new value.
    engine::Event<DataStoreBase&, const std::string&> PropertyChanged;

protected:
    template <class T>
    void SetField(T& field, T value, const std::string& propertyName) {
        if (field == value) return;
        field = std::move(value);
        PropertyChanged(*this, propertyName);
    }
};

}  // namespace Velmora
