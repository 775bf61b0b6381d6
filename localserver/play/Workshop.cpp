/*
 * Turns crafting requests into jobs in the player's notes, one for each place. Act checks the
 * request, then Begin picks Craft, Dismantle or Upgrade, which take the parts from the player; the
 * job's Until decides when Claim may hand over the result. Skipping moves Until to the present,
 * and making more pushes it back. The constructor builds the recipes once, and the other methods
 * only read them. An upgrade leaves one of its three copies with the player, so SpareOf has to
 * subtract running upgrades to keep that copy from being used again.
 */
#include "play/Workshop.h"

#include "play/Decks.h"
#include "play/Request.h"
#include "play/World.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr int Places = 2;
constexpr int CopiesUsedUp = 2;  // copies that an upgrade uses up; a third one is upgraded
constexpr double Hour = 3600;

[[noreturn]] void Refuse(const std::string& text) { throw Refusal("CRAFT", text); }

// The first hour is charged at one rate and the rest at another, and each part is rounded up by
// itself. If the rates were 10 and 5 gems an hour, 5400 seconds would cost 10 + ceil(2.5) = 13.
int PriceToSkip(const Json& rules, std::int64_t seconds) {
    const auto gems = [&](double time, const char* perHour) {
        return int(std::ceil(time * rules[perHour].Real() / Hour));
    };
    const auto left = double(seconds);
    return gems(std::min(left, Hour), "skip_craft0") + gems(std::max(left - Hour, 0.0), "skip_craft1");
}

// A finished upgrade still counts until it is claimed, because the job is emptied only then.
int UpgradesUnderWay(const Profile& player, int card) {
    return int(std::ranges::count_if(player.Notes.Jobs, [card](const auto& job) {
        return job.second.Type == "Upgrade" && job.second.Made == card;
    }));
}

// The number of copies that are not upgraded and are not being upgraded.
int SpareOf(const Profile& player, int card) {
    const auto copies = player.Cards.find(card);
    if (copies == player.Cards.end()) return 0;
    // With 5 copies, 1 of them upgraded and 1 being upgraded, 3 are left to spare.
    return copies->second.Number - copies->second.Upgraded - UpgradesUnderWay(player, card);
}

// Call this after the copies are taken, since it compares what is left with what is worn. Each
// deck is counted by itself, so one copy can serve several decks.
void RefuseIfWorn(const Profile& player, int card) {
    for (const auto& [id, deck] : player.Decks) {
        int worn = 0;
        for (const std::vector<int>& pieces : deck.Worn) worn += int(std::ranges::count(pieces, card));
        if (player.CountOf(card) < worn) Refuse("Your heroes wear this.");
    }
}

// Removes copies that the player no longer has from his decks. Returns the changes.
Json TrimDecks(Profile& player, const std::vector<int>& cards) {
    Json changes = Json::List();
    for (auto& [id, deck] : player.Decks)
        for (const int card : cards) {
            const int left = player.CountOf(card);
            // A card that is listed twice is reported once, since the first round has already
            // lowered the deck to what is left.
            if (deck.Cards.Of(card) <= left) continue;
            deck.Cards.Set(card, left);
            changes.Add({{"did", id}, {"cid", card}, {"nn", left}});
        }
    return changes;
}

}  // namespace

// ---- recipes ----------------------------------------------------------------------------------------------

Workshop::Workshop(const CardList& cards) : _cards(cards) {
    const Json page = cards.CraftPage();
    _rules = page["rules"];
    // The groups' names play no part. A card that the card list does not know gets no recipe, and
    // Craft refuses it.
    for (const auto& [group, records] : page["cards"].AsMembers())
        for (const Json& record : records.AsItems())
            if (const CardList::Card* card = cards.Find(std::stoi(record.Text())))
                _recipes[card->ID] = RecipeOf(*card, page["recipes"]);
}

// The parts of an ability follow from the rules alone: a base card, a card chosen by rarity and
// one of the same class. Other cards take their time and gold from the rules, but their parts from
// the listed recipe with the same ID.
Workshop::Recipe Workshop::RecipeOf(const CardList::Card& card, const Json& recipes) const {
    const auto rarity = std::size_t(card.Rarity);
    const char* kind = card.Type == CardType::Ability  ? "ability"
                       : card.Type == CardType::Potion ? "potion"
                                                       : "equip";
    const Json& rules = _rules[kind];
    Recipe recipe{.Seconds = int(rules["time"].At(rarity).Int())};
    // Numbers below 1 add no part. Numbers for the same card are summed: 4 and then 2 of it make
    // 6.
    const auto add = [&](const Json& part, const Json& number) {
        if (number.Int() > 0) recipe.Parts[int(part.Int())] += int(number.Int());
    };
    if (card.Type == CardType::Ability) {
        add(rules["basecard"], rules["basecost"].At(rarity));
        add(rules["powercard"].At(rarity), rules["powercost"].At(rarity));
        for (const auto& [name, part] : rules["classcard"].AsMembers())
            if (const CardList::Card* ofClass = _cards.Find(int(part.Int()));
                ofClass && ofClass->Class == card.Class)
                add(part, rules["classcost"].At(rarity));
        return recipe;
    }
    recipe.Gold = int(rules["goldcost"].At(rarity).Int());
    for (const Json& known : recipes.AsItems())
        if (known["ID"].Int() == card.ID)
            for (const Json& part : known["in"].AsItems()) add(part.At(0), part.At(1));
    return recipe;
}

