/*
 * Turns the bytes of one serialized object graph into a resource library. Records are read front
 * to back into tables keyed by id, for class members, objects, arrays and strings, while
 * references stay bare ids. Once the end record is reached, Read starts at the root object and
 * follows the ids to its entries and their texts. Whatever doesn't fit throws, and
 * ReadBinaryResourceLibrary turns that into a log entry and an empty result, so that no half-read
 * library gets out.
 */
#include "world/model/binary_resource_library.h"

#include <cstdint>
#include <map>
#include <stdexcept>
#include <vector>

#include "core/utils/log_utils.h"

namespace Velmora {

namespace {

// Walks through the records of such a file. An object may name others that come later, so that all are collected by
// their ids first and put together at the end.
class BinaryGraphReader {
public:
    explicit BinaryGraphReader(std::string_view bytes) : m_bytes(bytes) {}

    WorldBuilderResourceDataLibrary Read() {
        if (Byte() != k_header) throw std::runtime_error("it has no header");
        const std::int32_t root = Int();
        Skip(3 * 4);  // the header's id and the format's version
        // Records at the top level belong to no object or array, so there is no list for their
        // ids; the tables still get them. Whatever follows the end record isn't looked at.
        while (ReadRecord(nullptr)) {}

        const Object& library = Get(m_objects, root);
        const std::vector<std::int32_t>& entries = Get(m_arrays, Get(library, std::string("resourceData")));
        WorldBuilderResourceDataLibrary result;
        for (const std::int32_t id : entries) {
            if (id == k_null) continue;
            const Object& entry = Get(m_objects, id);
            result.resourceData.push_back(
                {Text(entry, "dataID"), Text(entry, "resourceID"), Text(entry, "unlockCriteria")});
        }
        return result;
    }

private:
    enum : std::uint8_t {
        k_header = 0,
        k_classWithId = 1,
        k_classWithMembersAndTypes = 5,
        k_string = 6,
        k_memberReference = 9,
        k_nullObject = 10,
        k_end = 11,
        k_library = 12,
        k_manyNullsShort = 13,
        k_manyNulls = 14,
        k_arrayOfObjects = 16,
        k_arrayOfStrings = 17,
        k_binaryArray = 7
    };
    static constexpr std::int32_t k_null = 0;            // ids are never 0
    using Object = std::map<std::string, std::int32_t>;  // ids by member

    // Reads one record; where it stands for values, their ids go into the list. False at the end of the file.
    bool ReadRecord(std::vector<std::int32_t>* values) {
        const std::uint8_t kind = Byte();
        const auto put = [values](std::int32_t id, std::uint32_t count = 1) {
            if (values) values->insert(values->end(), count, id);
        };
        switch (kind) {
            case k_end: return false;
            case k_library:
                Skip(4);
                String();
                // What was to come here comes next.
                return values ? ReadRecord(values) : true;
            case k_classWithMembersAndTypes: put(ReadClass()); return true;
            case k_classWithId: {
                const std::int32_t id = Int();
                // The second number names a class read earlier, whose member names are used again.
                // Unlike a reference to an object, it has to be known by now, or Get throws. The
                // names are held by reference while nested records may add classes, which a
                // std::map allows.
                ReadMembers(id, Get(m_classes, Int()));
                put(id);
                return true;
            }
            case k_string: {
                const std::int32_t id = Int();
                m_strings[id] = String();
                put(id);
                return true;
            }
            case k_memberReference: put(Int()); return true;
            case k_nullObject: put(k_null); return true;
            case k_manyNullsShort: put(k_null, Byte()); return true;
            case k_manyNulls: put(k_null, Count()); return true;
            case k_binaryArray: put(ReadBinaryArray()); return true;
            case k_arrayOfObjects:
            case k_arrayOfStrings: {
                const std::int32_t id = Int();
                ReadElements(id, Count());
                put(id);
                return true;
            }
            default: throw std::runtime_error(fmt::format("it has a record of the unknown kind {}", kind));
        }
    }

    std::int32_t ReadClass() {
        const std::int32_t id = Int();
        String();  // the class's name
        std::vector<std::string> members(Count());
        for (std::string& member : members) member = String();
        std::vector<std::uint8_t> types;
        for (std::size_t i = 0; i < members.size(); ++i) types.push_back(Byte());
        // The type bytes of all members come first and the further information after them, so one
        // loop can't do both.
        for (const std::uint8_t type : types) SkipTypeInformation(type);
        Skip(4);  // the library's id
        // Must stand before the members are read, since one of them may be an object of this same
        // class that refers to it by id.
        m_classes[id] = members;
        ReadMembers(id, members);
        return id;
    }

