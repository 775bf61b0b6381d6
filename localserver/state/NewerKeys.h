#pragma once
#include "base/Json.h"

#include <initializer_list>
#include <string_view>

// What a newer version of the server has added to a record. This one keeps it as it is.
struct NewerKeys {
    NewerKeys() = default;
    NewerKeys(const Json& kept, std::initializer_list<std::string_view> known) : Members(kept) {
        for (const std::string_view key : known) Members.Remove(key);
    }
    bool operator==(const NewerKeys& other) const { return Members.IsSameAs(other.Members); }

    Json Members{};
};
