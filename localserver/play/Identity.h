#pragma once
#include "base/Json.h"

struct Request;

// The player's name and his story.
namespace Identity {

Json Rename(Request& request);  // costs gems, more each time
// Begins the story anew: clears the player's areas and answers. He keeps what he owns, except for cards that
// the story will give him again.
Json ResetStory(Request& request);

}  // namespace Identity
