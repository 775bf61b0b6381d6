/*
 * Loads the cards from their authored file and turns them into the compact texts and pages that
 * clients read. The constructor fills one map by card number, adds hints derived from each card's
 * rules to its "mods", and hashes the finished records into the edition. After that, the queries
 * only read this map: Record joins a card's values in the order of fields that the file sets, and
 * the catalogue, the potions and the craft page are built from such records.
 */
#include "battle/cards/CardList.h"

#include "base/Secrets.h"
#include "base/authored/Authored.h"
#include "battle/Reward.h"

#include <algorithm>
#include <set>
#include <stdexcept>
#include <utility>

namespace {

// Rarities count from 0, so the highest is 4 and Epic is the last but one.
constexpr int Rarities = 5, Epic = 3;

// The keys of the classes on the craft page, each with the letter that cards have in "class".
constexpr std::pair<const char*, const char*> Classes[] = {
    {"archer", "a"}, {"fighter", "f"}, {"mage", "m"}, {"priest", "p"}, {"rogue", "r"}};

// What is different on an upgraded copy.
Json UpgradedValues(const Json& card) {
    Json values{{"power", card["upgradedPower"]},
                {"attackValue", card["upgradedAttackValue"]},
                {"text", card["upgradedText"]}};
    values.Merge(card["upgraded"]);
    return values;
}

// What a worn piece adds to a hero's numbers, for clients that show him wearing it:
// "st=DamageMelee:4,Move:-1".
std::string NumbersWorn(const Json& card) {
    // "armor" and "damage" stand here twice because each counts for melee and missile alike:
    // "armor": 2 becomes "ArmorMelee:2,ArmorMissile:2".
    constexpr std::pair<const char*, const char*> Names[] = {{"armor", "ArmorMelee"},
                                                             {"armor", "ArmorMissile"},
                                                             {"armorMissile", "ArmorMissile"},
                                                             {"damage", "DamageMelee"},
                                                             {"damage", "DamageMissile"},
                                                             {"damageMelee", "DamageMelee"},
                                                             {"damageMissile", "DamageMissile"},
                                                             {"life", "Life"},
                                                             {"move", "Move"},
                                                             {"range", "Range"},
                                                             {"sprint", "Sprint"}};
    std::string numbers;
    // Zeros are left out, so a piece without numbers gives an empty text, which AddMod ignores.
    for (const auto& [key, stat] : Names)
        if (const auto value = card["while"][key].Int(); value != 0)
            numbers += (numbers.empty() ? "st=" : ",") + std::string(stat) + ":" + std::to_string(value);
    return numbers;
}

// For clients that show in advance what an attack will do: the card's damage may depend on the target, be
// critical, or ignore armor.
std::string RulesOfBlow(const Json& card) {
    const Json& hits = card["hits"];
    std::string rules;
    // "pierce" and "more" count by their presence, "crit" only with the value "bare". A card with
    // "pierce" and such a "crit" gives "pierce=1;use=critical".
    for (const auto& [holds, rule] : {std::pair(hits.Has("pierce"), "pierce=1"),
                                      {hits.Has("more"), "use=harder"},
                                      {hits["crit"].Text() == "bare", "use=critical"}})
        if (holds) rules += (rules.empty() ? "" : ";") + std::string(rule);
    return rules;
}

// For clients that show where a card can be aimed: a unit that appears or jumps needs a free tile.
std::string RulesOfAim(const Json& card) {
    // Looks only at the steps directly in "does", not at steps nested in them.
    const auto brings = [](const Json& step) { return step.Has("jump") || step.Has("spawn"); };
    return std::ranges::any_of(card["does"].AsItems(), brings) ? "room=1" : "";
}

// For clients that show damage: how much the card takes off the next attack on the unit that has it.
std::string TakenOffBlows(const Json& card) {
    // Adds up all steps, and those without "block" count 0: blocks of 2 and 1 give "off=3".
    std::int64_t taken = 0;
    for (const Json& step : card["on"]["struck"].AsItems()) taken += step["block"].Int();
    return taken == 0 ? "" : "off=" + std::to_string(taken);
}

// Walks through the whole card, since a "give" can stand at any depth. Plain values have neither
// items nor members and end the recursion. The set keeps a state once, however often the card
// gives it.
void CollectGiven(const Json& value, std::set<std::string>& states) {
    if (value.Has("give")) states.insert(value["give"].Text());
    for (const Json& item : value.AsItems()) CollectGiven(item, states);
    for (const auto& [key, member] : value.AsMembers()) CollectGiven(member, states);
}

}  // namespace

