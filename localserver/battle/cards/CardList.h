#pragma once
#include "base/Json.h"
#include "battle/CardType.h"

#include <filesystem>
#include <initializer_list>
#include <map>
#include <string>

// How many copies of a card, and how many of them are upgraded.
struct Copies {
    int Number = 0;
    int Upgraded = 0;
    bool operator==(const Copies&) const = default;
};

// The list of all cards, as the game's pictures are made from it too.
class CardList {
  public:
    struct Card {
        int ID = 0;
        CardType Type = CardType::None;
        std::string SubType{};  // "mi", "he" ...
        std::string Class{};
        std::string Use{};  // of a resource: what is made from it
        int Rarity = 0;
        bool IsForHeroes = false;  // drunk outside of battles
        bool HasUpgrade = false;
        bool IsBasic = false;   // fills up decks; nobody owns, finds or makes it
        bool IsUnique = false;  // comes with a product of the store, and from nowhere else
        Json Values{};
        bool IsFound() const { return !IsBasic && !IsUnique; }  // in packs, and made in the workshop
        bool IsOfStory() const { return SubType == "qu"; }      // comes with each telling, and goes with it
        bool IsWorn() const {
            return Type == CardType::Weapon || Type == CardType::Armor || Type == CardType::Gear;
        }
        void AddMod(const std::string& mod);  // none: nothing
    };

    CardList() = default;
    explicit CardList(const std::filesystem::path& file);
    const std::map<int, Card>& All() const { return _cards; }
    const Card* Find(int id) const;
    bool IsOfStory(const Json& reward) const;
    // The compact record that clients read. A copy in a battle has values of its own, by the names of the
    // fields: "id", "owner", "playTarget" ... With "upgrade" it has those of the upgraded card.
    std::string Record(int id, Copies copies = {}, const Json& own = {}) const;
    std::string LentRecord(int id) const { return Record(id, {}, {{"sub", "cl"}}); }  // shows who lends it
    Json Catalogue() const;
    const std::string& Edition() const { return _edition; }  // another one: a card has changed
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
