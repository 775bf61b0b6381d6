#pragma once
#include "engine/core/Clock.h"
#include "engine/data/OrderedMap.h"
#include "foundation/records/JSONSerializable.h"
#include "state/cards/ServerHeroEquipment.h"
#include "state/codes/CardCodes.h"

#include <array>
#include <map>
#include <optional>

class ServerCard;
class ServerHero;
class VanePackage;

// Three heroes, the cards that they play, and what they wear. The record is the server's; the player edits a
// working copy of it (ServerDeckSaving.cpp). A save or a battle's start replaces the record: look it up by
// its id.
class ServerDeck : public IJSONSerializable {
  public:
    static constexpr int HeroSlots = 3, EquipmentPlaces = 2;
    template <class Value>
    using ByClass = engine::OrderedMap<HeroClass, Value>;

    ServerDeck() = default;
    explicit ServerDeck(int32_t deckID);
    std::shared_ptr<ServerDeck> Copy() const;
    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;
    void ReadCards(const std::string& text, char separator);  // "101=2;102=1"
    void UpdateDeckClasses();
    void UpdateCount();

    // ---- editing ----
    void SetName(const std::string& name);
    void AddCard(int32_t card);  // does nothing if the deck rules forbid it
    void RemoveCard(int32_t card);
    void SetCardNumber(int32_t card, int32_t number);  // does not check the deck rules
    // 0 empties the slot, but leaves the equipment in it. A hero who replaces one of another class does not
    // take over his equipment. Returns how many cards of the new hero's class have found no room in the deck.
    int32_t SetHeroID(int slot, int32_t hero);
    bool SetHeroEquipmentID(int slot, int place, int32_t card);  // returns whether the equipment has changed
    void ClearDeck();
    void CopyHeroAndCardDataFrom(const ServerDeck& deck);

    // ---- deck rules ----
    bool CanAddCard(int32_t card) const;
    bool CanAddCard(const ServerCard& card) const;
    bool CanAddEquipmentCard(const ServerCard& card, int slot) const;
    bool HasMinClassCardsPerHero(int32_t minPerHero) const;  // two heroes of one class need twice as many

    int32_t GetCardNumber(int32_t card) const;  // copies in the deck, including those that its heroes wear
    int32_t GetMythicCardNumber(HeroClass hero) const { return MythicCardsPerClass.Get(hero); }
    int32_t GetHeroEquipmentID(int slot, int place) const;
    RecordList<ServerCard> GetHeroEquipment(int slot) const;
    int32_t HeroReqLevel() const;  // level of the deck's best hero; -1 without heroes
    bool HasHero(int32_t hero) const;
    bool IsSlotVisible(int slot) const;
    int32_t GetHeroCount() const;
    int GetFirstVisibleSlot() const;  // the first visible slot that has a hero; -1: none
    HeroClass GetSlotClass(int slot) const;
    bool IsEmpty() const;
    std::string GetPrintName() const;
    std::string ToString() const;  // "101=4,102=2"
    void AddToVanePackage(VanePackage& package, const std::string& prefix) const;

    // ---- working copy ----
    std::shared_ptr<ServerDeck> StartDraftVersion();
    const ServerDeck& GetDisplayVersion() const { return Saving ? *Saving : Work ? *Work : *this; }
    void SaveToServer();
    void SaveEdits();  // sends the working copy if it differs from this deck
    // Saves the working copy that a screen edits, also if an answer has replaced this record since the copy
    // was made.
    void SaveEdits(const std::shared_ptr<ServerDeck>& copy);
    void SendWithBattle(const std::shared_ptr<ServerDeck>& copy) { Work = Saving = copy; }
    bool EqualsContents(const ServerDeck& deck) const;

    // ---- what the editor offers ----
    void OfferCards(RecordList<ServerCard> cards);
    bool IsNews(const ServerCard& card) const;  // the card has come since the player last looked at the deck

    // ---- badges for new cards ----
    void MarkAsViewed();
    void ResetNewCards() { NewCards = NewEquipment = EmptyCards = EmptyEquipment = false; }
    void MarkNewCards(HeroClass) { NewCards = true; }
    void MarkNewEquipment(HeroClass) { NewEquipment = true; }
    bool HasNewCards(HeroClass hero);
    bool HasNewEquipment(int slot, int place);  // `place` -1: in any place
    bool HasAvailableEquipment(int slot, int place);

    int32_t DeckID = 0;
    std::string Name{};
    int32_t CardCount = 0;  // only cards that a hero of the deck can play
    std::array<int32_t, HeroSlots> HeroIDs{};
    engine::OrderedMap<int, ServerHeroEquipment> HeroEquipment{};
    engine::OrderedMap<int32_t, int32_t> CardIDs{};  // number of copies by card
    bool Valid = false;
    ByClass<int32_t> Classes{};  // number of cards of each hero's class, and of `HeroClass::All`
    engine::OrderedMap<int, std::shared_ptr<ServerHero>> Heroes{};
    bool Changed = false;
    std::shared_ptr<ServerDeck> Work{}, Saving{};
    // Only in a working copy: the deck when the player began to edit it, in DeckMerger's text form.
    std::string Seen{};
    ByClass<int32_t> MythicCardsPerClass{};
    bool NewCards = false, NewEquipment = false, EmptyCards = false, EmptyEquipment = false;
    int32_t RarityMin = 4, RarityMax = 0;
    ByClass<int32_t> ClassRarityMin{}, ClassRarityMax{};
    engine::Clock::Ticks LastViewed = 0;
    std::optional<std::vector<int32_t>> FilterHeroIDs{};
    RecordList<ServerCard> CardsAvailable{};  // set by OfferCards

  private:
    std::shared_ptr<ServerCard> OwnedCard(int32_t card) const;
    bool Lists(int slot) const;  // the slot's hero passes the filter
    void Edited();
    void WearAgain(int slot, int32_t hero);
    int32_t DropSurplus(HeroClass hero);
    void CountCard(const ServerCard& card, int32_t copies);
    void RefreshActualNewCards();
    static constexpr size_t Places = size_t(HeroSlots) * EquipmentPlaces;
    static int32_t Sum(const std::array<int32_t, Places>& counts, int slot, int place);

    ByClass<int32_t> _actualNewCardsByClass{};
    std::array<int32_t, Places> _actualNewEquipmentBySlot{}, _actualEquipmentBySlot{};
    bool _needRefresh = true;
    // Equipment of heroes who were taken out during this edit, by hero.
    std::map<int32_t, ServerHeroEquipment> _gearOf{};
};
