/*
 * Settles a battle: pays rewards, counts deeds for quests and events, and writes what the client
 * shows afterwards. Settle works out the progress first, because the rewards of the level and of
 * the area depend on it; then it pays both and counts the deeds last, when all are known. A raid
 * ends early, with its deeds alone. Pass moves the player on without paying for the level, and
 * lays the area's rewards among his gifts instead of handing them over. Deeds are kept in the
 * player's spoils, and CountOf tells the client how the quests stand for a list of them.
 */
#include "play/Victory.h"

#include "battle/Reward.h"
#include "battle/cards/CardList.h"
#include "battle/told/Fight.h"
#include "people/ClanQuest.h"
#include "play/Areas.h"
#include "play/Campaign.h"
#include "play/Events.h"
#include "play/Gauntlet.h"
#include "play/Gifts.h"
#include "play/HeroList.h"
#include "play/Progress.h"
#include "play/Request.h"
#include "play/Rewards.h"
#include "play/Veterans.h"
#include "play/World.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace {

// Puts a new hero on a free place of the deck that has fought. False if no place is free.
bool TakeAlong(Profile& player, int hero, int deck) {
    const auto own = player.Decks.find(deck);
    if (own == player.Decks.end()) return false;
    player.ChangedDecks.insert(deck);
    std::vector<int>& heroes = own->second.Heroes;
    // A place with 0 is free.
    const auto free = std::ranges::find(heroes, 0);
    if (free == heroes.end()) return false;
    *free = hero;
    return true;
}

Json ShowCard(const CardList& cards, const Json& reward) {
    const int id = int(reward["id"].Int());
    const CardList::Card* card = cards.Find(id);
    // An id that the card list does not know is shown as a plain card.
    const bool isResource = card && (card->Type == CardType::Resource || card->Type == CardType::Relic);
    Json entry{{"t", isResource ? "res" : "card"}, {"d", cards.Record(id, {int(reward["n"].Int(1))})}};
    if (reward["l"].Int() == 1) entry.Merge({{"l", 1}, {"ad", 1}});
    return entry;
}

// Clients show two cards face down, for the player to turn over; a locked one is the second. All others lie
// open beside them.
void Arrange(Json& shown) {
    constexpr std::size_t FaceDown = 2;
    const Json cards = std::as_const(shown)["std"];
    if (cards.Size() <= FaceDown) return;
    Json turned = Json::List();
    for (std::size_t i = 0; i < cards.Size(); ++i) {
        Json card = cards.At(i);
        // The first and the last card stay. Of four cards A, B, C and D, B and C move to "res",
        // and A and D are left to turn over.
        if (i == 0 || i + 1 == cards.Size()) {
            turned.Add(std::move(card));
        } else {
            // The moved card takes the type that ShowCard gives to entries of "res".
            card["t"] = "res";
            shown["res"].Add(std::move(card));
        }
    }
    shown["std"] = turned;
}

// The rewards for the screens after the battle: "rws".
Json Show(const World& world, const Json& rewards) {
    Json shown = Json::Object();
    std::int64_t money = 0;
    for (const Json& reward : rewards.AsItems()) {
        if (reward.Has("chest")) {
            // A chest is shown as a whole. Its reward skips the switch below, or it would appear a
            // second time outside the chest.
            const Json inside = world.Campaign->Rewards(Json::List({reward}));
            shown["chests"].Add({{"m", reward["chest"]}, {"l", inside.At(0)}});
            continue;
        }
        const Reward own(reward);
        switch (own.Is) {
            case Reward::Kind::Hero:
                shown["hero"].Add({{"t", CodeOf(own.Is)}, {"v", own.ID}});
                break;
            case Reward::Kind::Card: {
                Json card = ShowCard(*world.Cards, reward);
                shown[card["t"].Text() == "res" ? "res" : "std"].Add(std::move(card));
                break;
            }
            // Both kinds of money go into one sum, since the screen has a single number for them.
            case Reward::Kind::Gold:
            case Reward::Kind::WarTokens:
                money += own.Number;
                break;
            // Clients read gems from their new sum. The cards of packs and crates are rewards of their own
            // here.
            case Reward::Kind::Gems:
            case Reward::Kind::Pack:
            case Reward::Kind::Crate:
            case Reward::Kind::None:
                break;
        }
    }
    if (money > 0) shown["main"] = {{"v", money}};
    // Comes last: it needs the full list of cards and may add some to "res".
    Arrange(shown);
    return shown;
}

// Gives the level's rewards. A new hero who joins the deck also appears in the summary.
void Pay(Request& request, const Occasion& where, const Json& rewards, Json& summary) {
    // The loop goes over the rewards while this copy grows by what lay in packs and crates. Adding
    // to the list of the loop itself would give those cards a second time.
    Json shown = rewards;
    for (const Json& reward : rewards.AsItems()) {
        if (reward["l"].Int() == 1) {
            // A locked card is noted but not given. It remains in the list to show, so that the
            // player sees what he can still unlock.
            request.Player.Spoils.LockedCard = reward;
            continue;
        }
        for (const Json& inside : Rewards::Give(request, reward).AsItems()) shown.Add(inside);
        const Reward own(reward);
        // A hero from a chest is given like any other, but neither joins the deck nor gets a title
        // here.
        if (own.Is != Reward::Kind::Hero || reward.Has("chest")) continue;
        // Only a hero who found a free place is listed among those of the battle; the title below
        // comes in either case.
        if (TakeAlong(request.Player, own.ID, where.Deck)) summary["hIDs"].Add(own.ID);
        summary["conTitle"] = request.Game.Heroes->NameOf(own.ID) + " has joined you";
    }
    summary["rws"] = Show(request.Game, shown);
}

