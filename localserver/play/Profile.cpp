/*
 * Holds the profiles of all players in memory and in one document. The constructor loads them,
 * Find hands out a copy, and Keep puts a changed copy back and saves. Changes to a copy are lost
 * unless it is given to Keep. Print and ReadProfile mirror each other, so a key or a position in a
 * list must be changed in both.
 */
#include "play/Profile.h"

#include "base/Call.h"

#include <algorithm>

namespace {

// Members of a Json object have text as keys, so the numbers are written as text; Read turns them
// back with std::stoi, which throws on a key that does not begin with a number.
template <class Value>
Json Table(const std::map<int, Value>& values, auto&& print) {
    Json table = Json::Object();
    for (const auto& [id, value] : values) table[std::to_string(id)] = print(value);
    return table;
}

template <class Value>
void Read(std::map<int, Value>& values, const Json& table, auto&& read) {
    for (const auto& [id, value] : table.AsMembers()) values[std::stoi(id)] = read(value);
}

// For types that convert to Json and back by themselves: the conversion happens when the argument
// is passed or the result is assigned.
constexpr auto AsItIs = [](const Json& value) { return value; };

// The user's number is the key of the profile in the document and is not repeated inside. The
// marks of what has changed are not saved either.
Json Print(const Profile& profile) {
    return {{"money", Json::List({profile.Gold, profile.Gems, profile.WarTokens})},
            {"cards", Table(profile.Cards,
                            [](const Copies& copies) {
                                return Json::List({copies.Number, copies.Upgraded});
                            })},
            {"heroes", Table(profile.Heroes, AsItIs)},
            {"decks", Table(profile.Decks, AsItIs)},
            {"areas", Table(profile.Areas, AsItIs)},
            {"notes", profile.Notes},
            {"battle", profile.Battle}};
}

Profile ReadProfile(int userID, const Json& state) {
    Profile profile;
    profile.UserID = userID;
    profile.Gold = int(state["money"].At(0).Int());
    profile.Gems = int(state["money"].At(1).Int());
    profile.WarTokens = int(state["money"].At(2).Int());
    Read(profile.Cards, state["cards"], [](const Json& copies) {
        return Copies{int(copies.At(0).Int()), int(copies.At(1).Int())};
    });
    Read(profile.Heroes, state["heroes"], AsItIs);
    Read(profile.Decks, state["decks"], AsItIs);
    Read(profile.Areas, state["areas"], AsItIs);
    profile.Notes = state["notes"];
    profile.Battle = state["battle"];
    return profile;
}

}  // namespace

int Profile::CountOf(int card) const {
    const auto copies = Cards.find(card);
    return copies == Cards.end() ? 0 : copies->second.Number;
}

bool Profile::HasBought(const std::string& product) const {
    return std::ranges::any_of(Notes["bought"].AsItems(),
                               [&](const Json& bought) { return bought.Text() == product; });
}

// Negative numbers take cards away. The entry is changed before the check, so after a refusal the
// profile must be thrown away. A card whose last copy goes keeps an entry with 0.
void Profile::AddCards(int card, int number, int upgraded) {
    Copies& copies = Cards[card];
    copies.Number += number;
    copies.Upgraded += upgraded;
    if (copies.Number < 0 || copies.Upgraded < 0)
        throw Refusal("CARDS", "You do not have enough of these cards.");
    // There cannot be more upgraded copies than copies: with 3 copies, 2 of them upgraded, taking
    // 2 leaves 1 copy, which is upgraded.
    copies.Upgraded = std::min(copies.Upgraded, copies.Number);
    ChangedCards.insert(card);
}

void Profile::AddMoney(const std::string& kind, int amount) {
    // Any kind other than "gems" and "goldw" means gold, even a misspelt one.
    int& purse = kind == "gems" ? Gems : kind == "goldw" ? WarTokens : Gold;
    // The check comes before the change, so a refusal leaves the purse as it was. Spending
    // everything down to 0 is allowed.
    if (purse + amount < 0) throw Refusal("MONEY", "You cannot afford this.");
    purse += amount;
    HasNews = true;
}

Profiles::Profiles(Document document) : _document(std::move(document)) {
    const Json state = _document.Load();
    for (const auto& [id, profile] : state.AsMembers())
        _profiles[std::stoi(id)] = ReadProfile(std::stoi(id), profile);
}

std::optional<Profile> Profiles::Find(int userID) const {
    const auto profile = _profiles.find(userID);
    return profile == _profiles.end() ? std::nullopt : std::optional(profile->second);
}

void Profiles::Keep(Profile profile) {
    // These marks belong to a single request. They are cleared before storing, so that the next
    // copy from Find starts without them.
    profile.ChangedCards.clear();
    profile.ChangedHeroes.clear();
    profile.ChangedDecks.clear();
    profile.ChangedAreas.clear();
    profile.HasNews = false;
    // Read before the profile is moved away.
    const int userID = profile.UserID;
    _profiles[userID] = std::move(profile);
    // Writes the profiles of all players, not only this one.
    _document.Save(Table(_profiles, Print));
}
