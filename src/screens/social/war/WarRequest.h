#pragma once
#include "net/package/OrderKind.h"

#include <memory>

class VanePackage;

// A request to the server's page of the clans' war. `type` says what it asks for, such as "find".
std::shared_ptr<VanePackage> WarRequest(const char* type, OrderKind kind);
