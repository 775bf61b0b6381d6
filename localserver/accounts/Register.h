#pragma once
#include "base/Json.h"
#include "base/Secrets.h"

#include <vector>

class Accounts;
struct Call;

// The page "register": new accounts, logins and changes of credentials.
Json AnswerRegister(Accounts& accounts, const Call& call);
// The passwords in a request for "register", with the stored hash for each password that will be checked. A
// password for an unknown address is hashed as well, so that the time of the answer doesn't tell whether the
// address has an account. Leaves out a new password if the name or the address will be refused.
std::vector<Password> PasswordsOf(const Accounts& accounts, const Call& call);
// The play request "loginService": links the player's account to a sign-in service.
Json LinkService(Accounts& accounts, const Call& call);
