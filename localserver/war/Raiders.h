#pragma once

struct Request;

// Villagers who raid the player's keep every few hours. Nobody watches: strength and chance decide.
namespace Raiders {

// Whoever has come since his last request.
void Come(Request& request);

}  // namespace Raiders
