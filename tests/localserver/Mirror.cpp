/*
 * Replays a battle from the JSON that a client receives. The constructor reads the starting state
 * and passes the recorded actions to `Play`, which sends each element through `Perform` for the
 * effect of its code and then through `PlayKey` for the keys that elements share. Units and cards
 * stay records split at '|', so a change overwrites single text fields at fixed places. A mismatch
 * is usually noted with `Fault` and the replay goes on, while a record that is too short for a
 * checked access throws. `Digest` and `Print` turn the state that has built up into texts to
 * compare.
 */
#include "localserver/Mirror.h"

#include "base/Secrets.h"
#include "battle/rules/Tile.h"

#include <set>
#include <sstream>

namespace {

// Places of fields in the records of units and cards, from 0.
enum UnitField {
    OfUser = 4,
    Place = 11,
    Facing = 12,
    Hidden = 13,
    Life = 25,
    Power = 27,
    Effects = 39,
    Elements = 45
};
enum CardField {
    Number = 1,
    Owner = 16,
    On = 18,
    Exhausted = 19,
    Inactive = 20,
    Total = 21,
    Expires = 22,
    Markers = 23
};

// Places in a unit's record for the short keys of "hsm". "l" and "p" lead to 25 and 27, the same
// fields as `Life` and `Power`, so such an update overwrites what strikes and cards have set.
// `Update` looks keys up with `at`, so a key that is neither here nor handled there throws.
const std::map<std::string, std::size_t> Numbers{
    {"ml", 21}, {"al", 22}, {"ap", 23}, {"po", 24}, {"l", 25},  {"lm", 26},  {"p", 27}, {"m", 28}, {"s", 29},
    {"a", 30},  {"am", 31}, {"r", 32},  {"re", 33}, {"dm", 34}, {"dmi", 35}, {"c", 36}, {"pc", 38}};

// All elements of "actions": those that the player may skip, and those whose effect would be lost if he did.
const std::set<std::string> MayBeSkipped{
    "x",  "au", "etm", "gc", "gm", "mus", "obj",    "tut",  "wi",   "wv",  "csds",   "mv",    "nac",   "nb",
    "nn", "nt", "na",  "nc", "no", "nw",  "nblack", "nblt", "ncam", "nlm", "nobstr", "nshow", "nspawn"};
const std::set<std::string> Others{"ac",   "atk", "cs", "eg", "egf", "etf", "eti", "lg",
                                   "nacr", "nd",  "ni", "ns", "plc", "res", "sc",  "tm"};
// Keys that an element needs: a missing one reads as 0, which has another meaning.
const std::map<std::string, std::string> Needed{{"plc", "thid"}, {"nd", "sc"}, {"ns", "bs"}, {"cs", "ru"}};

// The keys that all elements can have, in the order in which clients play them.
constexpr const char* Keys[] = {"fmv", "tcs", "dmg", "ccs", "ucc", "scp", "exc", "iac", "ce",
                                "cm",  "ex",  "ugs", "WV",  "hsm", "os",  "tlk", "ds",  "ams"};

// The added bar keeps an empty last field: "a|b|" gives "a", "b" and "", where `getline` alone
// would drop the third. An empty text gives one empty field, so `[0]` exists in each result.
std::vector<std::string> Split(const std::string& text, char bar = '|') {
    std::vector<std::string> fields;
    std::istringstream stream(text + bar);
    for (std::string field; std::getline(stream, field, bar);) fields.push_back(field);
    return fields;
}

// Records leave fields empty for zero. Text that doesn't begin with a number makes `stoi` throw.
int ToInt(const std::string& text) { return text.empty() ? 0 : std::stoi(text); }

}  // namespace

// `_user` has to be known before the actions are played at the end, because `PlayCard`, `Change`
// and "eti" compare with it to decide whether the hand is concerned.
Mirror::Mirror(const CardList& cards, const Json& load) : _cards(cards) {
    const Json &game = load["game"], &user = load["user"];
    // A load with "actions" starts from the game's lists, since the actions are still to be played
    // on them. Without "actions" the user's own lists win where they exist.
    const auto choose = [&](const char* key) -> const Json& {
        return user.Has(key) && !load.Has("actions") ? user[key] : game[key];
    };
    for (const Json& record : choose("hs").AsItems()) AddUnit(record);
    // Unlike `choose`, this takes the user's list even if there are actions to play.
    for (const Json& record : (user.Has("cp") ? user["cp"] : game["cp"]).AsItems()) AddToPlay(record);
    AddUsers(choose("us"));
    // The mirror's user is the first field of the first record. Without users it is 0.
    _user = ToInt(_users.empty() ? "" : Split(choose("us").At(0).Text())[0]);
    _users["spent"] = game["spent"].Print();
    for (const Json& record : user["cs"].AsItems()) Replace(_hand, Split(record.Text()));
    // The first field is the place that "nobstr" names when it removes the obstacle.
    for (const Json& record : game["os"].AsItems()) ++_obstacles[Split(record.Text())[0]];
    for (const auto& [kind, objects] : game["obs"].AsMembers())
        for (const auto& [name, object] : objects.AsMembers()) _ground[kind + " " + name] = object.Print();
    // Each entry is a turn with its own list of elements. Without turns, only the elements in "ca"
    // are played.
    for (const Json& turn : load["actions"].AsItems()) Play(turn["actions"]);
    if (!load.Has("actions")) Play(game["ca"]);
}

