#pragma once
#include "engine/data/EnumNames.h"

// What has led the player into his account, and will again.
enum class SignInKind {
    none = 0,
    device = 1,  // the login that only this device knows
    password = 2,
    platform = 3
};
ENUM_NAMES(SignInKind, none, device, password, platform)
