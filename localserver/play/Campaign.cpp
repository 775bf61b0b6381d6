/*
 * Turns a player's profile, together with the lists of cards, heroes, areas and keeps, into the
 * JSON that clients read. The sections all go through Changes, which prints the amounts from
 * Scalars and then a list for each non-empty set of changed ids. Full and Around choose what is
 * printed by filling or clearing those sets in a copy, so the caller's marks stay as they were.
 * Rewards converts authored rewards, crates included, and Gift uses it for each place of a gift.
 */
#include "play/Campaign.h"

#include "base/authored/Authored.h"
#include "battle/Reward.h"
#include "battle/told/Occasion.h"
#include "people/ClanQuest.h"
#include "people/Support.h"
#include "play/HeroList.h"
#include "war/Keeps.h"
#include "war/Standing.h"

#include <algorithm>
#include <string>

namespace {

// Deck cuts or pads each entry of Worn to this length.
constexpr std::size_t PiecesWorn = 3;
constexpr int NameChangeGems = 100, WinsForRating = 5;

// The separator goes before an item only if there is text already, so heroes 4, 0 and 9 give
// "4|0|9" and an empty list gives an empty string.
std::string Join(const Json& list, char between) {
    std::string text;
    for (const Json& item : list.AsItems())
        text += (text.empty() ? "" : std::string(1, between)) + item.Text();
    return text;
}

}  // namespace

// The four lists are kept as references and must outlive this object. The three files are read
// once, here.
Campaign::Campaign(const std::filesystem::path& world, const CardList& cards, const HeroList& heroes,
                   const Areas& areas, const Keeps& keeps)
    : _cards(cards),
      _heroes(heroes),
      _areas(areas),
      _keeps(keeps),
      _start(ReadAuthored(world / "start.json")),
      _gifts(ReadAuthored(world / "gifts.json")),
      _tips(ReadAuthored(world / "tips.json")) {}

Profile Campaign::NewPlayer(int userID) const {
    Profile profile;
    profile.UserID = userID;
    profile.Gold = int(_start["gold"].Int());
    profile.Gems = int(_start["gems"].Int());
    profile.WarTokens = int(_start["war"].Int());
    // Member names are text, so the card's number is parsed from them. Cards that the list does
    // not know are skipped.
    for (const auto& [card, number] : _start["cards"].AsMembers())
        if (_cards.Find(std::stoi(card))) profile.Cards[std::stoi(card)].Number = int(number.Int());
    for (const Json& hero : _start["heroes"].AsItems()) profile.Heroes[int(hero.Int())].Level = 1;
    for (const Json& deck : _start["decks"].AsItems()) {
        // The size is read before the new entry exists, so the decks get the numbers 1, 2, 3 and
        // so on, without gaps.
        PlayerDeck& own = profile.Decks[int(profile.Decks.size()) + 1] = PlayerDeck(deck);
        // Set without a check here, so the decks in start.json must be playable as they are
        // written. LevelOfOnlyParty counts valid decks only.
        own.IsValid = true;
    }
    profile.Notes.Keep = KeepRecord(_start["keep"]);
    return profile;
}

// ---- sections ---------------------------------------------------------------------------------------------

Json Campaign::Full(const Profile& profile, std::int64_t now) const {
    // Around brings heroes, areas and the keep; the second pass below adds cards, decks and gifts.
    Json section = Around(profile, now);
    Profile own = profile;
    // Around has printed these already. Without clearing them, heroes and areas that are marked in
    // the profile would be printed again, and a shorter list could take the place of the full one.
    own.ChangedHeroes.clear();
    own.ChangedAreas.clear();
    for (const auto& [id, copies] : profile.Cards) own.ChangedCards.insert(id);
    for (const auto& [id, deck] : profile.Decks) own.ChangedDecks.insert(id);
    for (const auto& [id, gift] : profile.Gifts) own.ChangedGifts.insert(id);
    section.Merge(Changes(own, now));
    return section;
}

Json Campaign::Around(const Profile& profile, std::int64_t now) const {
    Profile all = profile;
    // The reverse of Full's second pass: marks that the profile brings along for cards, decks and
    // gifts must not show up here.
    for (auto* own : {&all.ChangedCards, &all.ChangedDecks, &all.ChangedGifts}) own->clear();
    for (const auto& [id, hero] : profile.Heroes) all.ChangedHeroes.insert(id);
    // All areas are marked, open or not; Changes leaves out those that are closed to the player.
    for (const ::Area& area : _areas.All()) all.ChangedAreas.insert(area.ID);
    all.HasNewKeep = true;
    return Changes(all, now);
}