CardList::CardList(const std::filesystem::path& file) {
    // Without a file the list stays empty: Find gives null for every number, and the edition is an
    // empty text.
    if (file.empty()) return;
    const Json list = ReadAuthored(file);
    if (!list["cards"].IsList()) throw std::runtime_error("not a list of cards: " + file.string());
    // These names decide which values a record has and in what order. Record reads them, so they
    // must be set before the edition is computed.
    _fields = list["fields"];
    _upgradedFields = list["upgradedFields"];
    _defaults = list["defaults"];
    for (const Json& values : list["cards"].AsItems()) {
        Card card;
        card.ID = int(values["id"].Int());
        card.Type = ReadCardType(values["type"].Text());
        card.SubType = values["sub"].Text();
        // "x" is not among the letters in Classes, so a search for a class's resource passes such
        // a card over. `Values` stays as it is, so records don't show the "x".
        card.Class = values.Has("class") ? values["class"].Text() : "x";
        card.Use = values["craft"].Text();
        card.Rarity = int(values["rarity"].Int());
        card.IsForHeroes = values["mods"].Text().find("hero=") != std::string::npos;
        card.HasUpgrade = values.Has("upgradedPower");
        card.IsBasic = values["basic"].Int() == 1;
        card.IsUnique = values["unique"].Int() == 1;
        card.Values = values;
        // AddMod writes into the card's own `Values`, so these calls must follow the assignment
        // above, which would wipe out what they add.
        if (card.IsWorn()) card.AddMod(NumbersWorn(values));
        card.AddMod(RulesOfBlow(values));
        card.AddMod(RulesOfAim(values));
        card.AddMod(TakenOffBlows(values));
        // If a number occurs twice in the file, the later card replaces the earlier one.
        _cards[card.ID] = card;
    }
    // Needs a second pass: a card can give a state that stands further down in the file, so all
    // cards must be in the map first.
    for (auto& [id, card] : _cards) card.AddMod(StatesToExplain(card));
    // Comes last, so that the hash covers the finished mods.
    _edition = Md5(Catalogue().Print());
}

// The states that the card gives, which clients explain beside it: "tt=24".
std::string CardList::StatesToExplain(const Card& card) const {
    // Cards give states by name, but clients get card numbers. A name that no card of type State
    // has is passed over, and the numbers come in ascending order.
    std::set<std::string> names;
    CollectGiven(card.Values, names);
    std::string states;
    for (const auto& [id, other] : _cards)
        if (other.Type == CardType::State && names.contains(other.Values["name"].Text()))
            states += (states.empty() ? "tt=" : ",") + std::to_string(id);
    return states;
}

// "mods" is a single text with its parts joined by ";": "hero=1" and then "off=2" become
// "hero=1;off=2".
void CardList::Card::AddMod(const std::string& mod) {
    const std::string mods = Values["mods"].Text();
    if (!mod.empty()) Values["mods"] = mods + (mods.empty() ? "" : ";") + mod;
}

// The pointer leads into the map, so it is valid only while this list lives and is not assigned
// anew.
const CardList::Card* CardList::Find(int id) const {
    const auto card = _cards.find(id);
    return card == _cards.end() ? nullptr : &card->second;
}

// Rewards that are not cards look up number 0, so no card may have that number.
bool CardList::IsOfStory(const Json& reward) const {
    const Card* card = Find(Reward(reward).Card());
    return card && card->IsOfStory();
}

std::string CardList::Record(int id, Copies copies, const Json& own) const {
    const Card* card = Find(id);
    if (!card) return {};
    // An "upgrade" in `own` has no effect on a card that cannot be upgraded.
    const bool isUpgraded = card->HasUpgrade && own["upgrade"].Int() == 1;
    const Json upgraded = isUpgraded ? UpgradedValues(card->Values) : Json();
    std::string record;
    const auto add = [&](const Json& fields) {
        for (const Json& field : fields.AsItems()) {
            const std::string name = field.Text();
            // The first source that has the field wins: the upgraded values, then the card's, then
            // the defaults of the file. An upgraded copy thus keeps the card's normal value
            // wherever the upgrade names none.
            const Json& values = upgraded.Has(name)       ? upgraded
                                 : card->Values.Has(name) ? card->Values
                                                          : _defaults;
            std::string value = values[name].Text();
            if (name == "catalogue" && value.empty()) value = std::to_string(id);
            // The order matters, as later lines win: the counts replace authored values, and `own`
            // replaces even the counts.
            if (name == "number") value = std::to_string(copies.Number);
            if (name == "numberUpgraded") value = std::to_string(copies.Upgraded);
            if (own.Has(name)) value = own[name].Text();
            record += (record.empty() ? "" : "|") + value;
        }
    };
    add(_fields);
    // The extra fields go to the end, so cards with and without an upgrade share the same order of
    // fields before them.
    if (card->HasUpgrade) add(_upgradedFields);
    return record;
}

Json CardList::Catalogue() const {
    Json records = Json::List();
    for (const auto& [id, card] : _cards) records.Add(Record(id));
    return records;
}

