#include "play/Workshop.h"

#include "play/Decks.h"
#include "play/Request.h"
#include "play/World.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr int Places = 2;
constexpr int CopiesUsedUp = 2;  // of an upgrade; the third copy is the upgraded one
constexpr double Hour = 3600;

[[noreturn]] void Refuse(const std::string& text) { throw Refusal("CRAFT", text); }

const Json& JobsOf(const Profile& player) { return player.Notes.Jobs; }  // by place; none: nothing is done

Json Part(int card, int number) { return Json::List({card, number}); }

int PriceToSkip(const Json& rules, std::int64_t seconds) {
    const auto gems = [&](double time, const char* perHour) {
        return int(std::ceil(time * rules[perHour].Real() / Hour));
    };
    const auto left = double(seconds);
    return gems(std::min(left, Hour), "skip_craft0") + gems(std::max(left - Hour, 0.0), "skip_craft1");
}

int UpgradesUnderWay(const Profile& player, int card) {
    return int(std::ranges::count_if(JobsOf(player).AsMembers(), [card](const Json::Member& job) {
        return job.Value["type"].Text() == "Upgrade" && job.Value["made"].Int() == card;
    }));
}

// Copies that are not upgraded, and that no upgrade under way waits for.
int SpareOf(const Profile& player, int card) {
    const auto copies = player.Cards.find(card);
    if (copies == player.Cards.end()) return 0;
    return copies->second.Number - copies->second.Upgraded - UpgradesUnderWay(player, card);
}

void RefuseIfWorn(const Profile& player, int card) {
    for (const auto& [id, deck] : player.Decks) {
        int worn = 0;
        for (const Json& pieces : deck["worn"].AsItems())
            worn += int(std::ranges::count_if(pieces.AsItems(),
                                              [card](const Json& piece) { return piece.Int() == card; }));
        if (player.CountOf(card) < worn) Refuse("Your heroes wear this.");
    }
}

// Decks give up the copies that the player no longer has.
Json TrimDecks(Profile& player, const std::vector<int>& cards) {
    Json changes = Json::List();
    for (auto& [id, deck] : player.Decks)
        for (const int card : cards) {
            const std::string key = std::to_string(card);
            const int left = player.CountOf(card);
            if (std::as_const(deck)["cards"][key].Int() <= left) continue;
            if (left > 0)
                deck["cards"][key] = left;
            else
                deck["cards"].Remove(key);
            changes.Add({{"did", id}, {"cid", card}, {"nn", left}});
        }
    return changes;
}

}  // namespace

// ---- what can be made -------------------------------------------------------------------------------------

Workshop::Workshop(const CardList& cards) : _cards(cards) {
    const Json page = cards.CraftPage();
    _rules = page["rules"];
    for (const auto& [group, records] : page["cards"].AsMembers())
        for (const Json& record : records.AsItems())
            if (const CardList::Card* card = cards.Find(std::stoi(record.Text())))
                _recipes[card->ID] = RecipeOf(*card, page["recipes"]);
}

