/*
 * Supplies cards for tests that go through many of them. CardOf joins the values of a list entry
 * into one record, separated by "|", and lets ServerCard parse it, so the card takes the same way
 * in as one from a server. MadeCards builds its cards mostly by hand, through two small helpers
 * that fill in common values and return the card for further changes. Nothing is shared between
 * calls: each builds new cards.
 */
#pragma once
#include "engine/data/Files.h"
#include "state/cards/HeroCard.h"
#include "state/cards/ServerHero.h"
#include "state/store/ServerIAPProduct.h"
#include "support/CardTexts.h"

#include <fmt/format.h>

#include <fstream>
#include <sstream>
#include <string>

inline std::string WholeFile(const std::string& path) {
    std::ostringstream text;
    // Binary mode keeps the line ends as they are in the file. A file that cannot be opened gives
    // an empty string, just like an empty one.
    text << std::ifstream(path, std::ios::binary).rdbuf();
    return text.str();
}

// Makes a card from an entry of a card list, by way of the record that a server sends.
inline std::shared_ptr<ServerCard> CardOf(const engine::Json& card, const engine::Json& list) {
    std::string text;
    // The list's "fields" decide the order of the record, not the card, and a key the card lacks
    // takes the list's default. With fields id and name, an id of 7 and a default name of x, the
    // record is "7|x".
    const auto add = [&](const engine::Json& field) {
        const std::string name(field.View());
        // A card without a catalogue of its own uses its id there, not the list's default.
        const std::string key = name == "catalogue" && !card.Has("catalogue") ? "id" : name;
        const engine::Json value = card.Has(key) ? card[key] : list["defaults"][name];
        text += (text.empty() ? "" : "|") + std::string(value.View());
    };
    for (const engine::Json& field : list["fields"]) add(field);
    // The fields of the upgrade are appended only if the card has an upgraded text; otherwise the
    // record ends earlier.
    if (card.Has("upgradedText"))
        for (const engine::Json& field : list["upgradedFields"]) add(field);
    return std::make_shared<ServerCard>(TextNode(text));
}