Json CardList::RecordsOf(std::initializer_list<CardType> types, int leastRarity) const {
    Json records = Json::List();
    for (const auto& [id, card] : _cards)
        if (card.IsFound() && card.Rarity >= leastRarity &&
            std::ranges::find(types, card.Type) != types.end())
            records.Add(Record(id));
    return records;
}

// The two lists have no keys, so their order tells them apart. Unlike RecordsOf, this takes basic
// and unique potions too.
Json CardList::Potions() const {
    Json healing = Json::List(), power = Json::List();
    for (const auto& [id, card] : _cards) {
        if (card.Type == CardType::Potion && card.SubType == "he") healing.Add(Record(id));
        if (card.Type == CardType::Potion && card.SubType == "po") power.Add(Record(id));
    }
    return Json::List({healing, power});
}

// Gives the matching card with the lowest number, or 0 if there is none. An empty class or a
// negative rarity matches all cards.
int CardList::Resource(const std::string& use, const std::string& heroClass, int rarity) const {
    for (const auto& [id, card] : _cards)
        if (card.Use == use && (heroClass.empty() || card.Class == heroClass) &&
            (rarity < 0 || card.Rarity == rarity))
            return id;
    return 0;
}

Json CardList::CraftPage() const {
    // The loop runs to the end, so among several fitting potions the one with the highest number
    // is taken.
    int healing = 0;
    for (const auto& [id, card] : _cards)
        if (card.IsForHeroes && !card.Values.Has("teaches")) healing = id;
    const int iron = Resource("equipment"), spirit = Resource("potion");
    const int relic = Resource("relic");
    Json classes = Json::Object(), shards = Json::List(), recipes = Json::List(), ofRelics = Json::List();
    for (const auto& [name, letter] : Classes) classes[name] = Resource("class", letter);
    // The position in the list is the rarity, so a rarity without a resource still gets its entry,
    // a 0.
    for (int rarity = 0; rarity < Rarities; ++rarity) shards.Add(Resource("rarity", {}, rarity));
    for (const auto& [id, card] : _cards) {
        const bool isPotion = card.Type == CardType::Potion;
        // Abilities get no recipe of their own; their costs are in the rules below.
        if (!card.IsFound() || (!isPotion && !card.IsWorn())) continue;
        const bool hasRelic = !isPotion && card.Rarity == Rarities - 1;
        if (hasRelic) ofRelics.Add(Record(id));
        // The second ingredient is one relic for a worn piece of the highest rarity, otherwise
        // shards of the card's own rarity. A weapon of rarity 2 takes 8 of `iron` and 3 shards;
        // one of rarity 4 takes 14 and a relic, but a potion of rarity 4 takes 14 of `spirit` and
        // 5 shards.
        const Json power = hasRelic ? Json::List({relic, 1})
                                    : Json::List({Resource("rarity", {}, card.Rarity), 1 + card.Rarity});
        recipes.Add(
            {{"ID", id},
             {"in", Json::List({Json::List({isPotion ? spirit : iron, 2 + 3 * card.Rarity}), power})}});
    }
    const Json times = Json::List({60, 300, 1800, 7200, 28800});
    // One amount for each rarity: amounts(25, 3) gives 25, 75, 225, 675, 2025.
    const auto amounts = [](int first, int factor) {
        Json list = Json::List();
        for (int rarity = 0, amount = first; rarity < Rarities; ++rarity, amount *= factor) list.Add(amount);
        return list;
    };
    // The cards under "relic" are under "global" as well, since both take worn pieces that can be
    // found.
    return {{"cards",
             {{"global", RecordsOf({CardType::Ability, CardType::Weapon, CardType::Armor, CardType::Gear,
                                    CardType::Potion})},
              {"relic", ofRelics}}},
            {"resources", RecordsOf({CardType::Resource, CardType::Relic})},
            {"rules",
             {{"ability",
               {{"basecard", Resource("ability")},
                {"classcard", classes},
                {"powercard", shards},
                {"basecost", amounts(2, 2)},
                {"classcost", Json::List({1, 1, 2, 4, 8})},
                {"powercost", Json::List({1, 1, 2, 3, 5})},
                {"time", times}}},
              {"equip", {{"basecard", iron}, {"goldcost", amounts(25, 3)}, {"time", times}}},
              {"potion", {{"basecard", spirit}, {"potion_heal", healing}, {"time", times}}},
              {"upgrade", {{"time", times}}},
              {"dismantle",
               {{"time", 30},
                {"ability", Json::List({1, 2, 4, 8, 16})},
                {"equip", Json::List({1, 3, 6, 12, 24})}}}}},
            {"recipes", recipes},
            {"pack", RecordsOf({CardType::Ability}, Epic)},  // examples of what packs can hold
            {"eqCache", RecordsOf({CardType::Weapon, CardType::Armor, CardType::Gear})}};
}
