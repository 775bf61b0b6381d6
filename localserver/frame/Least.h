#pragma once
#include "base/Json.h"

struct Call;

// A plain server (--plain) says only what clients can't do without.
namespace Least {

// Removes the sections that the order has not asked for: clients get them with the next refresh.
void KeepAsked(const Call& call, Json& reply);
// Leaves out members that have their default value, which clients assume when a member is missing.
Json WithoutDefaults(const Json& reply);

}  // namespace Least
