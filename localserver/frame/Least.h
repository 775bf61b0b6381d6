#pragma once
#include "base/Json.h"

struct Call;

// A plain server (--plain) says only what clients can't do without.
namespace Least {

// Removes the sections that the order has not asked for: clients get them with the next refresh.
void KeepAsked(const Call& call, Json& reply);
// Removes the members of records that have the values which clients assume for missing ones.
Json WithoutDefaults(const Json& reply);

}  // namespace Least
