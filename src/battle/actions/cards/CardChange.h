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

RecordList<ServerCard> ReadCards(const engine::Json& change);  // the cards under "cs" that have an id

// Reads the numbers of a text like "12|1"; a missing or empty part is 0. Returns none for a damaged text, and
// logs it.
using Numbers = std::optional<std::array<int32_t, 3>>;
Numbers ReadNumbers(const engine::Json& text);

bool IsInHand(int32_t cardID);                       // true if the player holds the card
std::shared_ptr<ServerCard> InPlay(int32_t cardID);  // none if the card is not in play
GameHero* HeroOf(const ServerCard& card);            // the hero on whom the card lies, if he is on the board

}  // namespace CardChange