const CardList::Card& Workshop::Known(int id) const {
    const CardList::Card* card = _cards.Find(id);
    // Refuse never returns, so the pointer is not null below.
    if (!card) Refuse("There is no such card.");
    return *card;
}

// ---- records for clients ----------------------------------------------------------------------------------

Json Workshop::Told(const WorkshopJob& job, std::int64_t now) const {
    // An empty type marks a free place. It has to be answered first, because the record below
    // needs a card that is made.
    if (job.Type.empty()) return {{"st", "Idle"}};
    const std::int64_t left = std::max<std::int64_t>(job.Until - now, 0);
    Json parts = Json::List();
    for (const auto& [card, number] : job.Parts) parts.Add(_cards.Record(card, {.Number = number}));
    // Only the clock turns "Working" into "Done"; nothing is written to the job when its time runs
    // out.
    return {{"st", left > 0 ? "Working" : "Done"},
            {"c", parts},
            {"ty", job.Type},
            {"rc", _cards.Record(job.Made, {.Number = int(job.Number)})},
            {"t", left},
            {"ct", job.Seconds},
            {"m", int(Known(job.Made).Type == CardType::Potion)}};
}

Json Workshop::Section(const Request& request) const {
    Json jobs = Json::List();
    const std::map<int, WorkshopJob>& known = request.Player.Notes.Jobs;
    for (int place = 0; place < Places; ++place) {
        const auto job = known.find(place);
        if (job != known.end())
            jobs.Add(Told(job->second, request.Now));
        else  // a place that was never used: null if the server is plain, else "Idle"
            jobs.Add(request.Game.IsPlain ? Json() : Told({}, request.Now));
    }
    return {{"cj", jobs}};
}

// ---- requests ---------------------------------------------------------------------------------------------

Json Workshop::Act(Request& request) const {
    const std::string action = request.Text("action");
    const int place = request.Int("slot");
    if (place < 0 || place >= Places) Refuse("Your workshop has no such place.");
    Profile& player = request.Player;
    // The first request for a place creates an empty job here.
    WorkshopJob& job = player.Notes.Jobs[place];
    const bool isThere = !job.Type.empty(), isDone = isThere && job.Until <= request.Now;
    player.HasNews = true;
    Json reply = Json::Object();
    if (action == "craft") {
        if (isThere) Refuse("This place is taken.");
        if (place > 0 && !player.Notes.IsPremium) Refuse("This place belongs to the premium account.");
        const std::vector<int> cards = ReadNumbers(request.Text("cards"));
        // Begin can refuse, so the new job is built apart and stored only when it is complete. A
        // refusal leaves the place free.
        WorkshopJob begun = Begin(player, request.Text("type"), cards);
        begun.Until = request.Now + begun.Seconds;
        job = std::move(begun);
        // This has to follow Begin, which takes the copies; before that, the decks would still
        // seem to fit.
        if (const Json changes = TrimDecks(player, cards); changes.Size() > 0)
            reply["craftaction"]["dcs"] = changes;
    } else if (action == "claim") {
        if (!isDone) Refuse("There is nothing to claim yet.");
        // The place is emptied as the job is handed over, so the job cannot be claimed again and
        // the reply shows the place as idle.
        Claim(request, std::exchange(job, {}), reply);
    } else if (action == "skip") {
        // The player pays at most the price that he has seen, which may be 1 gem lower than the present one.
        const int price = PriceToSkip(request.Game.Rules, job.Until - request.Now);
        const int offered = request.Int("c");
        if (!isThere || isDone) Refuse("This is finished already.");
        // At a price of 13, an offer of 12 is accepted and costs 12, an offer of 20 costs 13, and
        // 11 is refused. The offer must be at least 1.
        if (offered < std::max(price - 1, 1)) Refuse("This costs more now.");
        player.AddMoney("gems", -std::min(price, offered));
        // The job is now done but still occupies its place until a separate claim.
        job.Until = request.Now;
    } else if (action == "incr") {
        if (!isThere || isDone) Refuse("This is finished already.");
        MakeMore(request, job);
    } else {
        throw Refusal("REQUEST", "The server does not know this request.", Refusal::Shown::No);
    }
    reply["craftaction"]["s"] = place;
    reply["craftaction"]["cj"] = Told(job, request.Now);
    return reply;
}

