#pragma once
#include <cstdint>
#include <string>
#include <vector>

// Lines of the battle log for turns, damage outside of attacks, deaths, expired cards and the server's
// messages. Nothing is written for a hero who is not on the board.
namespace LogActionMisc {

void RecordNewTurn(bool enemy);
void RecordDamage(int32_t heroID, int32_t damage);
void RecordKill(int32_t heroID);
void RecordExpire(int32_t heroID, const std::vector<std::string>& cardNames);
void RecordRuleMessage(const std::string& message);

}  // namespace LogActionMisc
