/*
 * Lets members of a clan lend heroes to each other. Section lists the helpers and notes in the
 * saved battle which hero each one offers; CanHelp and Take read that note through HelperOf, so
 * that the offer holds even if the lender changes his mind. Take starts the member's rest and
 * credits renown to the lender. This renown gathers in the lender's notes until PayRenown hands it
 * to the lent hero.
 */
#include "people/Support.h"

#include "battle/cards/CardList.h"
#include "battle/told/Occasion.h"
#include "people/People.h"
#include "play/Experience.h"
#include "play/HeroList.h"
#include "play/Request.h"
#include "play/World.h"
#include "state/Clans.h"
#include "state/Profile.h"

#include <algorithm>
#include <utility>

namespace {

// Seconds until a member can help the same player again.
constexpr std::int64_t Rest = std::int64_t{12} * 3600;

// The hero that a member lends.
struct Helper {
    // Both stay 0 if the member has nothing to lend.
    int Hero = 0, Card = 0;
    int Level = 1, Renown = 0;
};

// The saved battle's key for the heroes that members of the clan have offered to the player.
constexpr const char* Offers = "support";

Helper HelperOf(const Request& request, int member) {
    const World& world = request.Game;
    const auto profile = People::ProfileOf(world, member);
    if (!profile) return {};
    // The hero noted in the battle comes first, then the one lent at present. Level and renown are
    // read from the profile as it is now.
    const Json& offered = std::as_const(request.Player.Battle)[Offers][std::to_string(member)];
    const int hero = int(offered.Int(Support::LentHero(*profile)));
    const auto own = profile->Heroes.find(hero);
    if (own == profile->Heroes.end()) return {};
    return {hero, world.Heroes->LentCard(hero), own->second.Level, own->second.Renown};
}

// The player himself is left out, so he cannot be his own helper. Without a clan the list is
// empty.
std::vector<int> Members(const Request& request) {
    std::vector<int> members;
    if (const Clan* clan = request.Game.Clans->OfMember(request.Player.UserID))
        for (const auto& [userID, member] : clan->Members)
            if (userID != request.Player.UserID) members.push_back(userID);
    return members;
}

std::int64_t RestOf(const Request& request, int member) {
    const auto helped = request.Player.Notes.Helped.find(member);
    if (helped == request.Player.Notes.Helped.end()) return 0;
    // Help at 1000 leaves 1000 + 43200 - 4600 = 39600 seconds at the time 4600. Once the rest is
    // over, the difference turns negative and is cut to 0.
    return std::max<std::int64_t>(helped->second + Rest - request.Now, 0);
}

}  // namespace

namespace Support {

bool CanHelp(const Request& request, int member, int deck) {
    const World& world = request.Game;
    const std::vector<int> members = Members(request);
    const CardList::Card* card = world.Cards->Find(HelperOf(request, member).Card);
    const auto own = request.Player.Decks.find(deck);
    if (std::ranges::find(members, member) == members.end() || !card || RestOf(request, member) > 0 ||
        own == request.Player.Decks.end())
        return false;
    // One hero of the card's class in the deck is enough.
    return std::ranges::any_of(own->second.Heroes,
                               [&](int hero) { return world.Heroes->ClassOf(hero) == card->Class; });
}

bool HasHelpers(const Request& request, int deck) {
    return std::ranges::any_of(Members(request), [&](int member) { return CanHelp(request, member, deck); });
}

Json Section(Request& request) {
    const World& world = request.Game;
    if (!world.Clans->OfMember(request.Player.UserID)) return {{"noClan", 1}};
    // The old offers must go before the loop, or HelperOf would repeat them instead of reading
    // what members lend now.
    if (!request.Player.Battle.IsNull()) request.Player.Battle.Remove(Offers);
    Json offered = Json::Object();
    const int deck = Occasion::Of(request.Player.Battle).Deck;
    Json members = Json::Object(), heroes = Json::Object();
    for (const int userID : Members(request)) {
        const Helper helper = HelperOf(request, userID);
        const std::int64_t rest = RestOf(request, userID);
        // While a deck is known, rested members without a fitting card are skipped. The test of
        // the rest is needed because CanHelp also refuses resting members, who shall stay in the
        // list with their waiting time.
        if (helper.Card == 0 || (deck != 0 && rest == 0 && !CanHelp(request, userID, deck))) continue;
        Json& member = members[std::to_string(userID)];
        member = {{"un", People::NameOf(world, userID)},
                  {"h", helper.Hero},
                  {"hl", helper.Level},
                  {"hr", helper.Renown}};
        if (rest > 0) member["rft"] = rest;
        offered[std::to_string(userID)] = helper.Hero;
        // Keyed by hero, so members who lend the same one share this entry; level and renown
        // differ and stand with the member.
        heroes[std::to_string(helper.Hero)] = {{"cc", world.Cards->LentRecord(helper.Card)},
                                               {"n", world.Heroes->NameOf(helper.Hero)},
                                               {"m", world.Heroes->FigureOf(helper.Hero)}};
    }
    // Saved only now, when the list is complete. Without a battle there is nothing to keep the
    // offers in.
    if (!request.Player.Battle.IsNull()) request.Player.Battle[Offers] = std::move(offered);
    return {{"m", members}, {"h", heroes}};
}

// Does not test whether the member may help; ask CanHelp first. Afterwards it would refuse, as the
// rest begins here.
Json Take(Request& request, int member) {
    World& world = request.Game;
    const Helper helper = HelperOf(request, member);
    request.Player.Notes.Helped[member] = request.Now;
    // The profile is changed and then handed back with Keep. A lender without a stored one gains
    // no renown.
    if (auto lender = world.Profiles->Find(member); lender) {
        if (helper.Hero == LentHero(*lender))
            ++lender->Notes.Lent.Renown;
        else
            Experience::AddRenown(*lender, world, helper.Hero, 1);  // the member lends another hero by now
        world.Profiles->Keep(std::move(*lender));
    }
    const bool isUpgraded = helper.Level >= world.Rules["clan_card_up"].Int();
    return {{"give", helper.Card}, {"of", "hand"}, {"upgraded", int(isUpgraded)}};
}

int LentHero(const Profile& lender) {
    const int chosen = lender.Notes.Lent.Hero;
    // A chosen hero whom the lender does not have gives way to the first of his heroes.
    if (lender.Heroes.contains(chosen) || lender.Heroes.empty()) return chosen;
    return lender.Heroes.begin()->first;
}

std::int64_t RenownOf(const Profile& lender) {
    const auto lent = lender.Heroes.find(LentHero(lender));
    const bool gains = lent != lender.Heroes.end() && Experience::CanGainRenown(lent->second);
    return gains ? lender.Notes.Lent.Renown : 0;
}

void Lend(Request& request, int hero) {
    const int last = LentHero(request.Player);
    // Must come before the new choice is stored, since PayRenown credits whoever LentHero names:
    // if hero 3 has earned 5 and 7 is lent next, the 5 go to 3. Lending the same hero again pays
    // nothing yet.
    if (hero != last && request.Player.Heroes.contains(last)) PayRenown(request);
    request.Player.Notes.Lent.Hero = hero;
    request.Player.HasNews = true;
}

void PayRenown(Request& request) {
    Profile& player = request.Player;
    // Reads and clears the sum in one step, so a second call finds 0 and does not pay twice.
    const std::int64_t earned = std::exchange(player.Notes.Lent.Renown, 0);
    if (earned > 0) Experience::AddRenown(player, request.Game, LentHero(player), earned);
    player.HasNews = true;
}

}  // namespace Support