Workshop::Recipe Workshop::RecipeOf(const CardList::Card& card, const Json& recipes) const {
    const auto rarity = std::size_t(card.Rarity);
    const char* kind = card.Type == "a" ? "ability" : card.Type == "c" ? "potion" : "equip";
    const Json& rules = _rules[kind];
    Recipe recipe{.Seconds = int(rules["time"].At(rarity).Int())};
    const auto add = [&](const Json& part, const Json& number) {
        if (number.Int() > 0) recipe.Parts[int(part.Int())] += int(number.Int());
    };
    if (card.Type == "a") {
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
    if (!card) Refuse("There is no such card.");
    return *card;
}

// ---- what clients read ------------------------------------------------------------------------------------

Json Workshop::Told(const Json& job, std::int64_t now) const {
    if (!job.Has("type")) return {{"st", "Idle"}};
    const std::int64_t left = std::max<std::int64_t>(job["until"].Int() - now, 0);
    const int made = int(job["made"].Int());
    Json parts = Json::List();
    for (const Json& part : job["parts"].AsItems())
        parts.Add(_cards.Record(int(part.At(0).Int()), {.Number = int(part.At(1).Int())}));
    return {{"st", left > 0 ? "Working" : "Done"},
            {"c", parts},
            {"ty", job["type"]},
            {"rc", _cards.Record(made, {.Number = int(job["number"].Int())})},
            {"t", left},
            {"ct", job["seconds"]},
            {"m", int(Known(made).Type == "c")}};
}

Json Workshop::Section(const Profile& player, std::int64_t now) const {
    Json jobs = Json::List();
    for (int place = 0; place < Places; ++place) jobs.Add(Told(JobsOf(player)[std::to_string(place)], now));
    return {{"cj", jobs}};
}

// ---- requests ---------------------------------------------------------------------------------------------

Json Workshop::Act(Request& request) const {
    const std::string action = request.Text("action");
    const int place = request.Int("slot");
    if (place < 0 || place >= Places) Refuse("Your workshop has no such place.");
    Profile& player = request.Player;
    Json& job = player.Notes.Jobs[std::to_string(place)];
    const bool isThere = job.Has("type"), isDone = isThere && job["until"].Int() <= request.Now;
    player.HasNews = true;
    Json reply = Json::Object();
    if (action == "craft") {
        if (isThere) Refuse("This place is taken.");
        if (place > 0 && !player.Notes.IsPremium) Refuse("This place belongs to the premium account.");
        const std::vector<int> cards = ReadNumbers(request.Text("cards"));
        Json begun = Begin(player, request.Text("type"), cards);
        begun["until"] = request.Now + begun["seconds"].Int();
        job = std::move(begun);
        if (const Json changes = TrimDecks(player, cards); changes.Size() > 0)
            reply["craftaction"]["dcs"] = changes;
    } else if (action == "claim") {
        if (!isDone) Refuse("There is nothing to claim yet.");
        Claim(request, std::exchange(job, Json()), reply);
    } else if (action == "skip") {
        // The player pays what he has seen, but nobody names his own price.
        const int price = PriceToSkip(request.Game.Rules, job["until"].Int() - request.Now);
        const int offered = request.Int("c");
        if (!isThere || isDone) Refuse("There is nothing to wait for.");
        if (offered < std::max(price - 1, 1)) Refuse("This costs more by now.");
        player.AddMoney("gems", -std::min(price, offered));
        job["until"] = request.Now;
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

Json Workshop::Begin(Profile& player, const std::string& type, const Cards& cards) const {
    if (type == "Dismantle") return Dismantle(player, cards);
    if (cards.size() != 1 || (type != "Craft" && type != "Upgrade")) Refuse("Nobody can make this.");
    return type == "Craft" ? Craft(player, cards[0]) : Upgrade(player, cards[0]);
}

Json Workshop::Craft(Profile& player, int card) const {
    const auto recipe = _recipes.find(card);
    if (recipe == _recipes.end()) Refuse("There is no recipe for this card.");
    Json parts = Json::List();
    for (const auto& [part, number] : recipe->second.Parts) {
        player.AddCards(part, -number);
        parts.Add(Part(part, number));
    }
    player.AddMoney("gold", -recipe->second.Gold);
    return {{"type", "Craft"},
            {"made", card},
            {"number", 1},
            {"parts", parts},
            {"seconds", recipe->second.Seconds}};
}

int Workshop::DustOf(const CardList::Card& card) const {
    const char* kind = card.Type == "a" ? "ability" : "equip";
    return int(_rules["dismantle"][kind].At(std::size_t(card.Rarity)).Int());
}

Json Workshop::Dismantle(Profile& player, const Cards& cards) const {
    if (cards.empty()) Refuse("Choose at least one card.");
    int dust = 0;
    Json parts = Json::List();
    for (const int id : cards) {
        const CardList::Card& card = Known(id);
        const bool isWorn = card.IsWorn();
        if (!isWorn && card.Type != "a") Refuse("This cannot be taken apart.");
        if (card.Values["mods"].Text().find("nodestr") != std::string::npos)
            Refuse("This cannot be taken apart.");
        if (SpareOf(player, id) < 1) Refuse("You have no copy to spare.");
        player.AddCards(id, -1);
        if (isWorn) RefuseIfWorn(player, id);
        parts.Add(Part(id, 1));
        dust += DustOf(card);
    }
    return {{"type", "Dismantle"},
            {"made", _rules["ability"]["basecard"]},
            {"number", dust},
            {"parts", parts},
            {"seconds", _rules["dismantle"]["time"]}};
}

Json Workshop::Upgrade(Profile& player, int id) const {
    const CardList::Card& card = Known(id);
    if (card.Type != "a" || !card.HasUpgrade) Refuse("This card cannot be upgraded.");
    const auto copies = player.Cards.find(id);
    if (SpareOf(player, id) <= CopiesUsedUp) Refuse("You need at least three copies that are not upgraded.");
    if (const int most = MostInDeck(card); copies->second.Upgraded + UpgradesUnderWay(player, id) >= most)
        Refuse("A deck holds up to " + std::to_string(most) + " copies, and as many are upgraded.");
    player.AddCards(id, -CopiesUsedUp);
    return {{"type", "Upgrade"},
            {"made", id},
            {"number", 1},
            {"parts", Json::List({Part(id, 1), Part(id, 1), Part(id, 1)})},
            {"seconds", _rules["upgrade"]["time"].At(std::size_t(card.Rarity))}};
}

void Workshop::Claim(Request& request, const Json& job, Json& reply) const {
    const int card = int(job["made"].Int()), number = int(job["number"].Int());
    const std::string type = job["type"].Text();
    if (type == "Upgrade") return request.Player.AddCards(card, 0, 1);
    request.Player.AddCards(card, number);
    if (type != "Craft") return;
    if (const Json counted = request.Player.Quests.Count("craft", number, request.Now); !counted.IsNull())
        reply["qUpd"] = counted;
}

void Workshop::MakeMore(Request& request, Json& job) const {
    const std::int64_t more = request.Int("newNumber") - job["number"].Int();
    if (Known(int(job["made"].Int())).Type != "c" || job["type"].Text() != "Craft")
        Refuse("Of this you can make one at a time.");
    if (more < 1) Refuse("So many are on their way already.");
    for (const Json& part : std::as_const(job)["parts"].AsItems())
        request.Player.AddCards(int(part.At(0).Int()), -more * part.At(1).Int());
    job["number"] = job["number"].Int() + more;
    job["until"] = job["until"].Int() + more * job["seconds"].Int();
}
