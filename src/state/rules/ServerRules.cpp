/*
 * Copies the server's page of rules into fields and answers small questions from them, such as
 * rank order and gem prices. UpdateFromJSON reads some values itself, hands the rest to the four
 * Read methods and sets Loaded as its last step. Values read behind a Has check mostly keep what
 * they had when the page lacks them, so their defaults survive; the others are assigned on each
 * read. The rank and time lookups rely on the order in which the server lists the entries.
 */
#include "state/rules/ServerRules.h"

#include "foundation/text/Util.h"
#include "net/connector/VaneConnector.h"
#include "state/rules/ChallengeMode.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int32_t AnyDeckSize = 999;
constexpr float Hour = 3600;

// Single precision: ten hours at 0.1 gems an hour are exactly 1 gem, where double precision would round up to
// 2.
int32_t Gems(float seconds, float perHour) {
    // Rounds up, so a started gem is charged whole: 5400 seconds at 0.5 an hour are 0.75, which
    // costs 1. The clamp has to come before the cast, because converting a float that does not fit
    // into int32_t is undefined; 2e9 still fits.
    return static_cast<int32_t>(std::clamp(std::ceil(seconds * perHour / Hour), 0.0F, 2e9F));
}

}  // namespace

std::vector<std::string> ServerRules::LoadingTips{"XXX"};

void ServerRules::UpdateFromJSON(const engine::Json& page) {
    ReadDecks(page);
    SkipCraftingGemsPerHourFirst = page["skip_craft0"].Float();
    SkipCraftingGemsPerHour = page["skip_craft1"].Float();
    SkipInjuryGemsPerHour = page["skip_injury"].Float();
    WarRationsRefreshGems = JSONHelper::MakeIntListFromJSON(page["war_ration_refresh_cost"]);
    WarOpponentLockTime = page["war_oppo_locktime"].Int();
    RedrawOpponentsGems = page["war_oppo_redraw"].Int();
    LevelXPTiers = JSONHelper::MakeIntListFromJSON(page["lvl_tiers"]);
    RenownXPTiers = JSONHelper::MakeIntListFromJSON(page["rnw_tiers"]);
    // All other data wait for this page, so a broken list must not stop its reading.
    engine::Guard("the challenge modes", [&] {
        JSONSerializable::UpdateFromJSON_String(ChallengeModes, page["challlenge"]["types"]);
    });
    ReadClans(page);
    // The packs are built anew, so those that left the shop disappear. The new objects start with
    // an empty StreaksUser until UpdateStreaksUsers is called on them, and whoever still holds an
    // old shared_ptr keeps the old data.
    PackInfo.clear();
    for (const auto& [key, node] : page["shopinfo"].Members())
        PackInfo[std::string(key)] = std::make_shared<::PackInfo>(std::string(key), node);
    if (const engine::Json speak = page["heal_spk"]) {
        HealSpeak_Enabled = speak[0].Int() == 1;
        HealSpeak_MinTime = speak[1].Int();
        HealSpeak_Interval = speak[2].Int();
        HealSpeak_IntervalRange = speak[3].Int();
        HealSpeak_CounterIncrease = speak[4].Int();
        HealSpeak_CounterMax = speak[5].Int();
    }
    ReadTexts(page);
    ReadNetwork(page);
    if (page.Has("mana_max")) ManaMax = page["mana_max"].Int();
    War_AllowTestRaid = page["test_raid_enabled"].Int() == 1;
    WoundedStayAtHome = page["wounded_rest"].Int() == 1;
    OneBattle = page["one_battle"].Int() == 1;
    // Set last, so that it does not become true before the fields above are filled.
    Loaded = true;
}

void ServerRules::ReadDecks(const engine::Json& page) {
    DeckSizeMinimum = page["decksize_min"].Int();
    DeckSizeMaximum = page["decksize_max"].Int();
    // A maximum of 0 means no practical limit, so comparisons with the deck size need no special
    // case.
    if (DeckSizeMaximum == 0) DeckSizeMaximum = AnyDeckSize;
    DeckPagesCost = JSONHelper::MakeIntListFromJSON(page["deckpages_cost"]);
    Deck_MinCardsPerHero = page.Has("deck_min_cards_per_hero") ? page["deck_min_cards_per_hero"].Int() : 10;
}

