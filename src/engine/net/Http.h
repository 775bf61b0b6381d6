#pragma once
// Includes all that is needed to send a request.
#include "engine/net/HttpClient.h"
#include "engine/net/HttpLog.h"
#include "engine/net/HttpReply.h"
#include "engine/net/HttpRequest.h"
