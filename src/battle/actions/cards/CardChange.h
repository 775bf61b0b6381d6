#pragma once
#include "engine/data/Json.h"
#include "foundation/records/JSONSerializable.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string_view>

class GameHero;
class ServerCard;

// Reads the server's changes of cards, and finds the cards that they name.
namespace CardChange {

RecordList<ServerCard> ReadCards(const engine::Json& change);  // under "cs", without those that have no id

// The numbers of a text like "12|1"; a part that is missing or empty is 0. None, with a line in the log, for
// a damaged one.
using Numbers = std::optional<std::array<int32_t, 3>>;
Numbers ReadNumbers(const engine::Json& text);

bool IsInHand(int32_t cardID);                       // of the player
std::shared_ptr<ServerCard> InPlay(int32_t cardID);  // or none
GameHero* HeroOf(const ServerCard& card);            // the hero on whom the card lies, if he is on the board

}  // namespace CardChange
