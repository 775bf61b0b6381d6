#pragma once
#include "base/Json.h"

// Keys of a record that only a newer version of the server knows. They are stored again without a change.
struct NewerKeys {
    bool operator==(const NewerKeys& other) const { return Members.IsSameAs(other.Members); }

    Json Members{};
};
