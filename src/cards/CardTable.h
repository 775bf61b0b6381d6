#pragma once
#include "cards/AnsweredTap.h"
#include "engine/core/Event.h"
#include "engine/core/Upward.h"
#include "foundation/records/JSONSerializable.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

class CardPlayer;
class GUICardListDisplay;
class ServerCard;
namespace engine {
class Object;
}

// What the card widgets need from the battle. Without a battle there is no hand, and an awaited tap comes by
// itself.
class CardTable : public engine::Upward<CardTable> {
  public:
    using CardPointer = std::shared_ptr<ServerCard>;

    virtual ~CardTable() = default;

    // The player's hand has changed. Static, since the widgets listen before there is a board.
    static engine::Event<const CardPointer&> PlayerHandCardAdded, PlayerHandCardRemoved,
        PlayerHandCardUpdated;  // the argument is the record in the hand itself

    virtual int32_t HandSize() const { return 0; }
    virtual CardPlayer* SelectedHero() const { return nullptr; }  // the selected hero, of any side
    // Whether a card that strikes all units in reach would hit any.
    virtual bool HitsAnybody(const CardPlayer&, const ServerCard&) const { return true; }
    // Why the card would have no effect on any target, or that the potion is used up; else empty.
    virtual std::string WhyNoUse(const CardPlayer&, const ServerCard&) const { return {}; }
    virtual void PlayCard(const CardPointer&) {}
    virtual void RemoveCardFromHand(int32_t /*cardID*/) {}  // works only for the player's own cards

    // Calls `tapped` once: at the next tap anywhere, or after these real seconds (0: never). A new wait
    // replaces the last one. Returns the wait's number.
    virtual int32_t ModalEnable(std::function<void()> tapped, float /*seconds*/) {
        return _tap.Begin(std::move(tapped));
    }
    // The same while the player reads cards. If `seconds` is 0 or less, only a tap ends the wait, and a text
    // asks him to tap.
    virtual int32_t LetRead(std::function<void()> read, float seconds) {
        return ModalEnable(std::move(read), seconds);
    }
    virtual void ModalDisable(int32_t wait = 0) { _tap.End(wait); }  // 0: the current wait

    // These two show cards on the card display: to be played by the selected hero, or only looked at.
    virtual void DisplayCards(const RecordList<ServerCard>&) {}
    virtual GUICardListDisplay* DisplayCardsInfo(const std::string& /*title*/,
                                                 const RecordList<ServerCard>&) {
        return nullptr;
    }
    virtual engine::Object* GlimmerPlace() { return nullptr; }  // the parent for the glimmers of a cast card

  private:
    AnsweredTap _tap{};
};
