#pragma once
#include "foundation/records/JSONSerializable.h"

#include <any>
#include <memory>
#include <type_traits>
#include <vector>

// What an entry of a list shows. As() finds a record by its own class and by any of its bases, other objects
// by their own type only. Copies share the object.
class ListObject {
  public:
    ListObject() = default;
    ListObject(std::nullptr_t) {}
    template <class T>
    ListObject(std::shared_ptr<T> object) {
        if (!object) return;
        _address = object.get();
        if constexpr (std::is_base_of_v<IJSONSerializable, T>)
            _record = std::move(object);
        else
            _other = std::move(object);
    }
    template <class T>
    static ListObject Of(T value) {
        return std::make_shared<T>(std::move(value));
    }

    template <class T>
    std::shared_ptr<T> As() const {
        if constexpr (std::is_polymorphic_v<T>)
            if (_record) return std::dynamic_pointer_cast<T>(_record);
        const auto* other = std::any_cast<std::shared_ptr<T>>(&_other);
        return other ? *other : nullptr;
    }
    const void* Address() const { return _address; }
    explicit operator bool() const { return _address != nullptr; }
    friend bool operator==(const ListObject& a, const ListObject& b) { return a._address == b._address; }

  private:
    std::shared_ptr<IJSONSerializable> _record{};
    std::any _other{};
    const void* _address = nullptr;
};

template <class Range>
std::vector<ListObject> MakeListObjects(const Range& records) {
    return {std::begin(records), std::end(records)};
}
