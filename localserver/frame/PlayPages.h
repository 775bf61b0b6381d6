#pragma once
#include "base/Json.h"

struct Call;
struct Session;
struct World;

// The page "play": calls the function for the request's "a".
namespace PlayPages {

Json Answer(World& world, const Session& session, const Call& call);

}  // namespace PlayPages
