#include "play/Info.h"

#include "accounts/Accounts.h"
#include "battle/cards/CardList.h"
#include "chat/Messages.h"
#include "people/ClanPages.h"
#include "people/PeopleRecords.h"
#include "play/Battles.h"
#include "play/Campaign.h"
#include "play/Claims.h"
#include "play/Daily.h"
#include "play/DeckLessons.h"
#include "play/Events.h"
#include "play/Gauntlet.h"
#include "play/Gifts.h"
#include "play/News.h"
#include "play/Packs.h"
#include "play/Request.h"
#include "play/Store.h"
#include "play/Videos.h"
#include "play/Workshop.h"
#include "play/World.h"
#include "war/Standing.h"

#include <limits>
#include <utility>

namespace {

using Number = News::Number;
// Larger than the number of any change. Passed as `heard` when the reply already has the sections: nothing is
// added to it, and their changes count as told.
constexpr Number Everything = std::numeric_limits<Number>::max();

// Whether the request asks for all changes. "infoRefresh" can also ask only for gifts or the clan.
bool IsRefresh(const Request& request) {
    return request.Text("a") == "infoRefresh" && !request.Call.Has("lastID") && !request.Call.Has("types");
}

Number HeardBy(const Request& request) {
    return request.Game.News->HeardBy(request.Player.UserID, request.Sender.ID,
                                      Json(request.Text("heard")).Int());
}

// Notes the present hour as that of the player's last visit, which others see. Returns whether the hour has
// changed since the visit before.
bool Note(Request& request) {
    constexpr std::int64_t Hour = 3600;
    const std::int64_t now = request.Now / Hour;
    return std::exchange(request.Player.Notes.Seen, now) != now;
}

// The sections that clients read from any reply. For quests, the store, the workshop and videos they have
// requests of their own.
Json Sections(Request& request, Json campaign) {
    return {{"user", Info::User(request)},
            {"campaign", std::move(campaign)},
            {"qUpd", {{"ev", Events::News(request)}}},
            {"defenses", Standing::Defences(request.Player, request.Now)},
            {"clan", ClanPages::Section(request)},
            {"umsg", request.Game.Messages->Summary(request.Player.UserID)},
            {"test", int(request.Player.Notes.IsTester)}};
}

// Returns the sections that have changed after the number `heard`. Changes in "campaign" are marked in the
// profile, so that they come with the reply, too.
Json TellSince(Request& request, Json sections, Number heard) {
    Profile& player = request.Player;
    const auto isNews = [&](const std::string& subject, const Json& value) {
        return request.Game.News->Tell(player.UserID, subject, value, request.Now) > heard;
    };
    Json campaign = std::as_const(sections)["campaign"], news = Json::Object();
    // Events are compared one by one, since each device asks for the events that it knows.
    for (const Json& event : std::as_const(sections)["qUpd"]["ev"].AsItems())
        if (isNews(event["ID"].Text(), event)) news["qUpd"]["ev"].Add(event);
    for (const char* key : {"campaign", "qUpd"}) sections.Remove(key);
    for (const auto& [key, section] : sections.AsMembers())
        if (isNews(key, section)) news[key] = section;
    if (campaign.IsNull()) return news;
    for (const auto& [list, changed] :
         {std::pair("heroes", &player.ChangedHeroes), {"areas", &player.ChangedAreas}})
        for (const Json& record : std::as_const(campaign)[list].AsItems())
            if (isNews(list + record["ID"].Text(), record)) changed->insert(int(record["ID"].Int()));
    if (campaign.Has("wDC")) player.HasNewKeep |= isNews("wDC", std::as_const(campaign)["wDC"]);
    for (const char* list : {"heroes", "areas", "wDC", "cards", "decks", "rewards"}) campaign.Remove(list);
    player.HasNews |= isNews("campaign", campaign);
    return news;
}

// Notes changed cards, decks and gifts. They change only in the player's own requests, whose replies have
// them.
void TellThings(const Request& request) {
    const Profile& player = request.Player;
    for (const auto& [things, changed] : {std::pair(News::Cards, &player.ChangedCards),
                                          {News::Decks, &player.ChangedDecks},
                                          {News::Gifts, &player.ChangedGifts}})
        request.Game.News->Tell(player.UserID, things, *changed);
}

void RepeatThings(Request& request, Number heard) {
    Profile& player = request.Player;
    const auto repeat = [&](News::Things things, const auto& owned, std::set<int>& changed) {
        const std::set<int> since = request.Game.News->ChangedAfter(player.UserID, things, heard);
        for (const auto& [id, thing] : owned)
            if (heard == 0 || since.contains(id)) changed.insert(id);
    };
    repeat(News::Cards, player.Cards, player.ChangedCards);
    repeat(News::Decks, player.Decks, player.ChangedDecks);
    repeat(News::Gifts, player.Gifts, player.ChangedGifts);
}

// Quests and goods are compared only by the number of the day or the stock: printing them takes longer.
bool AreQuestsNews(Request& request, Number heard) {
    return request.Game.News->Tell(request.Player.UserID, "quests", request.Player.Quests.DayAt(request.Now),
                                   request.Now) > heard;
}
bool AreGoodsNews(Request& request, Number heard) {
    return request.Game.News->Tell(request.Player.UserID, "goods", request.Game.Store->FillingAt(request.Now),
                                   request.Now) > heard;
}

}  // namespace

