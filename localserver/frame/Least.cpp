#include "frame/Least.h"

#include "base/Call.h"

#include <map>
#include <string>
#include <string_view>

namespace {

// Clients read these sections from every reply.
constexpr std::string_view Sections[] = {"campaign", "ccards", "qUpd", "defenses", "clan", "update",
                                         "msgs",     "ads",    "umsg", "test",     "lr",   "initialOptions"};

// The section that is the answer to an order, by the order's "a".
const std::map<std::string, std::string_view> Answers{{"ads", "ads"}, {"clan", "clan"}, {"messages", "umsg"}};

// A kind of record, and the values of its members that clients assume when a member is missing.
struct Kind {
    const char* Zero = "";                       // numbers that are 0
    const char* Empty = "";                      // texts, lists and objects that are empty
    Json Others = Json::Object();                // members with another value
    std::map<std::string, std::string> Holds{};  // the kinds of the records in it, or in its lists
};

// Clients keep the last value of some members that are missing, such as "ds" of quests, the days in a row.
// These members are not listed, so that their 0 is sent.
const std::map<std::string, Kind> Kinds{
    {"reply",
     {.Holds = {{"actions", "action"},
                {"campaign", "campaign"},
                {"clan", "clan"},
                {"clans", "clan"},
                {"craft", "workshop"},
                {"craftaction", "workshop"},
                {"deck", "deck"},
                {"defenses", "defenses"},
                {"game", "game"},
                {"ini", "reply"},
                {"qUpd", "quests"},
                {"quest", "quests"},
                {"rewards", "gift"}}}},
    {"campaign",
     {.Zero =
          "gold gold2 goldwar started prg clanHeroID clanHeroXP gameID wGameID areaID areaOrder dps ds pr "
          "ncg wRank wScore wAWins wDWins wGold wDL wDeck wLvl",
      .Empty = "areas wMods",
      .Holds = {{"heroes", "hero"}, {"areas", "area"}, {"decks", "deck"}, {"rewards", "gift"}}}},
    {"hero", {.Zero = "l2 xp xp2 i it"}},
    {"area",
     {.Zero = "pID p ds st cpl og prg cmb xpl rfr ub", .Empty = "desc md", .Holds = {{"rank", "event"}}}},
    {"deck", {.Zero = "v", .Empty = "n"}},
    {"gift", {.Zero = "c", .Holds = {{"rw", "gift's reward"}}}},
    {"gift's reward", {.Others = {{"a", 1}}}},
    {"defenses", {.Zero = "wRank wScore wDWins wGold", .Empty = "list"}},
    {"clan", {.Zero = "ws", .Empty = "desc msg up", .Holds = {{"as", "clan's area"}, {"us", "applicants"}}}},
    {"clan's area", {.Zero = "life"}},
    {"applicants", {.Empty = "approving"}},
    {"quests", {.Zero = "dn", .Empty = "ev", .Holds = {{"qs", "quests by kind"}, {"ev", "event"}}}},
    {"quests by kind", {.Holds = {{"d", "quest"}, {"a", "quest"}}}},
    {"quest", {.Zero = "p cl", .Empty = "cat"}},
    {"event", {.Zero = "sc usc urw", .Holds = {{"mo", "quest"}, {"eo", "quest"}}}},
    {"workshop", {.Holds = {{"cj", "job"}}}},
    {"job", {.Zero = "t m", .Empty = "c"}},
    {"game", {.Empty = "lo", .Others = {{"mo", "Combat"}}, .Holds = {{"ca", "action"}}}},
    {"action", {.Holds = {{"areas", "area"}, {"qUpd", "quests"}}}},
    {"action atk", {.Zero = "al ml"}},
    {"action cs", {.Others = {{"ru", -1}}}},
    {"action ns", {.Zero = "bs"}},
};

bool Lists(const std::string& names, const std::string& key) {
    return (" " + names + " ").find(" " + key + " ") != std::string::npos;
}

bool IsDefault(const std::string& kind, const std::string& key, const Json& value) {
    const auto known = Kinds.find(kind);
    if (known == Kinds.end()) return false;
    const bool isEmpty = value.IsSameAs("") || ((value.IsList() || value.IsObject()) && value.Size() == 0);
    return (Lists(known->second.Zero, key) && value.IsSameAs(0)) ||
           (Lists(known->second.Empty, key) && isEmpty) ||
           (known->second.Others.Has(key) && value.IsSameAs(known->second.Others[key]));
}

Json Shorten(const Json& value, const std::string& kind) {
    if (value.IsList()) {
        Json::Items items;
        for (const Json& item : value.AsItems()) items.push_back(Shorten(item, kind));
        return items;
    }
    if (!value.IsObject()) return value;
    // Actions have defaults by their type, such as "atk".
    const std::string type = kind + " " + value["t"].Text();
    const auto& holds = Kinds.at(kind).Holds;
    Json record = Json::Object();
    for (const auto& [key, member] : value.AsMembers()) {
        if (IsDefault(kind, key, member) || IsDefault(type, key, member)) continue;
        const auto held = holds.find(key);
        record[key] = held == holds.end() ? member : Shorten(member, held->second);
    }
    return record;
}

}  // namespace

namespace Least {

void KeepAsked(const Call& call, Json& reply) {
    const auto answer = Answers.find(call.Text("a"));
    for (const std::string_view section : Sections)
        if (answer == Answers.end() || section != answer->second) reply.Remove(section);
    // Clients know these from their request.
    if (reply.Has("deck")) reply["deck"].Remove("cards");
    if (reply.Has("umsg")) reply["umsg"].Remove("action");
}

Json WithoutDefaults(const Json& reply) { return Shorten(reply, "reply"); }

}  // namespace Least