void Mirror::Play(const Json& actions) {
    for (const Json& element : actions.AsItems()) {
        // The element's own effect comes before its common keys, so a unit that "nspawn" adds can
        // be changed by an "hsm" in the same element. It also means that an "etf" compares its
        // digest before its own keys are applied.
        Perform(element);
        // The order of `Keys` counts, not that of the JSON. "dmg" comes before "ds", so a unit
        // that dies in this element is still there to be hurt, and "scp" comes before "ce", so a
        // new card can get its time.
        for (const char* key : Keys)
            if (element.Has(key)) PlayKey(key, element[key]);
        if (element.Has("spent")) _users["spent"] = element["spent"].Print();
    }
}

// ---- effects of single elements ---------------------------------------------------------------------------

void Mirror::Perform(const Json& element) {
    const std::string code = element["t"].Text();
    const bool isSkipped = element["sk"].Int() == 1;
    const auto needed = Needed.find(code);
    // "mv" may have an "sk" of 1, "atk" may not, and an unknown code is a fault either way. The
    // element is still performed afterwards.
    if (!MayBeSkipped.contains(code) && (isSkipped || !Others.contains(code)))
        Fault("no such element, or not one to skip: " + element.Print());
    if (needed != Needed.end() && !element.Has(needed->second)) Fault(code + " lacks " + needed->second);
    if (code == "mv") Walk(element);
    if (code == "atk") Strike(element);
    if (code == "plc") PlayCard(element);
    // Only this user's hand is known, so the cards that others discard are passed over.
    if (code == "eti" && element["au"].Int() == _user) TakeFromHand(element["dcc"]);
    if (code == "etf" && element.Has("sync") && element["sync"].Text() != "#" + Digest())
        Fault("the digest of turn " + element["nt"].Text() + " differs");
    if (code == "nspawn") {
        AddUnit(element["gh"]);
        for (const Json& card : element["cs"].AsItems()) AddToPlay(card);
    }
    // The new owner also decides from now on whether `PlayCard` takes this unit's cards from the
    // hand.
    if (code == "no")
        if (Fields* unit = Unit(element["hid"])) (*unit)[OfUser] = element["o"].Text();
    if (code == "nshow")
        for (const Json& id : element["hids"].AsItems())
            if (Fields* unit = Unit(id)) (*unit)[Hidden] = "0";
    if (code == "nobstr" && _obstacles.erase(element["pos"].Text()) == 0) Fault("no obstacle to remove");
}

// "a" holds the unit, its steps as digits and its final facing: "7|012|3" moves unit 7 one tile
// each in directions 0, 1 and 2 and leaves it facing 3. If the steps don't end at "p", the unit
// keeps its old place and facing.
void Mirror::Walk(const Json& element) {
    const Fields walk = Split(element["a"].Text());
    Fields* unit = Unit(walk.at(0));
    if (!unit) return;
    Tile at = ReadTile((*unit)[Place]);
    for (const char step : walk.at(1)) at = Next(at, step - '0');
    if (Text(at) != element["p"].Text()) return Fault("steps that do not lead to " + element["p"].Text());
    (*unit)[Place] = Text(at);
    (*unit)[Facing] = walk.at(2);
}

// The attacker turns towards the target, or keeps its facing if `WayTo` finds no direction. Life
// may fall below 0 here, as only "ds" removes a unit.
void Mirror::Strike(const Json& element) {
    if (Fields* unit = Unit(element["hid"]))
        if (const int way = WayTo(ReadTile((*unit)[Place]), ReadTile(element["pos"].Text())); way != NoWay)
            (*unit)[Facing] = std::to_string(way);
    for (const Json& hit : element["ar"].AsItems())
        if (Fields* unit = Unit(hit["ID"]))
            (*unit)[Life] = std::to_string(ToInt((*unit)[Life]) - hit["fd"].Int());
}