// Cards that no card list holds, at least one of each kind: rewards, heroes, products, empty places, and
// cards as they are in a battle.
inline RecordList<ServerCard> MadeCards() {
    using enum DetailedCardType;
    RecordList<ServerCard> cards;
    // The reference points to the card itself, which the list holds by shared pointer, so it stays
    // valid while the list grows. The id follows from the list's size after the push: the first
    // card gets 901. Cards pushed without this helper count as well, so the first innate card, in
    // tenth place, gets 910.
    const auto add = [&](DetailedCardType type, std::string name, std::string text = {}) -> ServerCard& {
        cards.push_back(std::make_shared<ServerCard>(type));
        ServerCard& card = *cards.back();
        card.CardID = 900 + static_cast<int>(cards.size());
        card.Name = std::move(name);
        card.Text = std::move(text);
        card.Number = 1;
        return card;
    };
    // Fills in what ability cards have in common. Callers overwrite single values afterwards
    // through the returned reference, as the lent card does with its image and class.
    const auto ability = [&](DetailedCardType type, CardSubType sub, std::string name, int rarity,
                             std::string text) -> ServerCard& {
        ServerCard& card = add(type, std::move(name), std::move(text));
        card.MainType = CardMainType::Ability;
        card.SubType = sub;
        card.Rarity = rarity;
        card.Class = HeroClass::All;
        card.Image = "default";
        return card;
    };
    ability(AbilityUpgrade, CardSubType::Ability, "Second Breath", 0, "Move 3 more tiles this turn.")
        .IsUpgrade = true;
    for (const int rarity : {0, 2, 4})
        ability(Revenge, CardSubType::Revenge, "Last Word", rarity, "Hit whoever hit you.");
    ServerCard& burning =
        ability(Special, CardSubType::Special, "Burning", 0, "Takes fire damage at the end of its turn.");
    burning.Power = -1;
    burning.ExpireCountTotal = -2;
    ServerCard& lent = ability(Ability, CardSubType::Clan, "Osric Vane", 0, "Osric joins you for 3 turns.");
    lent.Image = "fighter";
    lent.Class = HeroClass::Fighter;
    ServerCard& junk = ability(Ability, CardSubType::Ability, "Cold Feet", 2, "Does nothing. Discard it.");
    junk.IsJunk = true;
    junk.Class = HeroClass::Mage;
    ability(NA, CardSubType::NA, "Unknown", 0, "");
    // Goes through the record parser instead of the helpers, so its id comes from the record. The
    // numbers are positions of fields, and each pair replaces the text at one of them.
    cards.push_back(std::make_shared<ServerCard>(TextNode(BoltWith({{2, "Storm and Ember"},
                                                                    {7, "default"},
                                                                    {8, "4"},
                                                                    {9, "3"},
                                                                    {12, "RangeAll"},
                                                                    {15, "Deal 4 damage to everyone nearby."},
                                                                    {17, "ed=30;mrk=3"}}))));

    // Apart from their ids these cards differ in nothing but their class.
    for (const HeroClass hero : {HeroClass::Archer, HeroClass::Fighter, HeroClass::Mage, HeroClass::Priest,
                                 HeroClass::Rogue, HeroClass::All}) {
        ServerCard& innate = add(Innate, "Born to It", "+1 damage with the first attack of each turn.");
        innate.MainType = CardMainType::Innate;
        innate.Class = hero;
    }
    // Each text is split into three: "mage|Mage|4" gives "m" as mage, "hc" as Mage, and 4 as the
    // eighth value of "stats". The doubled braces in the format become single ones in the JSON.
    for (const char* hero :
         {"archer|Archer|3", "fighter|Fighter|1", "mage|Mage|4", "priest|Priest|1", "rogue|Rogue|1"}) {
        const auto parts = Util::Split(hero, '|');
        cards.push_back(std::make_shared<HeroCard>(engine::Json::Parse(fmt::format(
            R"({{"ID":11,"n":"Osric Vane","ns":"Osric","m":"{}","hc":"{}","l":3,"stats":"140|10|2|3|2|14|0|{}|3|2"}})",
            parts[0], parts[1], parts[2]))));
    }

    add(Gems, "Pouch of Gems").TextNumberValue = 120;
    add(Gold, "").TextNumberValue = 800;
    add(GoldCounter, "");
    add(WarToken, "").TextNumberValue = 40;
    add(Merchant, "");
    add(Crate, "Iron-bound Crate").Image = "crate_iron";
    // The name stays empty and the code of the pack goes into Text.
    for (const char* pack : {"cp", "cp2", "eq", "eqx5"}) add(Pack, "", pack);
    // The entries are only the inside of a JSON object; the ID and the braces are added below. As
    // these are raw strings, the \n in a name reaches the JSON parser as an escape and becomes a
    // line break there.
    for (const char* product :
         {R"("name":"Pouch of Gems","t":"gems","i":"gems_pouch","is":{"gems":100})",
          R"("name":"Thirty Days\nof Gems","t":"gemsTime","i":"gems_chest","is":{"gems":300,"gemsDay":20})",
          R"("name":"Premium","t":"premium","i":"promotion")",
          R"("name":"Climber's Chest","t":"progress","i":"gems_hoard")",
          R"("name":"Wayfarer's Pack","t":"starter","i":"starter")"})
        cards.push_back(std::make_shared<ServerIAPProduct>(
            engine::Json::Parse("{\"ID\":1," + std::string(product) + "}")));

    // The same item under two sub types, so apart from the id only the sub type can make a
    // difference.
    for (const CardSubType sub : {CardSubType::GPerma, CardSubType::GInstant}) {
        ServerCard& item = add(Consumable, "Honeyed Dawn", "Heal all heroes for 20 life.");
        item.MainType = CardMainType::Consumable;
        item.SubType = sub;
        item.Image = "honeyed_dawn";
        item.Rarity = 3;
    }
    ServerCard& siege = add(WarEffect, "Siege Weather", "All heroes lose 1 move while it rains.");
    siege.MainType = CardMainType::War;
    siege.Rarity = 1;

    add(Text, "");
    add(EquipmentEmpty, "", "Weapon");
    // Unlike the weapon place above, which keeps the Number of 1 from the helper, this one has 0.
    add(EquipmentEmpty, "", "Armor").Number = 0;
    // These cards replace the id that the helper gave them, with -1 here and 0 in the next loop.
    // Ids are therefore not unique in the whole list, and a test should not use them as keys.
    for (const auto type : {EquipmentWeapon, EquipmentArmor, EquipmentOther}) add(type, "").CardID = -1;
    for (const auto type : {WarAlly, WarBanner, WarLandmark, WarLevel}) add(type, "").CardID = 0;
    return cards;
}
