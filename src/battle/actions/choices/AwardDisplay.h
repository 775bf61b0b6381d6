#pragma once
#include "engine/core/Ref.h"
#include "foundation/records/JSONSerializable.h"

#include <functional>
#include <string>
#include <vector>

class GUICard;
class GUICardListDisplay;
class ServerCard;

// Shows the cards that the player has gained in a battle, over the board. Does nothing without a screen.
class AwardDisplay {
  public:
    using CardRef = engine::Ref<GUICard>;

    void Show(const std::string& title, const RecordList<ServerCard>& cards);
    const std::vector<CardRef>& Cards() const { return _cards; }
    void Hide();

    static void Reveal(GUICard& card, bool reveal);
    static void PlayFlare(GUICard& card, std::function<void()> complete = {});
    static void ShowNumber(GUICard& card);

  private:
    engine::Ref<GUICardListDisplay> _display{};
    std::vector<CardRef> _cards{};
};