void Mirror::PlayCard(const Json& element) {
    Fields* unit = Unit(element["hid"]);
    if (!unit) return;
    const Fields card = Split(element["c"].Text());
    // The owner of the unit decides whose hand the cards leave, so another user's card doesn't
    // touch this one.
    if (ToInt((*unit)[OfUser]) == _user) {
        // A potion was never in the hand.
        if (!element.Has("cid")) TakeFromHand(Json::List({element["c"]}));
        TakeFromHand(element["dcc"]);
    }
    (*unit)[Power] = element["hp"].Text();
    // Only a card with a unit in its `On` field stays in play, and not if "i" is 1.
    if (!card.at(On).empty() && element["i"].Int() != 1) AddToPlay(element["c"]);
}

// ---- common keys ------------------------------------------------------------------------------------------

void Mirror::PlayKey(const std::string& key, const Json& value) {
    // Items of these keys are "card|value" and set one field: "12|3" under "ce" sets `Expires` of
    // card 12 to 3.
    static const std::map<std::string, CardField> Counts{
        {"exc", Exhausted}, {"iac", Inactive}, {"ce", Expires}, {"cm", Markers}};
    // "ucc", "ex", "ugs" and "os" have no branch in this loop, because their values are objects
    // that are read below it. "WV", "tlk" and "ams" change nothing in the mirror.
    for (const Json& item : value.AsItems()) {
        if (key == "fmv") {
            if (Fields* unit = Unit(item["hid"])) (*unit)[Place] = item["pos"].Text();
        } else if (key == "tcs") {
            // Called only for the fault that it notes if the card isn't in play.
            InPlay(int(item.Int()));
        } else if (key == "dmg") {
            if (Fields* unit = Unit(item["ID"]))
                (*unit)[Life] = std::to_string(ToInt((*unit)[Life]) - item["fd"].Int());
        } else if (key == "ccs") {
            Change(item);
        } else if (key == "scp") {
            // "120|55|3" takes record 120 of the card list, gives it the id 55 and puts it on unit
            // 3 with its full time left. If there is no unit 3, the card stays out.
            const Fields parts = Split(item.Text());
            Fields card = Split(_cards.Record(ToInt(parts.at(0))));
            card.at(0) = parts.at(1);
            card.at(On) = parts.at(2);
            card.at(Expires) = card.at(Total);
            if (!Unit(parts.at(2))) continue;
            if (!_inPlay.emplace(ToInt(parts[1]), card).second) Fault("a card enters play twice");
        } else if (Counts.contains(key)) {
            const Fields parts = Split(item.Text());
            if (Fields* card = InPlay(ToInt(parts.at(0)))) card->at(Counts.at(key)) = parts.at(1);
        } else if (key == "hsm") {
            Update(item);
        } else if (key == "ds") {
            // Cards on the unit stay in play until an "ex" names them.
            if (Unit(item)) _units.erase(int(item.Int()));
        }
    }
    if (key == "ucc")
        for (const Json& record : value["cs"].AsItems()) {
            Fields card = Split(record.Text());
            if (Fields* old = InPlay(ToInt(card[0]))) {
                // The new record replaces the old one except for the time left, where the mirror's
                // own count is kept.
                card[Expires] = old->at(Expires);
                *old = card;
            }
        }
    if (key == "ex")
        for (const auto& [id, isShown] : value.AsMembers())
            if (InPlay(ToInt(id))) _inPlay.erase(ToInt(id));
    if (key == "ugs")
        for (const auto& [id, record] : value.AsMembers()) AddUsers(Json::List({record}));
    if (key == "os")
        for (const auto& [kind, objects] : value.AsMembers())
            for (const auto& [name, object] : objects.AsMembers()) {
                // The same form of name as in the constructor, so that an object of the load is
                // overwritten, or removed by "d", instead of being stored a second time.
                const std::string mark = kind + " " + name;
                _ground[mark] = object.Print();
                if (object.Text() == "d") _ground.erase(mark);
            }
}

void Mirror::Change(const Json& change) {
    const std::string code = change["t"].Text();
    // The owner of the first card stands for the whole change. Changes of other users end here.
    const bool isOwn = ToInt(Split(change["cs"].At(0).Text()).at(Owner)) == _user;
    if (!isOwn) return;
    if (code == "nc" || code == "ncd")
        for (const Json& record : change["cs"].AsItems()) {
            const Fields card = Split(record.Text());
            if (!_hand.emplace(ToInt(card[0]), card).second) Fault("a card is drawn twice");
        }
    if (code == "dc" || code == "dhc") TakeFromHand(change["cs"]);
    if (code == "rc")
        for (const Json& record : change["cs"].AsItems()) {
            const Fields card = Split(record.Text());
            // The card is stored even after this fault, so it counts in later digests.
            if (!_hand.contains(ToInt(card[0]))) Fault("no card to replace");
            Replace(_hand, card);
        }
}