WorkshopJob Workshop::Begin(Profile& player, const std::string& type, const Cards& cards) const {
    // Dismantle takes a list of cards and checks it itself; the other types need exactly one card.
    if (type == "Dismantle") return Dismantle(player, cards);
    if (cards.size() != 1 || (type != "Craft" && type != "Upgrade"))
        Refuse("This cannot be made in the Workshop.");
    return type == "Craft" ? Craft(player, cards[0]) : Upgrade(player, cards[0]);
}

WorkshopJob Workshop::Craft(Profile& player, int card) const {
    const auto recipe = _recipes.find(card);
    if (recipe == _recipes.end()) Refuse("There is no recipe for this card.");
    std::vector<WorkshopJob::Part> parts;
    for (const auto& [part, number] : recipe->second.Parts) {
        player.AddCards(part, -number);
        // The parts are recorded for a single piece. MakeMore relies on this when it multiplies
        // them.
        parts.push_back({part, number});
    }
    player.AddMoney("gold", -recipe->second.Gold);
    return {.Type = "Craft", .Made = card, .Number = 1, .Parts = parts, .Seconds = recipe->second.Seconds};
}

// Dismantle lets only abilities and worn cards get here, so whatever is not an ability is priced
// as equipment.
int Workshop::DustOf(const CardList::Card& card) const {
    const char* kind = card.Type == CardType::Ability ? "ability" : "equip";
    return int(_rules["dismantle"][kind].At(std::size_t(card.Rarity)).Int());
}

WorkshopJob Workshop::Dismantle(Profile& player, const Cards& cards) const {
    if (cards.empty()) Refuse("Choose at least one card.");
    int dust = 0;
    std::vector<WorkshopJob::Part> parts;
    for (const int id : cards) {
        const CardList::Card& card = Known(id);
        const bool isWorn = card.IsWorn();
        if (!isWorn && card.Type != CardType::Ability) Refuse("This card cannot be dismantled.");
        if (card.Values["mods"].Text().find("nodestr") != std::string::npos)
            Refuse("This card cannot be dismantled.");
        if (SpareOf(player, id) < 1) Refuse("You have no copy to spare.");
        // Each copy is taken before the next one is checked, so an ID that is listed twice needs
        // two spare copies.
        player.AddCards(id, -1);
        if (isWorn) RefuseIfWorn(player, id);
        parts.push_back({id, 1});
        dust += DustOf(card);
    }
    // The result is a number of copies of the base card that ability recipes use. Two cards worth
    // 5 and 10 give a job with the number 15.
    return {.Type = "Dismantle",
            .Made = int(_rules["ability"]["basecard"].Int()),
            .Number = dust,
            .Parts = parts,
            .Seconds = _rules["dismantle"]["time"].Int()};
}

WorkshopJob Workshop::Upgrade(Profile& player, int id) const {
    const CardList::Card& card = Known(id);
    if (card.Type != CardType::Ability || !card.HasUpgrade) Refuse("This card cannot be upgraded.");
    const auto copies = player.Cards.find(id);
    // SpareOf gives 0 for a card that the player does not have, so passing this check also means
    // that the iterator used below is valid.
    if (SpareOf(player, id) <= CopiesUsedUp) Refuse("You need at least three copies that are not upgraded.");
    // Upgrades under way count too: with a limit of 3, a player with 2 upgraded copies and 1 under
    // way is refused.
    if (const int most = MostInDeck(card); copies->second.Upgraded + UpgradesUnderWay(player, id) >= most)
        Refuse("You already have " + std::to_string(most) + " upgraded copies. A deck cannot hold more.");
    // Two copies leave now and the third stays with the player, though the job's parts list all
    // three.
    player.AddCards(id, -CopiesUsedUp);
    return {.Type = "Upgrade",
            .Made = id,
            .Number = 1,
            .Parts = {{id, 1}, {id, 1}, {id, 1}},
            .Seconds = _rules["upgrade"]["time"].At(std::size_t(card.Rarity)).Int()};
}

void Workshop::Claim(Request& request, const WorkshopJob& job, Json& reply) const {
    // The third copy was never taken, so no copy is added here; only the number of upgraded ones
    // rises.
    if (job.Type == "Upgrade") return request.Player.AddCards(job.Made, 0, 1);
    request.Player.AddCards(job.Made, job.Number);
    // Dismantling does not count for quests.
    if (job.Type != "Craft") return;
    if (const Json counted = request.Player.Quests.Count("craft", int(job.Number), request.Now);
        !counted.IsNull())
        reply["qUpd"] = counted;
}

void Workshop::MakeMore(Request& request, WorkshopJob& job) const {
    // The client sends the new total, not the difference. Going from 2 to 5 takes the parts three
    // times and adds three times the seconds of one piece.
    const std::int64_t more = request.Int("newNumber") - job.Number;
    if (Known(job.Made).Type != CardType::Potion || job.Type != "Craft")
        Refuse("You can only make one of these at a time.");
    if (more < 1) Refuse("You are already making that many.");
    for (const auto& [card, number] : job.Parts) request.Player.AddCards(card, -more * number);
    job.Number += more;
    job.Until += more * job.Seconds;
}
