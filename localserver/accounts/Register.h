#pragma once
#include "base/Json.h"

class Accounts;
struct Call;

// The page "register": new accounts, logins and changes of credentials.
Json AnswerRegister(Accounts& accounts, const Call& call);
// The play request that links a running account to a sign-in service.
Json LinkService(Accounts& accounts, const Call& call);
