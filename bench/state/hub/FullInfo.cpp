/*
 * Measures how long it takes to turn one large server reply into campaign and clan state, in times
 * of RapidJSON parsing the same text. The reply is put together once before the timing starts.
 * Each timed load parses it anew, fills a new campaign and checks the counts, and the world is
 * reset between rounds.
 */
#include "engine/core/Object.h"
#include "engine/core/World.h"
#include "engine/data/Json.h"
#include "state/campaign/ServerCampaign.h"
#include "state/clan/ServerClan.h"
#include "support/Measure.h"

#include <fmt/format.h>
#include <rapidjson/document.h>

#include <cstdlib>

namespace {

// Calls entry with 1 to count and puts commas between the results only. The entries bring their
// own quotes, braces or keys, so the same helper fills both arrays and the object of clan members.
template <class Entry>
std::string List(int count, const Entry& entry) {
    std::string text;
    for (int i = 1; i <= count; ++i) text += (i > 1 ? "," : "") + entry(i);
    return text;
}

// The server's reply for a player with 5,000 cards, 500 areas and a clan of 300.
std::string LargeInfo() {
    const std::string cards = List(5000, [](int i) {
        // Every third card has "ratk" in a field that the others leave empty.
        return fmt::format(R"("{0}|{0}|Rain of Reeds|a|a|ab|0|rain_of_reeds|{1}|2|2|a|Range|{2}|Enemy|)"
                           R"(+{2} damage. Cripple the target for 2 turns.|0|{3}||0|0|||||||4|1||0|2|7|)"
                           R"(+7 damage. Cripple the target for 3 turns.")",
                           i, i % 5, i % 9, i % 3 ? "" : "ratk");
    });
    const std::string areas = List(500, [](int i) {
        // Each area names the one before it as "pID", so the 500 form a single chain that starts
        // from 0.
        return fmt::format(
            R"({{"ID":{0},"pID":{1},"p":1,"name":"Old Road {0}","desc":"The road to the keep.","type":"Main",)"
            R"("icon":"road","pos":"{0},250","ds":1,"acc":1,"st":0,"cpl":1,"og":0,"lvl":1,"lvls":3,"prg":0,"cmb":0,)"
            R"("xpl":0,"rfr":3600,"rws":{{"s":[{{"t":"gold","v":50,"a":1}},{{"t":"gems","v":5,"a":0}}]}}}})",
            i, i - 1);
    });
    const std::string members = List(300, [](int i) {
        return fmt::format(R"("{0}":{{"un":"Player {0}","s":{0},"l":12,"lo":3,"cr":"Member"}})", i);
    });
    return R"({"campaign":{"gold":500,"gold2":50,"started":1,"areas":[)" + areas + R"(],"cards":[)" + cards +
           R"(]},"clan":{"ID":7,"name":"Owls","invite":"Open","mc":300,"lid":1,"ms":{)" + members + "}}}";
}

// Parsing is part of the measured work. The object stays in the world when this returns, and the
// ClearUp step takes it away outside the timing.
void Load(const std::string& text) {
    engine::Object& object = engine::Object::Create("player");
    object.SetActive(false);
    auto& campaign = object.Add<ServerCampaign>();
    const engine::Json info = engine::Json::Parse(text);
    campaign.UpdateFromJSON(info["campaign"], false);
    campaign.UpdateClan(info["clan"]);
    if (campaign.Cards.size() != 5000 || campaign.Areas.size() != 500 || campaign.Clan->Members.size() != 300)
        std::abort();
}

const bench::Measurement FullInfo("full info", [] {
    // The records of the cards and areas alone take longer than RapidJSON takes to parse the text.
    constexpr double Goal = 2.2;
    const std::string text = LargeInfo();
    bench::PrintRatio(
        "full info: 5,000 cards, 500 areas and 300 clan members are loaded, in times of RapidJSON",
        [&] { Load(text); },
        [&] {
            // The document is local, so its destruction is timed along with the parsing.
            rapidjson::Document document;
            if (document.Parse(text.c_str()).HasParseError()) std::abort();
        },
        {.Goal = Goal, .ClearUp = [] { engine::World::Instance().Reset(); }});
});

}  // namespace
