#include "state/Profile.h"

#include "base/Call.h"
#include "battle/rules/Dice.h"

#include <algorithm>

namespace {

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

constexpr std::int64_t Most = 1'000'000'000;  // of one thing: sums stay numbers that clients read

constexpr auto AsItIs = [](const Json& value) { return value; };

}  // namespace

Profile::Profile(int userID, const Json& saved)
    : UserID(userID),
      Gold(int(saved["gold"].Int())),
      Gems(int(saved["gems"].Int())),
      WarTokens(int(saved["goldw"].Int())),
      Notes(saved["notes"]),
      Quests(saved["quests"]),
      Battle(saved["battle"]),
      Spoils(saved["spoils"]) {
    Read(Cards, saved["cards"], [](const Json& copies) {
        return Copies{int(copies.At(0).Int()), int(copies.At(1).Int())};
    });
    for (const Json& card : saved["won"].AsItems()) Won.push_back(int(card.Int()));
    Read(Heroes, saved["heroes"], AsItIs);
    Read(Decks, saved["decks"], AsItIs);
    Read(Areas, saved["areas"], AsItIs);
    Read(Gifts, saved["gifts"], AsItIs);
}

Json Profile::Save() const {
    return {{"gold", Gold},
            {"gems", Gems},
            {"goldw", WarTokens},
            {"cards", Table(Cards,
                            [](const Copies& copies) {
                                return Json::List({copies.Number, copies.Upgraded});
                            })},
            {"won", Json::ListOf(Won)},
            {"heroes", Table(Heroes, AsItIs)},
            {"decks", Table(Decks, AsItIs)},
            {"areas", Table(Areas, AsItIs)},
            {"gifts", Table(Gifts, AsItIs)},
            {"notes", Notes.Save()},
            {"quests", Quests.Save()},
            {"battle", Battle},
            {"spoils", Spoils.Save()}};
}

bool Profile::Competes() const {
    const auto hasPoints = [](const Json::Member& event) { return event.Value["points"].Int() > 0; };
    return Notes.War.Has("score") || Notes.GauntletScore > 0 ||
           std::ranges::any_of(Notes.Events.AsMembers(), hasPoints);
}

int Profile::CountOf(int card) const {
    const auto copies = Cards.find(card);
    return copies == Cards.end() ? 0 : copies->second.Number;
}

bool Profile::HasBought(const std::string& product) const {
    return std::ranges::find(Notes.Bought, product) != Notes.Bought.end();
}

void Profile::AddCards(int card, std::int64_t number, int upgraded) {
    Copies& copies = Cards[card];
    const auto changed = [](int count, std::int64_t by) {
        if (by < -count) throw Refusal("CARDS", "You do not have enough of these cards.");
        if (by > Most - count) throw Refusal("CARDS", "Nobody can carry so many cards.");
        return int(count + by);
    };
    copies.Number = changed(copies.Number, number);
    copies.Upgraded = changed(copies.Upgraded, upgraded);
    copies.Upgraded = std::min(copies.Upgraded, copies.Number);
    if (number > 0) {
        std::erase(Won, card);
        Won.insert(Won.begin(), card);
    }
    ChangedCards.insert(card);
}

void Profile::AddMoney(const std::string& kind, std::int64_t amount) {
    int& purse = kind == "gems" ? Gems : kind == "goldw" ? WarTokens : Gold;
    if (amount < -purse) throw Refusal("MONEY", "You cannot afford this.");
    purse = int(std::min<std::int64_t>(purse + amount, Most));
    HasNews = true;
}

int Profile::Roll(int sides) {
    Dice dice{std::uint64_t(UserID) ^ std::uint64_t(Notes.Luck), std::uint64_t(Notes.Rolls)};
    const int rolled = dice.Roll(sides);
    Notes.Rolls = std::int64_t(dice.Rolls);
    return rolled;
}

Profiles::Profiles(Vault& vault)
    : _profiles(
          vault, "players", [](const int& userID, const Json& kept) { return Profile(userID, kept); },
          [](const Profile& profile) { return profile.Save(); }) {
    for (const auto& [userID, profile] : _profiles.All()) NoteCompetitor(userID);
    _profiles.WhenTakenBack([this](int userID) { NoteCompetitor(userID); });
}

std::optional<Profile> Profiles::Find(int userID) const {
    const Profile* profile = _profiles.Find(userID);
    return profile ? std::optional(*profile) : std::nullopt;
}

void Profiles::Keep(Profile profile) {
    profile.ChangedCards.clear();
    profile.ChangedHeroes.clear();
    profile.ChangedDecks.clear();
    profile.ChangedAreas.clear();
    profile.ChangedGifts.clear();
    profile.HasNews = profile.HasNewKeep = false;
    const int userID = profile.UserID;
    _profiles.Put(userID, std::move(profile));
    NoteCompetitor(userID);
}

void Profiles::NoteCompetitor(int userID) {
    const Profile* profile = _profiles.Find(userID);
    if (profile && profile->Competes())
        _competitors.insert(userID);
    else
        _competitors.erase(userID);
}