void Mirror::Update(const Json& values) {
    Fields* unit = Unit(values["id"]);
    if (!unit) return;
    for (const auto& [key, value] : values.AsMembers()) {
        if (key == "e")
            (*unit)[Effects] = value.Text();
        else if (key == "el")
            (*unit)[Elements] = value.Text();
        else if (key != "id")
            (*unit)[Numbers.at(key)] = value.Text();
    }
}

// ---- units and cards --------------------------------------------------------------------------------------

void Mirror::AddUnit(const Json& record) {
    Fields unit = Split(record.Text());
    // The exact size makes every place in `UnitField` valid for the unchecked `[]` used elsewhere.
    // A refused unit is not stored, so later elements that name it add faults of their own.
    if (unit.size() != 47) return Fault("a unit with " + std::to_string(unit.size()) + " fields");
    // Read before the record is moved, because `unit` may be empty afterwards.
    const int id = ToInt(unit[0]);
    if (!_units.emplace(id, std::move(unit)).second) Fault("a unit comes twice");
}

void Mirror::AddToPlay(const Json& record) {
    const Fields card = Split(record.Text());
    if (card.size() < 31) return Fault("a card with " + std::to_string(card.size()) + " fields");
    if (!_inPlay.emplace(ToInt(card[0]), card).second) Fault("a card enters play twice");
}

// Stores only how many cards and potions each user has.
void Mirror::AddUsers(const Json& records) {
    for (const Json& record : records.AsItems()) {
        const Fields user = Split(record.Text());
        // An "f" in the third field shifts the six counts by three places: they are fields 6 to 11
        // instead of 3 to 8.
        const std::size_t first = user.at(2) == "f" ? 6 : 3;
        std::string counts;
        for (std::size_t i = first; i < first + 6; ++i) counts += user.at(i) + " ";
        _users[user[0]] = counts;
    }
}

void Mirror::TakeFromHand(const Json& records) {
    for (const Json& record : records.AsItems())
        if (_hand.erase(ToInt(Split(record.Text())[0])) == 0)
            Fault("a card leaves the hand that is not there");
}

// Notes the fault itself, so callers only have to skip on null. The pointer stays valid while
// other units come and go, as the map doesn't move its entries, but not after this unit is erased.
Mirror::Fields* Mirror::Unit(const Json& id) {
    const auto unit = _units.find(int(id.Int()));
    if (unit != _units.end()) return &unit->second;
    Fault("no unit " + id.Text());
    return nullptr;
}

Mirror::Fields* Mirror::InPlay(int id) {
    const auto card = _inPlay.find(id);
    if (card != _inPlay.end()) return &card->second;
    Fault("Card not found: " + std::to_string(id));
    return nullptr;
}

Mirror::Fields& Mirror::Replace(Cards& cards, const Fields& card) { return cards[ToInt(card.at(0))] = card; }

// Has to build the same text as the server, without separators. A unit at 3, 5 with life 20, card
// 12 in play on no unit and card 40 in the hand give "3520", "12-1" and "40", so "352012-140" is
// hashed. The maps sort by id, so the order in which things arrived doesn't matter.
std::string Mirror::Digest() const {
    std::string text;
    for (const auto& [id, unit] : _units) {
        const Tile at = ReadTile(unit[Place]);
        text += std::to_string(at.X) + std::to_string(at.Y) + unit[Life];
    }
    for (const auto& [id, card] : _inPlay) text += std::to_string(id) + (card[On].empty() ? "-1" : card[On]);
    for (const auto& [id, card] : _hand) text += std::to_string(id);
    return Md5(text);
}

std::string Mirror::Print() const {
    std::ostringstream text;
    for (const auto& [id, unit] : _units) {
        for (const std::string& field : unit) text << field << '|';
        text << '\n';
    }
    for (const auto* cards : {&_inPlay, &_hand})
        for (const auto& [id, card] : *cards) {
            text << (cards == &_hand ? "hand " : "play ") << id << ' ' << card[Number] << ' ' << card[6];
            // `ToInt` prints an empty field like "0", so two mirrors that differ only in that way
            // still print the same text.
            if (cards == &_inPlay)
                text << " on " << card[On] << ' ' << ToInt(card[Exhausted]) << ToInt(card[Inactive])
                     << " left " << ToInt(card[Expires]) << " of " << ToInt(card[Total]) << " markers "
                     << ToInt(card[Markers]);
            text << '\n';
        }
    for (const auto* entries : {&_users, &_ground})
        for (const auto& [name, value] : *entries) text << name << ": " << value << '\n';
    for (const auto& [place, number] : _obstacles) text << place << ' ';
    return text.str();
}
