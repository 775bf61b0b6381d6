/*
 * Turns the facts about a battle into JSON and back. The constructor reads the same keys that Save
 * writes, so a fact added to one has to be added to the other, or it is lost when a battle is
 * saved and loaded.
 */
#include "battle/told/Occasion.h"

Occasion::Occasion(const Json& saved)
    : Battle(int(saved["battle"].Int())),
      Player(int(saved["player"].Int())),
      PlayerName(saved["playerName"].Text()),
      OpponentName(saved["opponentName"].Text()),
      Defender(int(saved["defender"].Int())),
      Area(int(saved["area"].Int())),
      Level(int(saved["level"].Int())),
      Deck(int(saved["deck"].Int())),
      Challenge(saved["challenge"].Text()),
      IsTest(saved["test"].Int() == 1),
      MayRise(saved["mayRise"].Int() == 1),
      ExpiresAt(saved["expires"].Int()),
      Stakes(saved["stakes"]) {}

Json Occasion::Save() const {
    // Flags go out as 0 or 1, because the constructor takes only the number 1 for true.
    return {{"battle", Battle},         {"player", Player},
            {"playerName", PlayerName}, {"opponentName", OpponentName},
            {"defender", Defender},     {"area", Area},
            {"level", Level},           {"deck", Deck},
            {"challenge", Challenge},   {"test", int(IsTest)},
            {"mayRise", int(MayRise)},  {"expires", ExpiresAt},
            {"stakes", Stakes}};
}