void PayForArea(Request& request, const Occasion& where, const Progress& progress, Json& summary) {
    const Json rewards = Rewards::OfArea(request, where, progress);
    Json shown = rewards;
    for (const Json& reward : rewards.AsItems())
        for (const Json& inside : Rewards::Give(request, reward).AsItems()) shown.Add(inside);
    // Without rewards the key "area" is missing altogether.
    if (shown.Size() > 0) summary["rws"]["area"] = request.Game.Campaign->Rewards(shown);
    // In a challenge this title replaces that of a new hero, which Pay may have set.
    if (progress.Challenge != Progress::Ending::None)
        summary["conTitle"] =
            progress.Challenge == Progress::Ending::Met ? "Challenge Completed!" : "Challenge Lost";
}

void Count(Request& request, const std::vector<std::string>& deeds) {
    for (const std::string& deed : deeds) request.Player.Quests.Count(deed, 1, request.Now);
    Events::Count(request, deeds);
}

// Clients announce a quest at once when its number of completed tiers grows. In the first area that would
// interrupt the player between two battles: the number counts only claimed tiers until he has completed the
// area. He can claim the others in the menu.
void AnnounceLater(Json& quests) {
    for (const char* kind : {"d", "a"}) {
        Json::Items told = std::as_const(quests)[kind].AsItems();
        for (Json& quest : told) {
            const Json tiers = std::as_const(quest)["co"];
            const std::int64_t unclaimed = std::as_const(quest)["cl"].Int();
            // With three completed tiers, one of them unclaimed, the client is told 2. The second
            // number stays as it is.
            quest["co"] = Json::List({tiers.At(0).Int() - unclaimed, tiers.At(1)});
        }
        quests[kind] = told;
    }
}

}  // namespace

namespace Victory {

void Settle(Request& request, const Fight& fight, const Veterans& veterans, const Json& rewards,
            Json& summary, Json& last) {
    const Occasion& where = fight.Where();
    // The assignment drops the deeds of the battle before. The reference leads into the player's
    // spoils, so deeds added further down are kept there too.
    std::vector<std::string>& deeds = request.Player.Spoils.Deeds = {"win"};
    ++request.Player.Notes.Wins;
    if (veterans.NobodyFell()) summary["xpbNoDeath"] = {{"b", Veterans::BonusAllStanding}};
    if (!where.Challenge.empty())
        summary["xpb"] = Json::List({Json{{"b", Veterans::BonusOfChallenge}, {"d", "Challenge"}}});
    if (where.Defender > 0) {
        deeds.emplace_back("raid");
        // A raid belongs to no area's progress: it skips the rewards and the next level below.
        return Count(request, deeds);
    }
    const Progress progress = Progress::After(request, fight, veterans);
    last["next"] = progress.Told;
    summary["next"] = {{"action", progress.IsComplete ? "area" : "level"}};
    Pay(request, where, Rewards::OfLevel(request, where, rewards, progress), summary);
    if (const Json score = Gauntlet::Score(request, fight, veterans, true); !score.IsNull()) {
        summary["plg"] = score;
        deeds.emplace_back("gauntlet");
    }
    // A clan's area counts for the quest of the clan. It brings neither the deed "area" nor the
    // rewards of PayForArea.
    if (const Area& area = request.Game.Areas->Find(where.Area); area.Is == Area::Kind::Clan) {
        summary["conTitle"] = ClanQuest::Count(request, area, where.Stakes);
    } else {
        if (progress.IsComplete) deeds.emplace_back("area");
        // Must follow Pay, which writes "rws" anew and would wipe out the area's rewards in it.
        PayForArea(request, where, progress, summary);
    }
    Count(request, deeds);
}

Json Pass(Request& request, const Fight& fight, const Veterans& veterans) {
    const Occasion& where = fight.Where();
    const Progress progress = Progress::After(request, fight, veterans);
    Json last{{"next", progress.Told}};
    if (!progress.IsComplete) {
        // More levels are left: the client is only told where to go on, and nothing is given or
        // counted.
        last.Merge({{"skip", 1}, {"gid", where.Battle}});
        return last;
    }
    last["leave"] = 1;
    const Json rewards = Rewards::OfArea(request, where, progress);
    // An area without rewards, such as one whose gifts all came earlier, leaves neither a gift nor
    // a message.
    if (rewards.Size() > 0) {
        const Json& area = request.Game.Areas->Find(where.Area).Authored;
        Gifts::Add(request, area["name"].Text() + " is explored.", rewards);
        request.Player.Notes.Messages.Add(
            {{"t", "area"},
             {"tl", area["name"]},
             {"txt", "Area completed. Claim your reward under \"Rewards\" in the main menu."}});
    }
    // Counts the area but no win, unlike Settle. It has to precede CountOf, whose numbers would
    // otherwise lack this deed.
    Count(request, {"area"});
    last["qUpd"] = CountOf(request, {"area"});
    return last;
}

Json CountOf(Request& request, const std::vector<std::string>& deeds) {
    if (deeds.empty()) return {};
    Json told = request.Player.Quests.CountOf(deeds, request.Now);
    // Only until the first area is explored; after that the client gets the true numbers.
    if (request.Game.Areas->ExploredBy(request.Player) == 0) AnnounceLater(told["qs"]);
    if (const Json events = Events::Current(request); !events.IsNull()) told["ev"] = events;
    return told;
}

}  // namespace Victory