void ServerRules::ReadClans(const engine::Json& page) {
    WarRewardsJSON = page["war_weekly"]["rewards"];
    ClanRanks = JSONHelper::MakeStringListFromJSON(page["clan_ranks"]);
    ClanMaxMembers = page["clan_max_members"].Int();
    HeroClanUpgradeLevel = page["clan_card_up"].Int();
    CardID_Relic = page["relic_card"].Int();
    CardIDs_ClanQuest = JSONHelper::MakeIntListFromJSON(page["clan_cards"]);
}

void ServerRules::ReadTexts(const engine::Json& page) {
    if (page.Has("tips")) {
        LoadingTips = JSONHelper::MakeStringListFromJSON(page["tips"]);
        // Mixed once per read; whoever walks through the list in order still gets a random
        // sequence.
        Util::Shuffle(LoadingTips);
    }
    const engine::Json links = page["links"];
    if (links.Has("discord")) LinkDiscord = links["discord"].TextOr("");
    if (links.Has("wiki")) LinkWiki = links["wiki"].TextOr("");
    if (page.Has("faq")) {
        SupportQuestions.clear();
        for (const engine::Json& item : page["faq"].Elements())
            SupportQuestions.push_back({item["title"].TextOr(""), item["text"].TextOr("")});
    }
    if (page.Has("lastOnline")) LastOnline = JSONHelper::MakeStringListFromJSON(page["lastOnline"]);
}

void ServerRules::ReadNetwork(const engine::Json& page) {
    // The page gives milliseconds and both fields hold seconds: 1200 becomes 1.2.
    if (page.Has("netlog_lat"))
        RequestStatistics::LatencyForLog = NetLog_LatencyForLog = page["netlog_lat"].Float() / 1000;
    if (page.Has("netlog_level")) RequestStatistics::Instance().SetLogLevelServer(page["netlog_level"].Int());
}

std::vector<std::string> ServerRules::GetPromoteRanks(std::string_view ownRank) const {
    // Copies from the found rank to the end: with the ranks A, B, C, the rank B gives B and C. An
    // unknown rank makes both iterators equal, hence an empty list.
    return {std::ranges::find(ClanRanks, ownRank), ClanRanks.end()};
}

int ServerRules::PlaceOfRank(std::string_view rank) const {
    const auto place = std::ranges::find(ClanRanks, rank);
    return place == ClanRanks.end() ? -1 : static_cast<int>(place - ClanRanks.begin());
}

std::string ServerRules::LastOnIntervalString(int32_t interval) const {
    // Without this check, size() - 1 would wrap around to a huge index.
    if (LastOnline.empty()) return {};
    const size_t last = LastOnline.size() - 1;
    // Negative values are raised to 0 before the cast, which would otherwise turn them into huge
    // numbers and pick the last text. With four texts, -1 gives the first and 9 the fourth.
    return LastOnline[std::min(static_cast<size_t>(std::max(interval, 0)), last)];
}

int32_t ServerRules::GemCostToSkip(float seconds, float gemsPerHour) {
    return seconds > 0 ? Gems(seconds, gemsPerHour) : 0;
}

int32_t ServerRules::GemCostToSkipCraft(float seconds) const {
    if (seconds <= 0) return 0;
    // The first hour and the rest have their own rates and are rounded up separately. For 9000
    // seconds at 2 and then 0.5 gems an hour, the first hour costs 2 and the remaining 5400
    // seconds cost 0.75, rounded up to 1: 3 gems together.
    return Gems(std::min(seconds, Hour), SkipCraftingGemsPerHourFirst) +
           Gems(std::max(seconds - Hour, 0.0F), SkipCraftingGemsPerHour);
}
