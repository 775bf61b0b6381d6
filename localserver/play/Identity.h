#pragma once
#include "base/Json.h"

struct Request;

// What a player changes about himself.
namespace Identity {

Json Rename(Request& request);  // for gems, and each new name costs more than the one before
// The player has been nowhere and answered nothing; what he owns stays his.
Json ResetStory(Request& request);

}  // namespace Identity
