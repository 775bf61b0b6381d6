#include "play/Pages.h"

#include "base/Call.h"
#include "base/Secrets.h"
#include "frame/World.h"
#include "play/Battles.h"
#include "play/Claims.h"
#include "play/Daily.h"
#include "play/Decks.h"
#include "play/Gauntlet.h"
#include "play/Gifts.h"
#include "play/Identity.h"
#include "play/Raids.h"
#include "play/Request.h"

#include <algorithm>
#include <functional>
#include <utility>

namespace {

constexpr std::size_t SlotsOfKeep = 4;
constexpr std::int64_t SecondsBetweenVideos = std::int64_t{4} * 3600;
constexpr int GemsOfVideo = 2;

// ---- the player's data ------------------------------------------------------------------------------------

Json VideoSection(const Request& request) {
    const std::int64_t next = std::as_const(request.Player.Notes)["video"]["next"].Int();
    const std::int64_t left = std::max<std::int64_t>(next - request.Now, 0);
    return {{"nts", left > 0 ? left : SecondsBetweenVideos},
            {"slots", left > 0 ? Json::List() : Json::List({"std"})}};
}

Json User(const Request& request) {
    const Account* account = request.Game.Accounts.Find(request.Player.UserID);
    return {{"uid", request.Player.UserID},
            {"un", account ? account->Name : ""},
            {"s", 0},
            {"l", 1},
            {"st", {{"cp", request.Game.Campaign.Explored(request.Player)}}}};
}

Json FullInfo(Request& request) {
    Gauntlet::Rank(request);
    Json reply = {{"lr", request.Now},
                  {"user", User(request)},
                  {"campaign", request.Game.Campaign.Full(request.Player, request.Now)},
                  {"ccards", request.Game.Cards.Potions()},
                  {"ini",
                   {{"quest", request.Player.Quests.Section(request.Now)},
                    {"store", request.Game.Campaign.Store(request.Player, request.Now)},
                    {"craft", {{"cj", Json::List({Json{{"st", "Idle"}}, Json{{"st", "Idle"}}})}}}}},
                  {"ads", VideoSection(request)},
                  {"msgs", Daily::Messages(request)},
                  {"test", std::as_const(request.Player.Notes)["tester"].Int()}};
    // A new player selects by a tap and attacks by a long press. Later his own choice holds.
    Json& visited = request.Player.Notes["visited"];
    if (visited.IsNull()) reply["initialOptions"] = {{"longPress", 1}};
    visited = 1;
    return reply;
}

Json News(Request& request) {
    if (request.Text("types") == "clan") return {{"clan", {{"leave", 1}}}};
    if (request.Call.Has("lastID")) return {{"rewards", Gifts::Since(request, request.Int("lastID"))}};
    return {{"user", User(request)}};
}

Json UserData(Request& request) {
    Json& seen = request.Player.Notes["tutorials"];
    if (request.Text("action") == "load") return {{"udata", {{"tu", seen.IsList() ? seen : Json::List()}}}};
    const std::string trigger = request.Text("val");
    const bool isNew =
        std::ranges::none_of(seen.AsItems(), [&](const Json& known) { return known.Text() == trigger; });
    if (request.Text("type") == "tutorial" && isNew) seen.Add(trigger);
    return Json::Object();
}

Json ClanSupport(Request&) { return {{"clanSupport", {{"noClan", 1}}}}; }

Json ChangeIdentity(Request& request) {
    const std::string type = request.Text("type");
    if (type == "nameChange") return Identity::Rename(request);
    if (type == "resetStory") return Identity::ResetStory(request);
    return {{"friendsFB", {{"count", 0}}}};
}

// Whoever runs this server is told already.
Json Feedback(Request&) { return Json::Object(); }

// ---- decks, potions, the keep -----------------------------------------------------------------------------

Json ChangeDeck(Request& request) {
    if (request.Text("deckAction") == "buyPage") {
        BuyDeckPage(request.Player, request.Game);
        return Json::Object();
    }
    const int id = SaveDeck(request.Player, request.Call, request.Game);
    return {{"deck", request.Game.Campaign.Deck(request.Player, id)}};
}

Json Consume(Request& request) {
    const int id = request.Int("id"), hero = request.Int("heroid");
    const CardList::Card* card = request.Game.Cards.Find(id);
    if (!card || card->Type != "c" || card->SubType != "mi")
        throw Refusal("CONSUME", "This cannot be drunk here.");
    request.Player.AddCards(id, -1);
    if (card->IsForHeroes) {
        if (!request.Player.Heroes.contains(hero))
            throw Refusal("CONSUME", "This hero does not travel with you.");
        request.Player.Hero(hero).Merge({{"wounds", 0}, {"restedAt", 0}});
    }
    const Json counted = request.Player.Quests.Count("potion", 1, request.Now);
    return counted.IsNull() ? Json::Object() : Json{{"qUpd", counted}};
}

Json ChangeDefence(Request& request) {
    const int level = request.Int("levelID");
    const std::vector<int> cards = ReadNumbers(request.Text("modIDs"));
    const auto typeOf = [&](int id) {
        const CardList::Card* card = request.Game.Cards.Find(id);
        return card ? card->Type : std::string();
    };
    const auto fitsSlot = [&](int id) {
        const std::string type = typeOf(id);
        return type == "wa" || type == "wb" || type == "wm";
    };
    if (request.Player.CountOf(level) < 1 || typeOf(level) != "wl")
        throw Refusal("WAR", "You do not own this battlefield.");
    if (cards.size() > SlotsOfKeep) throw Refusal("WAR", "This battlefield has no room for so many cards.");
    for (const int card : cards)
        if (card != 0 && (!fitsSlot(card) || request.Player.CountOf(card) < std::ranges::count(cards, card)))
            throw Refusal("WAR", "You do not own all cards of this defence.");
    request.Player.Notes["keep"] = {{"level", level}, {"cards", Json::ListOf(cards)}};
    request.Player.HasNews = true;
    return Json::Object();
}

Json War(Request& request) {
    if (request.Text("type") == "changeDefenseMods") return ChangeDefence(request);
    return Raids::Start(request);
}

// ---- store, workshop, videos ------------------------------------------------------------------------------

Json StoreSection(Request& request) {
    return {{"store", request.Game.Campaign.Store(request.Player, request.Now)}};
}

Json CraftSection(Request&) {
    return {{"craft", {{"cj", Json::List({Json{{"st", "Idle"}}, Json{{"st", "Idle"}}})}}}};
}

// The store of a desk sells for play money; its receipts name the product and the order.
Json Purchase(Request& request) {
    Json& orders = request.Player.Notes["orders"];
    if (request.Text("action") == "req") {
        const Json product = request.Game.Campaign.Product(request.Int("prodid"), {});
        if (product.IsNull()) throw Refusal("IAP", "This is no longer sold.");
        if (request.Player.HasBought(product["idGP"].Text()))
            throw Refusal("IAP", "You have bought this already.");
        const std::string order = RandomHex(8);
        orders[order] = product["idGP"];
        return {{"order",
                 {{"ID", order},
                  {"prodID", product["ID"]},
                  {"st", "Active"},
                  {"vendID", product["idGP"]},
                  {"dpl", order}}}};
    }
    const std::string receipt = request.Call.FormText("receipt"), vendor = request.Text("productid");
    const std::string order = receipt.substr(receipt.rfind(':') + 1);
    if (!orders.Has(order) || orders[order].Text() != vendor || receipt != "desk:" + vendor + ":" + order ||
        request.Player.HasBought(vendor))
        return {{"orderValidated", 0}, {"rejectAction", "complete"}};
    const Json product = request.Game.Campaign.Product(0, vendor);
    request.Player.AddMoney("gems", int(product["gems"].Int()));
    orders.Remove(order);
    Json reply{{"orderValidated", 1},
               {"orderMsgs", Json::List({"You have received " + product["gems"].Text() + " gems."})}};
    if (product["c"].Int() == 1) return reply;
    request.Player.Notes["bought"].Add(vendor);
    reply["update"]["store"]["full"] = request.Game.Campaign.Store(request.Player, request.Now);
    return reply;
}

Json Video(Request& request) {
    const std::string type = request.Text("type");
    Json& note = request.Player.Notes["video"];
    const bool isReady = note["next"].Int() <= request.Now;
    if (type == "reqShowVid") {
        note["id"] = isReady ? RandomHex(8) : "0";
        return {{"rewardVid", note["id"]}, {"slot", request.Text("slot")}};
    }
    if (type == "complVid") {
        if (note["id"].Text().size() < 2 || note["id"].Text() != request.Text("aid"))
            throw Refusal("ADS", "This video has been rewarded already.");
        note = {{"next", request.Now + SecondsBetweenVideos}};
        request.Player.AddMoney("gems", GemsOfVideo);
    }
    return {{"ads", VideoSection(request)}};
}

Json QuestSection(Request& request) { return {{"quest", request.Player.Quests.Section(request.Now)}}; }

Json PrivateMessages(Request& request) {
    return request.Game.Messages.Answer(request.Player.UserID, request.Call, request.Now);
}

Json Say(Request& request) {
    const Account* account = request.Game.Accounts.Find(request.Player.UserID);
    const Chat::Sender sender{request.Player.UserID, account->Name, request.Sender.ID};
    return {
        {"msg", request.Game.Chat.Say(sender, request.Text("channel"), request.Text("text"), request.Now)}};
}

using Page = Json (*)(Request&);

const std::map<std::string, Page> Pages{
    {"actions", Battles::Act},
    {"ads", Video},
    {"cancelgame", Battles::Cancel},
    {"chat", Say},
    {"claim", Claims::Claim},
    {"clanSupport", ClanSupport},
    {"consume", Consume},
    {"craftupdate", CraftSection},
    {"deck", ChangeDeck},
    {"feedback", Feedback},
    {"fullinfo", FullInfo},
    {"gamedata", Battles::Load},
    {"iap", Purchase},
    {"infoRefresh", News},
    {"messages", PrivateMessages},
    {"newgame", Battles::Start},
    {"profile", ChangeIdentity},
    {"questupdate", QuestSection},
    {"storeupdate", StoreSection},
    {"timedEvent", Daily::Claim},
    {"userdata", UserData},
    {"war", War},
};

}  // namespace

namespace PlayPages {

Json Answer(World& world, const Session& session, const Call& call) {
    const auto page = Pages.find(call.Text("a"));
    if (page == Pages.end())
        throw Refusal("REQUEST", "The server does not know this request.", Refusal::Shown::No);
    const std::int64_t now = world.Clock.Now();
    const auto known = world.Profiles.Find(session.UserID);
    Profile player = known ? *known : world.Campaign.NewPlayer(session.UserID);
    Request request{world, session, call, player, now};
    Json reply = page->second(request);
    if (player.HasChanged()) reply["campaign"] = world.Campaign.Changes(player, now);
    world.Profiles.Keep(std::move(player));
    return reply;
}

}  // namespace PlayPages
