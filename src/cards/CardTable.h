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

// What hand, card display, discard replay and glows ask of the battle. Without one there is no hand, and a
// tap that somebody waits for comes by itself.
class CardTable : public engine::Upward<CardTable> {
  public:
    using CardPointer = std::shared_ptr<ServerCard>;

    virtual ~CardTable() = default;

    // The player's hand has changed. Static, since the widgets listen before there is a board.
    static engine::Event<const CardPointer&> PlayerHandCardAdded, PlayerHandCardRemoved,
        PlayerHandCardUpdated;  // the very record that is in the hand

    virtual int32_t HandSize() const { return 0; }
    virtual CardPlayer* SelectedHero() const { return nullptr; }  // of any side
    // By a card that strikes all who are in reach.
    virtual bool HitsAnybody(const CardPlayer&, const ServerCard&) const { return true; }
    // The reason why the card would change nothing, wherever the player aims it, or why there is none left to
    // play; else empty.
    virtual std::string WhyNoUse(const CardPlayer&, const ServerCard&) const { return {}; }
    virtual void PlayCard(const CardPointer&) {}
    virtual void RemoveCardFromHand(int32_t /*cardID*/) {}  // only the player's own

    // Catches the next tap anywhere, or goes on by itself after these real seconds (0: never), once. A new
    // wait takes the place of the last one. Gives the wait's number.
    virtual int32_t ModalEnable(std::function<void()> tapped, float /*seconds*/) {
        return _tap.Begin(std::move(tapped));
    }
    // ... while cards lie there to be read. Without a time it says that a tap is awaited.
    virtual int32_t LetRead(std::function<void()> read, float seconds) {
        return ModalEnable(std::move(read), seconds);
    }
    virtual void ModalDisable(int32_t wait = 0) { _tap.End(wait); }  // 0: whichever runs

    // On the card display: to be played by the selected hero, or only looked at.
    virtual void DisplayCards(const RecordList<ServerCard>&) {}
    virtual GUICardListDisplay* DisplayCardsInfo(const std::string& /*title*/,
                                                 const RecordList<ServerCard>&) {
        return nullptr;
    }
    virtual engine::Object* GlimmerPlace() { return nullptr; }  // below it the glimmers of a cast lie

  private:
    AnsweredTap _tap{};
};
