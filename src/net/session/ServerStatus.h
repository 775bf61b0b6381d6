#pragma once
#include "engine/data/EnumNames.h"

enum class ServerStatus {
    disabled = 0,
    disconnected = 1,
    registering = 2,
    loggingIn = 3,
    startingSession = 4,
    resumingSession = 5,
    connected = 6
};
ENUM_NAMES(ServerStatus, disabled, disconnected, registering, loggingIn, startingSession, resumingSession,
           connected)

// The kind of device, under the names that requests use.
enum class VaneDeviceType {
    unknown = 0,
    android = 1,
    ios = 2,
    web = 3,
    editor = 4,
    clientwin = 5,
    clientosx = 6
};
ENUM_NAMES(VaneDeviceType, unknown, android, ios, web, editor, clientwin, clientosx)

// Whether the game signs in with the stored identity at its start.
enum class LoginBehaviourType { requireLogin = 0, autoLogin = 1 };
ENUM_NAMES(LoginBehaviourType, requireLogin, autoLogin)