Json Campaign::Changes(const Profile& profile, std::int64_t now) const {
    Json section = Scalars(profile, now);
    // An empty set leaves its key out altogether, so a client can tell "nothing changed" from an
    // empty list.
    const auto add = [&section](const char* key, const std::set<int>& ids, auto&& print) {
        if (ids.empty()) return;
        section[key] = Json::List();
        for (const int id : ids) section[key].Add(print(id));
    };
    // Marked ids are looked up with at(), here and in the printers below: a mark for something
    // that the profile does not hold throws.
    add("heroes", profile.ChangedHeroes,
        [&](int id) { return _heroes.Record(profile.UserID, id, profile.Heroes.at(id), now); });
    add("cards", profile.ChangedCards, [&](int id) { return _cards.Record(id, profile.Cards.at(id)); });
    add("decks", profile.ChangedDecks, [&](int id) { return Deck(profile, id); });
    add("rewards", profile.ChangedGifts, [&](int id) { return Gift(profile, id, now); });
    if (profile.ChangedAreas.empty()) return section;
    section["areas"] = Json::List();
    // The loop runs over the world's areas instead of the marked ids, which keeps their order. If
    // none of the marked areas is open, an empty list is sent.
    const std::set<int> open = _areas.OpenTo(profile);
    for (const ::Area& area : _areas.All())
        if (open.contains(area.ID) && profile.ChangedAreas.contains(area.ID))
            section["areas"].Add(Area(profile, area, now));
    return section;
}

Json Campaign::Scalars(const Profile& profile, std::int64_t now) const {
    const ::Area& next = _areas.NextOf(profile);
    const Occasion battle = Occasion::Of(profile.Battle);
    // The battle's number goes into one of two keys, and the other gets 0: battle 12 gives gameID
    // 12 without a defender, but wGameID 12 with one.
    const bool isRaid = battle.Defender > 0;
    Json section{{"gold", profile.Gold},
                 {"gold2", profile.Gems},
                 {"goldwar", profile.WarTokens},
                 {"started", int(profile.Notes.Battles > 0)},
                 {"prg", _areas.CompletedBy(profile)},
                 {"clanHeroID", Support::LentHero(profile)},
                 {"clanHeroXP", Support::RenownOf(profile)},
                 {"gameID", isRaid ? 0 : battle.Battle},
                 {"wGameID", isRaid ? battle.Battle : 0},
                 {"areaID", next.ID},
                 {"areaOrder", next.Order},
                 {"dps", profile.Notes.DeckPages},
                 {"ds", DecksOf(profile)},
                 {"pr", int(profile.Notes.IsPremium)},
                 {"ncg", GemsOfNewName(profile)},
                 {"tr",
                  {{"clan", ClanQuest::Attacks.Section(profile, now)},
                   {"war", Standing::Raids.Section(profile, now)},
                   {"warr", Standing::Refills(profile, now)}}}};
    section.Merge(Standing::Section(profile, now));
    section.Merge(_keeps.Section(profile, now));
    // The nested keys are made on demand, so "ps" is missing when no packs are noted.
    for (const auto& [kind, left] : profile.Notes.Packs)
        for (const auto& [rarity, packs] : left) section["ps"][kind][rarity] = packs;
    // Sent from the fifth win on, for as long as Rating is negative; any rating from 0 up ends it.
    if (profile.Notes.Wins >= WinsForRating && profile.Notes.Rating < 0) section["rate"] = 1;
    // Seconds until the battle's time is up; -1 when it is over: its rewards wait without a limit.
    const bool isDecided = profile.Battle["scene"]["outcome"].Int() != 0;
    // Time that has run out is shown as 0, which keeps -1 for decided battles: with an end at
    // 1000, the time 940 gives 60 and 1100 gives 0.
    if (battle.ExpiresAt > 0)
        section["gxt"] = Json::List({Json::List(
            {battle.Battle, isDecided ? -1 : std::max<std::int64_t>(battle.ExpiresAt - now, 0)})});
    return section;
}

