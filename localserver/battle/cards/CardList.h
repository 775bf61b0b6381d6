#pragma once
#include "base/Json.h"
#include "battle/CardType.h"

#include <filesystem>
#include <initializer_list>
#include <map>
#include <string>

// The number of copies of a card; `Upgraded` of them are upgraded.
struct Copies {
    int Number = 0;
    int Upgraded = 0;
    bool operator==(const Copies&) const = default;
};

// All cards. The program that draws their pictures reads the same file.
class CardList {
  public:
    struct Card {
        int ID = 0;
        CardType Type = CardType::None;
        std::string SubType{};  // "he" heals, "po" gives power, "qu" is for the story ...
        std::string Class{};
        std::string Use{};  // of a resource: what it is used for, such as "potion"
        int Rarity = 0;
        bool IsForHeroes = false;  // a potion that heroes drink outside of battles
        bool HasUpgrade = false;
        bool IsBasic = false;   // fills up decks; players cannot own, find or make it
        bool IsUnique = false;  // comes only with a product of the store
        Json Values{};
        bool IsFound() const { return !IsBasic && !IsUnique; }  // in packs and in the workshop
        bool IsOfStory() const { return SubType == "qu"; }      // belongs to one playthrough of the story
        bool IsWorn() const {
            return Type == CardType::Weapon || Type == CardType::Armor || Type == CardType::Gear;
        }
        void AddMod(const std::string& mod);  // an empty text changes nothing
    };

    CardList() = default;
    explicit CardList(const std::filesystem::path& file);
    const std::map<int, Card>& All() const { return _cards; }
    const Card* Find(int id) const;
    bool IsOfStory(const Json& reward) const;
    // The compact record that clients read. `own`: values of a single copy, which replace the card's, by the
    // names of the fields: "id", "owner", "playTarget" ... With "upgrade" the record has the values of
    // the upgraded card.
    std::string Record(int id, Copies copies = {}, const Json& own = {}) const;
    // The record of a card that clients show as lent by the clan.
    std::string LentRecord(int id) const { return Record(id, {}, {{"sub", "cl"}}); }
    Json Catalogue() const;
    // A hash of all cards' records, so it changes when one of them does.
    const std::string& Edition() const { return _edition; }
    // The potions drunk in battles: those that heal, and those that give power.
    Json Potions() const;
    // What clients need for crafting: the cards that can be made, and from what.
    Json CraftPage() const;

  private:
    std::string StatesToExplain(const Card& card) const;
    Json RecordsOf(std::initializer_list<CardType> types, int leastRarity = 0) const;
    int Resource(const std::string& use, const std::string& heroClass = {}, int rarity = -1) const;

    std::map<int, Card> _cards{};
    std::string _edition{};
    Json _fields{};
    Json _upgradedFields{};
    Json _defaults{};
};
