/*
 * Turns a player's data to and from its stored form, changes his cards and money within their
 * limits, and holds the profiles of all players. A request takes a copy with Find, changes it
 * through methods that also note what the client must be told, and hands it back with Keep. Keep
 * drops those notes, so the reply has to be built from the copy before that. The set of
 * competitors is derived from the profiles and is brought up to date with each Keep.
 */
#include "state/Profile.h"

#include "base/Call.h"
#include "battle/rules/Dice.h"
#include "state/Stored.h"

#include <algorithm>

template <>
constexpr auto Stored::Fields<HeroProgress> = std::tuple(Field{"level", &HeroProgress::Level},
                                                         Field{"xp", &HeroProgress::Experience},
                                                         Field{"renown", &HeroProgress::Renown},
                                                         Field{"renownXP", &HeroProgress::RenownExperience},
                                                         Field{"wounds", &HeroProgress::Wounds},
                                                         Field{"restedAt", &HeroProgress::RestedAt});

template <>
constexpr auto Stored::Fields<AreaProgress> =
    std::tuple(Field{"won", &AreaProgress::Won}, Field{"done", &AreaProgress::IsDone},
               Field{"open", &AreaProgress::IsOpen}, Field{"mode", &AreaProgress::Challenge},
               Field{"modes", &AreaProgress::ChallengesMet}, Field{"end", &AreaProgress::End},
               Field{"tries", &AreaProgress::Tries}, Field{"owes", &AreaProgress::OwesToll},
               Field{"paid", &AreaProgress::HasPaidToll});

template <>
constexpr auto Stored::Fields<ReceivedGift> = std::tuple(Field{"text", &ReceivedGift::Text},
                                                         Field{"at", &ReceivedGift::At},
                                                         Field{"list", &ReceivedGift::Rewards},
                                                         Field{"taken", &ReceivedGift::Taken});

// Stored as [number, upgraded].
template <>
struct Stored::Kind<Copies> {
    static void Read(Copies& copies, const Json& kept) {
        copies = {int(kept.At(0).Int()), int(kept.At(1).Int())};
    }
    static Json Write(const Copies& copies) { return Json::List({copies.Number, copies.Upgraded}); }
};

// Members that are missing from this table are not stored under a key of their own: the user id is
// passed to the constructor, and the clan, the place in the war and the noted changes belong to a
// single request.
template <>
constexpr auto Stored::Fields<Profile> = std::tuple(
    Field{"gold", &Profile::Gold}, Field{"gems", &Profile::Gems}, Field{"goldw", &Profile::WarTokens},
    Field{"cards", &Profile::Cards}, Field{"won", &Profile::Won}, Field{"heroes", &Profile::Heroes},
    Field{"decks", &Profile::Decks}, Field{"areas", &Profile::Areas}, Field{"gifts", &Profile::Gifts},
    Field{"notes", &Profile::Notes}, Field{"quests", &Profile::Quests}, Field{"battle", &Profile::Battle},
    Field{"spoils", &Profile::Spoils});

namespace {

// The most copies of a card, and the most gold, gems or war tokens, that a player can have. Clients read
// these numbers as an int.
constexpr std::int64_t Most = 1'000'000'000;

}  // namespace

Profile::Profile(int userID, const Json& saved) : UserID(userID) { Stored::ReadFields(*this, saved); }

Json Profile::Save() const { return Stored::WriteFields(*this); }

bool Profile::Competes() const {
    const auto hasPoints = [](const auto& event) { return event.second.Points > 0; };
    return Notes.War.Score || Notes.GauntletScore > 0 || std::ranges::any_of(Notes.Events, hasPoints);
}

int Profile::CountOf(int card) const {
    const auto copies = Cards.find(card);
    return copies == Cards.end() ? 0 : copies->second.Number;
}

// Returns a shared empty record for an unknown area instead of adding one to the map, so that
// merely asking leaves the profile as it was.
const AreaProgress& Profile::ProgressIn(int area) const {
    static const AreaProgress None{};
    const auto own = Areas.find(area);
    return own == Areas.end() ? None : own->second;
}

bool Profile::HasBought(const std::string& product) const {
    return std::ranges::find(Notes.Bought, product) != Notes.Bought.end();
}

// The entry is created before the checks, so a refusal can leave an empty or half-changed one
// behind; the caller must then drop this copy of the profile. An entry also stays when its last
// copy goes, which is why CountOf can find one with 0.
void Profile::AddCards(int card, std::int64_t number, int upgraded) {
    Copies& copies = Cards[card];
    // Both limits are compared before the sum is formed, so that even a huge `by` cannot overflow.
    // With 3 copies, -3 is accepted and gives 0, while -4 is refused.
    const auto changed = [](int count, std::int64_t by) {
        if (by < -count) throw Refusal("CARDS", "You do not have enough of these cards.");
        if (by > Most - count) throw Refusal("CARDS", "You cannot own more copies of this card.");
        return int(count + by);
    };
    copies.Number = changed(copies.Number, number);
    copies.Upgraded = changed(copies.Upgraded, upgraded);
    // Upgraded copies are part of the number, so they cannot outnumber it. With 3 copies, 2 of
    // them upgraded, taking away 2 plain ones leaves 1 copy, and the upgraded count drops to 1.
    copies.Upgraded = std::min(copies.Upgraded, copies.Number);
    // A card that is won again moves to the front instead of being listed twice. Removing copies
    // leaves the list alone.
    if (number > 0) {
        std::erase(Won, card);
        Won.insert(Won.begin(), card);
    }
    ChangedCards.insert(card);
}

void Profile::AddMoney(const std::string& kind, std::int64_t amount) {
    // Each kind other than "gems" and "goldw" counts as gold, a misspelled one too.
    int& purse = kind == "gems" ? Gems : kind == "goldw" ? WarTokens : Gold;
    if (amount < -purse) throw Refusal("MONEY", "You cannot afford this.");
    purse = int(std::min<std::int64_t>(purse + amount, Most));
    HasNews = true;
}

// The dice are built anew for each call from the player's seed and the count of numbers drawn so
// far. Storing the new count makes the next call go on in the sequence; if the profile is not
// kept, the same numbers come again.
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
    // A profile can also change without Keep when the shelf takes a change back, so the player's
    // entry among the competitors is then worked out again.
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
    // The id is read before the profile is moved away. NoteCompetitor comes last because it looks
    // at the profile on the shelf, not at this one.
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