namespace Info {

Json User(const Request& request) {
    const PeopleRecords records(request.Game, request.Now);
    if (const auto self = People::Find(request.Game, request.Player.UserID)) return records.Profile(*self);
    return {{"uid", request.Player.UserID}, {"un", ""}};  // before the player has chosen a name
}

Json Quests(Request& request) {
    Json section = request.Player.Quests.Section(request.Now);
    section["ev"] = Events::Section(request);
    return section;
}

Json Full(Request& request) {
    Profile& player = request.Player;
    Note(request);
    Battles::EndLate(request);
    Packs::TellUnseen(player);
    Daily::Greet(request);
    DeckLessons::Repeat(request);
    Gauntlet::Rank(request);
    const Json quests = Quests(request);
    player.ChangedGifts.clear();
    Json reply = Sections(request, request.Game.Campaign->Full(Claims::BeforeClaim(player), request.Now));
    TellSince(request, reply, Everything);
    Claims::Tell(player);
    Standing::Tell(request, reply);
    reply.Remove("qUpd");
    reply.Merge({{"ccards", request.Game.Cards->Potions()},
                 {"ini",
                  {{"quest", quests},
                   {"store", request.Game.Store->Section(request)},
                   {"craft", request.Game.Workshop->Section(request)}}},
                 {"ads", Videos::Section(request)},
                 {"msgs", Daily::Messages(request)}});
    // A new player attacks by a tap, even if another player had set a long press on this device. Later his
    // own choice holds.
    if (!std::exchange(player.Notes.HasVisited, true)) reply["initialOptions"] = {{"longPress", 0}};
    return reply;
}

void Answered(Request& request, Json& reply, Number before) {
    const bool isRefresh = IsRefresh(request), isFull = request.Text("a") == "fullinfo";
    if (!isRefresh) {
        Json told = Json::Object();
        for (const char* key : {"campaign", "clan"})
            if (reply.Has(key)) told[key] = std::as_const(reply)[key];
        TellSince(request, std::move(told), Everything);
        TellThings(request);
        if (isFull || reply.Has("quest")) AreQuestsNews(request, Everything);
        if (isFull || reply.Has("store")) AreGoodsNews(request, Everything);
        // "campaign" has the player's new score, so the reply also tells which raids have changed it.
        if (reply.Has("campaign") && Standing::HasNews(request.Player)) Standing::Tell(request, reply);
    }
    News::Span span{before, request.Game.News->LastOf(request.Player.UserID)};
    if (isFull) span.After = 0;
    // A refresh brings all changes since the last one that the device has received, except while the rewards
    // of a battle are not claimed.
    if (isRefresh && !Claims::AreWithheld(request.Player)) span.After = HeardBy(request);
    if (span.After != span.Last) reply["news"] = Json::List({span.After, span.Last});
    // A plain server's replies to orders lack the changes: the next refresh has them.
    if (isRefresh || isFull || !request.Game.IsPlain)
        request.Game.News->NoteSent(request.Player.UserID, request.Sender.ID, span);
}

Json News(Request& request) {
    if (request.Text("types") == "clan") return {{"clan", ClanPages::Section(request)}};
    if (request.Call.Has("lastID"))
        return {{"rewards", Gifts::Since(request, request.Int("lastID"))},
                {"lr", request.Player.Gifts.empty() ? 0 : request.Player.Gifts.rbegin()->first}};
    const Number heard = HeardBy(request);
    const bool isNewHour = Note(request);
    // When a battle's time is up, the battle screen asks the server to end it. If the screen has not done so
    // within 60 seconds, the next refresh ends the battle.
    constexpr int BoardAsksFor = 60;
    Battles::EndLate(request, BoardAsksFor);
    Gauntlet::Rank(request);
    const bool isWithheld = Claims::AreWithheld(request.Player);
    Json sections =
        Sections(request, isWithheld ? Json() : request.Game.Campaign->Around(request.Player, request.Now));
    if (isWithheld) sections.Remove("qUpd");
    TellThings(request);
    Json news = TellSince(request, std::move(sections), heard);
    if (!isWithheld) {
        RepeatThings(request, heard);
        if (AreQuestsNews(request, heard)) {
            news["qUpd"].Merge(request.Player.Quests.Section(request.Now));
            if (heard > 0) news["qUpd"]["dn"] = 1;  // "new day"; comes again when the first reply was lost
        }
    }
    if (AreGoodsNews(request, heard)) news["update"]["store"]["full"] = request.Game.Store->Section(request);
    if (news.Has("defenses")) Standing::Tell(request, news);
    // A new day may bring messages, and rewards that the player has not taken are offered again.
    if (isNewHour) Daily::Greet(request);
    if (Json messages = Daily::Messages(request); messages.Size() > 0) news["msgs"] = std::move(messages);
    // The menu shows new messages and a new profile only if the reply also has the player's money: `HasNews`
    // adds it.
    if (news.Has("msgs") || news.Has("user")) request.Player.HasNews |= !isWithheld;
    return news;
}

}  // namespace Info