Json Campaign::Deck(const Profile& profile, int id) const {
    const PlayerDeck& deck = profile.Decks.at(id);
    // Two copies of card 12 and one of card 40 become "12=2;40=1".
    std::string cards;
    for (const auto& [card, copies] : deck.Cards)
        cards += (cards.empty() ? "" : ";") + std::to_string(card) + "=" + std::to_string(copies);
    Json worn = Json::List();
    // Each entry is copied, as resize changes it: one piece 8 becomes 8, 0, 0.
    for (std::vector<int> pieces : deck.Worn) {
        pieces.resize(PiecesWorn);
        worn.Add(Json::ListOf(pieces));
    }
    return {{"ID", id},
            {"n", deck.Name},
            {"v", int(deck.IsValid)},
            {"hs", Join(Json::ListOf(deck.Heroes), '|')},
            {"heq", worn},
            {"cards", cards}};
}

int Campaign::DecksOf(const Profile& profile) {
    constexpr int OfPage = 9, WithoutPremium = 6;
    if (!profile.Notes.IsPremium) return WithoutPremium;
    // DeckPages counts the pages beyond the first: 0 gives 9 decks, 2 gives 27, and from 4 on it
    // stays at 45.
    return std::min(OfPage * (1 + profile.Notes.DeckPages), MostDecks);
}

// The price grows with each change: 100 gems for the first, 300 after two.
int Campaign::GemsOfNewName(const Profile& profile) { return NameChangeGems * (1 + profile.Notes.Renamed); }

// ---- rewards ----------------------------------------------------------------------------------------------

Json Campaign::Rewards(const Json& authored, bool areTaken) const {
    Json rewards = Json::List();
    // A copy, because the steps below add and remove keys while the authored reward must stay
    // whole.
    for (Json reward : authored.AsItems()) {
        // Has to be read before "id" is removed at the end of the loop.
        const Reward own(reward);
        switch (own.Is) {
            case Reward::Kind::Card:
                reward.Merge({{"d", _cards.Record(own.ID)}, {"n", own.Number}});
                break;
            case Reward::Kind::Hero:
                reward["d"] = _heroes.RecordAtBest(own.ID);
                break;
            case Reward::Kind::Crate: {
                Json slots = Json::List();
                // Each slot is itself a list of rewards, hence the recursion. It does not pass
                // areTaken on, so the contents are printed with their full numbers even in a crate
                // that is taken.
                for (const Json& slot : reward["slots"].AsItems()) slots.Add(Rewards(slot));
                reward["d"] = {{"n", reward["name"]}, {"i", reward["image"]}, {"c", slots}};
                for (const char* key : {"name", "image", "slots"}) reward.Remove(key);
                break;
            }
            case Reward::Kind::Gold:
            case Reward::Kind::Gems:
            case Reward::Kind::WarTokens:
            case Reward::Kind::Pack:
            case Reward::Kind::None:
                break;
        }
        reward.Remove("id");
        // The amount still to be had: 50 for 50 gold, 1 for a reward without a number, 0 once
        // taken. It comes after the switch, which can set "n" for cards.
        reward["a"] = areTaken ? 0 : std::max<std::int64_t>(reward["n"].Int(), 1);
        rewards.Add(std::move(reward));
    }
    return rewards;
}

// Numbers start at 1 and places at 0. A number below 1 would wrap round to a huge place.
Json Campaign::GiftOfBattle(int number) const { return _gifts["battles"].At(std::size_t(number - 1)); }

Json Campaign::Gift(const Profile& profile, int id, std::int64_t now) const {
    const ReceivedGift& gift = profile.Gifts.at(id);
    Json places = Json::List();
    int left = 0;
    for (std::size_t place = 0; place < gift.Rewards.Size(); ++place) {
        const bool isTaken = gift.IsTaken(place);
        // Each place can be taken by itself, while Rewards has one flag for a whole list. So every
        // reward goes through in a list of its own.
        Json reward = Rewards(Json::List({gift.Rewards.At(place)}), isTaken).At(0);
        // Clients don't get these two keys; the gift in the profile keeps them.
        for (const char* secret : {"inside", "instead"}) reward.Remove(secret);
        places.Add(std::move(reward));
        left += !isTaken;
    }
    // "d" is the gift's age, never below 0 even if the clock was set back. "c" is 1 when no place
    // is left, which is also so for a gift without places.
    return {{"ID", id},
            {"t", gift.Text},
            {"d", std::max<std::int64_t>(now - gift.At, 0)},
            {"c", int(left == 0)},
            {"rw", places}};
}