    // A nested object adds just its own id here, as its members go into a list of their own. For
    // three members, a string with id 5 and a run of two nulls give 5, 0, 0, which are matched to
    // the names in their order.
    void ReadMembers(std::int32_t id, const std::vector<std::string>& members) {
        std::vector<std::int32_t> values;
        while (values.size() < members.size()) {
            if (!ReadRecord(&values)) throw std::runtime_error("it ends within an object");
        }
        Object object;
        for (std::size_t i = 0; i < members.size(); ++i) object[members[i]] = values[i];
        m_objects[id] = std::move(object);
    }

    std::int32_t ReadBinaryArray() {
        const std::int32_t id = Int();
        if (Byte() != 0 || Int() != 1) throw std::runtime_error("it has an array of more than one dimension");
        const std::uint32_t length = Count();
        SkipTypeInformation(Byte());
        ReadElements(id, length);
        return id;
    }

    void ReadElements(std::int32_t id, std::uint32_t length) {
        std::vector<std::int32_t> values;
        while (values.size() < length) {
            if (!ReadRecord(&values)) throw std::runtime_error("it ends within an array");
        }
        m_arrays[id] = std::move(values);
    }

    void SkipTypeInformation(std::uint8_t type) {
        enum : std::uint8_t { k_primitive = 0, k_systemClass = 3, k_class = 4, k_primitiveArray = 7 };
        // Plain numbers are stored without a record around them, so ReadRecord would take their
        // bytes for record kinds.
        if (type == k_primitive || type == k_primitiveArray) throw std::runtime_error("it holds numbers, not texts");
        if (type == k_systemClass || type == k_class) String();
        if (type == k_class) Skip(4);
    }

    // A null reads as an empty text, but a member that is missing or that isn't a string throws.
    std::string Text(const Object& object, const std::string& member) const {
        const std::int32_t id = Get(object, member);
        return id == k_null ? std::string() : Get(m_strings, id);
    }
    template <class Map>
    static const typename Map::mapped_type& Get(const Map& map, const typename Map::key_type& key) {
        const auto found = map.find(key);
        if (found == map.end()) throw std::runtime_error(fmt::format("nothing stands there for {}", key));
        return found->second;
    }

    std::string_view Take(std::size_t count) {
        // m_at never passes the end, so the subtraction can't wrap, while m_at + count could. The
        // view points into the caller's bytes; String copies what it keeps.
        if (count > m_bytes.size() - m_at) throw std::runtime_error("it ends too early");
        m_at += count;
        return m_bytes.substr(m_at - count, count);
    }
    void Skip(std::size_t count) { Take(count); }
    std::uint8_t Byte() { return static_cast<std::uint8_t>(Take(1).front()); }
    // The lowest byte comes first: 01 02 00 00 gives 1 + 2 * 256 = 513. It is put together
    // unsigned, so that shifting into the top bit is well defined, and turned signed at the end.
    std::int32_t Int() {
        std::uint32_t value = 0;
        for (int shift = 0; shift < 32; shift += 8) value |= static_cast<std::uint32_t>(Byte()) << shift;
        return static_cast<std::int32_t>(value);
    }
    // Of things that each take at least a byte, so that a damaged file can't ask for all memory.
    std::uint32_t Count() {
        const std::int32_t count = Int();
        if (count < 0 || static_cast<std::size_t>(count) > m_bytes.size())
            throw std::runtime_error("a length is wrong");
        return static_cast<std::uint32_t>(count);
    }
    // The length comes in groups of seven bits, the lowest first, and a set top bit says that
    // another byte follows. AC 02 gives 44 + 2 * 128 = 300. When five bytes in a row have that bit
    // set, it throws.
    std::string String() {
        std::uint32_t length = 0;
        for (int shift = 0; shift < 35; shift += 7) {
            const std::uint8_t part = Byte();
            length |= static_cast<std::uint32_t>(part & 0x7F) << shift;
            if (!(part & 0x80)) return std::string(Take(length));
        }
        throw std::runtime_error("a length is wrong");
    }

    std::string_view m_bytes;
    std::size_t m_at = 0;
    std::map<std::int32_t, std::vector<std::string>> m_classes;  // their members
    std::map<std::int32_t, Object> m_objects;
    std::map<std::int32_t, std::vector<std::int32_t>> m_arrays;
    std::map<std::int32_t, std::string> m_strings;
};

}  // namespace

std::optional<WorldBuilderResourceDataLibrary> ReadBinaryResourceLibrary(std::string_view bytes,
                                                                         const std::string& source) {
    try {
        return BinaryGraphReader(bytes).Read();
    } catch (const std::exception& error) {
        LogUtils::ErrorLog(fmt::format("{} can't be read: {}", source, error.what()));
        return std::nullopt;
    }
}

}  // namespace Velmora
