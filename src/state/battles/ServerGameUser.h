#pragma once
#include "engine/data/EnumNames.h"
#include "engine/data/OrderedMap.h"
#include "foundation/records/JSONSerializable.h"

enum class UserStatus { Active, Win, Lose };
ENUM_NAMES(UserStatus, Active, Win, Lose)

// A participant of a battle.
class ServerGameUser : public IJSONSerializable {
  public:
    ServerGameUser() = default;
    explicit ServerGameUser(const engine::Json& node) { UpdateFromJSON(node); }
    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;

    int32_t UserID = 0;
    int32_t RealUserID = 0;  // who owns this party, if the server plays it for him; else the same as `UserID`
    std::string Name{};
    int32_t DeckID = 0;
    UserStatus Status = UserStatus::Active;
    int32_t CamDirection = 0;
    int32_t HandSize = 0, HandMaxSize = 0;
    int32_t DeckSize = 0, DiscardSize = 0, DeckMinSize = 0;
    engine::OrderedMap<std::string, int32_t> Consumables{};  // number of potions by kind: "heal", "power"

  private:
    void ReadStatus(std::string_view letter);
};

template <>
struct JSONTraits<ServerGameUser> : ShortIDTraits {};
