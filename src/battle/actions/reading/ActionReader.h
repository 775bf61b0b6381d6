#pragma once
#include "battle/board/ActionKinds.h"

// Makes actions from the server's text. An element of an unknown type is left out. An action whose data are
// damaged still counts as confirmed, and performs with the values that were read before the damage.
class ActionReader : public ActionKinds {
  public:
    static ActionReader& Instance();  // becomes ActionKinds::Instance() before main()

    Actions Read(const std::shared_ptr<ServerGame>& game, engine::Object& container, const engine::Json& node,
                 ClientAction* own) override;
    bool IsBlackScreen(const ClientAction& action) const override;
    bool EndsTurnOrBattle(const ClientAction& action) const override;
    bool MayDecideBattle(const ClientAction& action) const override;

    // The keys that every element may carry, in the order in which they become post-actions.
    static std::vector<std::string_view> CommonKeys();
    static std::vector<std::string_view> CardChangeCodes();  // the codes of card changes within "ccs"

  private:
    static void ReadElement(ClientAction& action, const engine::Json& element);
};

// A time from the server, in seconds: at most 600, and 0 if the number is not finite.
float ReadSeconds(const engine::Json& value);
