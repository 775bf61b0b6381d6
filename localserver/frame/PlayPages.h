#pragma once
#include "base/Json.h"

struct Call;
struct Session;
struct World;

// The page "play": one function for each request, named by its "a".
namespace PlayPages {

Json Answer(World& world, const Session& session, const Call& call);

}  // namespace PlayPages
