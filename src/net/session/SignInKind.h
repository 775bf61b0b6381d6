#pragma once
#include "engine/data/EnumNames.h"

// How the player has signed in to his account, and will again.
enum class SignInKind {
    none = 0,
    device = 1,  // the login that only this device knows
    password = 2,
    platform = 3
};
ENUM_NAMES(SignInKind, none, device, password, platform)
