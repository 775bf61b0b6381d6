#pragma once
#include "base/Json.h"

#include <initializer_list>
#include <string_view>

// Keys of a record that only a newer version of the server knows. They are stored again without a change.
struct NewerKeys {
    NewerKeys() = default;
    NewerKeys(const Json& kept, std::initializer_list<std::string_view> known) : Members(kept) {
        for (const std::string_view key : known) Members.Remove(key);
    }
    bool operator==(const NewerKeys& other) const { return Members.IsSameAs(other.Members); }

    Json Members{};
};
