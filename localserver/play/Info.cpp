#include "play/Info.h"

#include "frame/World.h"
#include "people/ClanPages.h"
#include "people/Records.h"
#include "play/Battles.h"
#include "play/Claims.h"
#include "play/Daily.h"
#include "play/DeckLessons.h"
#include "play/Events.h"
#include "play/Gauntlet.h"
#include "play/Gifts.h"
#include "play/Packs.h"
#include "play/Request.h"
#include "play/Videos.h"
#include "war/Standing.h"

#include <utility>

namespace {

// Others see when he was last there. Returns whether an hour has begun since.
bool Note(Request& request) {
    constexpr std::int64_t Hour = 3600;
    const std::int64_t now = request.Now / Hour;
    return std::exchange(request.Player.Notes.Seen, now) != now;
}

// What clients take from any reply. Quests, the store, the workshop and videos are missing here: they are
// asked for when their time has come.
Json Sections(Request& request, Json campaign) {
    return {{"user", Info::User(request)},
            {"campaign", std::move(campaign)},
            {"qUpd", {{"ev", Events::News(request)}}},
            {"defenses", Standing::Defences(request.Player, request.Now)},
            {"clan", ClanPages::Section(request)},
            {"umsg", request.Game.Messages.Summary(request.Player.UserID)},
            {"test", int(request.Player.Notes.IsTester)}};
}

// Returns the sections that are news, and marks what is news in "campaign", so that the reply brings it.
// Cards, decks and gifts change by his own doing only, and are told with it.
template <class IsNews>
Json Select(Profile& player, Json sections, const IsNews& isNews) {
    Json campaign = std::as_const(sections)["campaign"], news = Json::Object();
    sections.Remove("campaign");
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

void NoteTold(Request& request, Json sections) {
    Select(request.Player, std::move(sections), [&](const std::string& subject, const Json& value) {
        request.Game.News.Tell(request.Sender.ID, subject, value, request.Now);
        return false;
    });
}

}  // namespace

namespace Info {

Json User(const Request& request) {
    const Records records(request.Game, request.Now);
    if (const auto self = People::Find(request.Game, request.Player.UserID)) return records.Profile(*self);
    return {{"uid", request.Player.UserID}, {"un", ""}};  // he has not chosen a name yet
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
    Json reply = Sections(request, request.Game.Campaign.Full(Claims::BeforeClaim(player), request.Now));
    request.Game.News.Start(request.Sender.ID);
    NoteTold(request, reply);
    Claims::Tell(player);
    Standing::Tell(request, reply);
    reply.Remove("qUpd");
    reply.Merge({{"ccards", request.Game.Cards.Potions()},
                 {"ini",
                  {{"quest", quests},
                   {"store", request.Game.Store.Section(request)},
                   {"craft", request.Game.Workshop.Section(player, request.Now)}}},
                 {"ads", Videos::Section(request)},
                 {"msgs", Daily::Messages(request)}});
    // A new player attacks by a tap, whoever played on this device before him. Later his own choice holds.
    if (!std::exchange(player.Notes.HasVisited, true)) reply["initialOptions"] = {{"longPress", 0}};
    return reply;
}

void Answered(Request& request, Json& reply) {
    Json told = Json::Object();
    for (const char* key : {"campaign", "clan"})
        if (reply.Has(key)) told[key] = std::as_const(reply)[key];
    NoteTold(request, std::move(told));
    if (!reply.Has("campaign")) return;
    // His score is in it, and with that he reads who has changed it.
    if (Standing::HasNews(request.Player)) Standing::Tell(request, reply);
}

Json News(Request& request) {
    if (request.Text("types") == "clan") return {{"clan", ClanPages::Section(request)}};
    if (request.Call.Has("lastID"))
        return {{"rewards", Gifts::Since(request, request.Int("lastID"))},
                {"lr", request.Player.Gifts.empty() ? 0 : request.Player.Gifts.rbegin()->first}};
    const bool isNewHour = Note(request);
    constexpr int BoardAsksFor = 60;  // seconds, whether its time is up
    Battles::EndLate(request, BoardAsksFor);
    Gauntlet::Rank(request);
    const bool isWithheld = Claims::AreWithheld(request.Player);
    Json sections =
        Sections(request, isWithheld ? Json() : request.Game.Campaign.Around(request.Player, request.Now));
    if (isWithheld) sections.Remove("qUpd");
    Json news =
        Select(request.Player, std::move(sections), [&](const std::string& subject, const Json& value) {
            return request.Game.News.Changes(request.Sender.ID, subject, value, request.Now);
        });
    if (news.Has("defenses")) Standing::Tell(request, news);
    // A new day brings its own, and what he has not taken is offered again.
    if (isNewHour) Daily::Greet(request);
    if (Json messages = Daily::Messages(request); messages.Size() > 0) {
        news["msgs"] = std::move(messages);
        request.Player.HasNews |= !isWithheld;  // with it a menu that is open shows them
    }
    return news;
}

}  // namespace Info
