#pragma once
// Everything that sending a request takes.
#include "engine/net/HttpClient.h"
#include "engine/net/HttpLog.h"
#include "engine/net/HttpReply.h"
#include "engine/net/HttpRequest.h"
