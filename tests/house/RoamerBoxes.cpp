// Opens one box after the other, and closes it in every way that it has.
#include "house/Roamer.h"

#include <algorithm>
#include <cstdint>
#include <fstream>

namespace {

const std::string Party = "tap ButtonDecks/Button; skip 1.5; tap DeckSelector/DeckSelectItem; skip 2";
const std::string War = "tap ButtonRaids; skip 1.5";
const std::string Collection = "tap ButtonInventory/Button; skip 1.5; tap ";

}  // namespace

// `Way` leads from the menu to the screen below the box, and `Opens` opens the box.
const std::vector<Roamer::KnownBox>& Roamer::KnownBoxes() {
    static const std::vector<KnownBox> boxes = {
        {"MessageBoxPay", War, "tap ButtonRestock"},
        {"MessageBoxOffer", "tap ButtonShop/Button; skip 2; tap TabOffers; skip 1",
         "tap ShopOffers/Content/Shelves/Others/GUICard"},
        {"MessageBoxListSelect",
         "tap ButtonClan/Button; skip 2; tap TabMembers; skip 1; tap MemberRows/CR: 0; skip 1",
         "tap ButtonPromote"},
        {"ModalFeedback", "", "tap Menu/ButtonFeedback"},
        {"MessageBox", "tap Menu/ButtonFeedback; skip 1", "tap Questions/Question0"},
        {"MessageBoxInput", "tap ButtonOptions/Button; skip 1", "tap Player/ButtonName"},
        {"ModalTextBox", "", "tap ButtonNews/Button"},
        {"ModalChatPanel", "", "tap Chat/ButtonChat"},
        {"NoMoneyBox", "", "tap InfoBarCampaign/Gold"},
        {"ModalUserClanBox", "", "tap Player/ButtonProfile"},
        {"ModalUserMessageBox", War + "; tap Standing/ButtonRanks; skip 2; tap Rows/CR: 3; skip 1",
         "tap Buttons/ButtonMessage"},
        {"ModalRaidsPanel", War, "tap ButtonReport"},
        {"ModalCardList", War, "tap Keep/Ground/Card/GUICard"},
        {"ModalCardDisplay", Collection + "ButtonAbility; skip 1", "tap Cards/CR: 0"},
        {"ModalHeroInfoBox", Collection + "ButtonHero; skip 1", "tap Cards/CR: 0"},
        {"ModalCrateContent", "tap ButtonQuests/Button; skip 1.5; tap TabAchievements; skip 1",
         "tap Rows/CR: 1/Reward/ButtonInfo"},
        {"MessageBoxInfo", Party, "tap Right/ButtonInfo"},
        {"ModalDeckViewMini", Party, "tap ButtonWholeDeck"},
        {"ModalCardFilterBox", Party, "tap ButtonTags"},
    };
    return boxes;
}

// Boxes that depend on the player's profile, such as those at the start of a day.
std::vector<Roamer::KnownBox> Roamer::BoxesOfAMorning() const {
    constexpr std::int64_t Day = 24 * 3600;
    const std::int64_t now = _game.Server.Now();
    const std::string yesterday = std::to_string(now / Day - 1);
    return {
        {"ModalDailyLogin", "", "", R"("notes":{"login":{"streak":3,"day":)" + yesterday + "}}"},
        {"ModalDailyGems", "", "",
         R"("notes":{"dailyGems":{"gems":20,"day":0,"until":)" + std::to_string(now + 9 * Day) + "}}"},
        {"ModalDailyLogin", "", "", R"("notes":{"login":{"streak":4,"day":)" + yesterday + "}}"},
        {"ModalDailyQuest", "", "tap Campaign/ButtonPlay; skip 14", R"("quests":{"day":1})"},
        {"ModalBuyGems",
         "tap ButtonOptions/Button; skip 1; tap Player/ButtonName; skip 1; tap MessageBoxInput/Panel/Input;"
         "type Bertil",
         "tap MessageBoxInput/Panel/Buttons/ButtonOK; skip 1", R"("gems":5)"},
        {"PackCards", "tap ButtonRewards/Button; skip 2",
         "tap ListItemReward/Content/Cards/GUICard; skip 4; tap PackCards/Cards/GUICard; skip 2",
         R"("gifts":{"1":null,"2":{"text":"A pack","at":1,"list":[
             {"t":"pack","tt":"cp","inside":[{"t":"card","id":104,"n":1}]}]}})"},
    };
}

std::string Roamer::CloseEveryBoxOfAMorning(const std::filesystem::path& folder) {
    return Tell(
        [&] {
            SpendAMonth();
            for (const KnownBox& box : BoxesOfAMorning()) CloseInEveryWay(box);
            CheckLog();
        },
        folder);
}

// Boxes that need a battle: the scores of a clan's quest, and the video that unlocks a card after a victory.
const std::vector<Roamer::KnownBox>& Roamer::BoxesOfABattle() {
    static const std::vector<KnownBox> boxes = {
        {"ModalUserScoreList", "tap ButtonClan/Button; skip 2; tap TabQuests; skip 1",
         "hold QuestRows/CR: 0 1.2"},
        {"ModalRewardedAdBox", "video Finished", "tap Campaign/ButtonPlay; skip 14",
         R"("areas":{"5":{"open":1,"won":null,"done":null}})"},
    };
    return boxes;
}

std::string Roamer::CloseEveryBoxOfABattle(const std::filesystem::path& folder) {
    return Tell(
        [&] {
            SpendAMonth();
            ReturnToMenu();
            // The clan's quest begins with the player's first victory in its area.
            Do("tap Campaign/ButtonPlay; skip 14");
            Win("The Dry Well (20)", "PanelGameSummary");
            Do("quit");
            StartWith(R"({"uid":1000})");
            for (const KnownBox& box : BoxesOfABattle()) CloseInEveryWay(box);
            CheckLog();
        },
        folder);
}

std::string Roamer::CloseEveryBox(const std::filesystem::path& folder) {
    return Tell(
        [&] {
            SpendAMonth();
            AdmitAVillager();
            // Lets messages that show only once come first.
            for (const std::string& first : {Party, std::string("tap Campaign/ButtonPlay; skip 2")}) {
                ReturnToMenu();
                Do(first);
            }
            for (const KnownBox& box : KnownBoxes()) CloseInEveryWay(box);
            CheckLog();
        },
        folder);
}

// Puts a villager into the player's clan, whose id follows those of the authored clans.
void Roamer::AdmitAVillager() {
    std::ifstream authored(SOURCE_DIR "/localserver/world/clans.json");
    int clan = 1;
    for (std::string line; std::getline(authored, line);) clan += line.find("\"desc\"") != std::string::npos;
    _game.Server.Control("villager", R"({"id":1000001,"clan":)" + std::to_string(clan) + "}");
}

RandomPlayer::Place Roamer::GoTo(const KnownBox& box) {
    if (!box.Finds.empty()) {
        Do("quit");
        StartWith(R"({"uid":1000,)" + box.Finds + "}");
    }
    if (box.Opens.empty()) return {.Screen = "PanelReady", .Box = "-"};  // it opens without a tap
    ReturnToMenu();
    if (!box.Way.empty()) Do(box.Way);
    const Place below = Observe();
    Do(box.Opens + "; skip 1");
    if (box.Name == "ModalRewardedAdBox") Win("Saint Orla's Crypt (5)", box.Name);
    return below;
}

// Starts on the map or in the battle that waits, wins it at the end of the player's first turn, and goes on
// to the screen or box `goal`.
void Roamer::Win(const std::string& area, const std::string& goal) {
    constexpr int MostTaps = 80;
    for (int i = 0; i < MostTaps; ++i) {
        const Place place = Look();
        if (place.Screen == goal || place.Box == goal) return;
        // First cancels the messages that the map shows, since they lead elsewhere.
        if (place.Screen == "PanelCampaignMap") {
            if (place.Box == "-")
                Ask("tap Area: " + area);
            else if (Ask("tap MessageBox/Panel/Buttons/ButtonCancel") != "ok")
                Ask("key Escape");
            Pass(1);
            continue;
        }
        const std::vector<Control> reached = Reached();
        for (const char* name : {"ButtonEnter", "DeckSelectItem/Content/Back", "ButtonOK", "ButtonContinue",
                                 "ButtonEndTurn", "ModalScreen", "Cover", "Taps"})
            if (const auto next =
                    std::ranges::find_if(reached, [&](const Control& each) { return each.Is(name); });
                next != reached.end()) {
                if (next->Is("ButtonEndTurn")) _game.Server.Control("battle", R"({"end":"won"})");
                Ask("tap " + next->Point);
                break;
            }
        Pass(1);
    }
    Fail("no battle leads to " + goal);
}

void Roamer::CloseInEveryWay(const KnownBox& box) {
    std::vector<std::string> ways{"key Escape", "tap ButtonBack",
                                  "tap 6 300"};  // the last point is beside all boxes
    const size_t plainWays = ways.size();
    Place below;
    bool isOpen = false;
    for (size_t i = 0; i < ways.size(); ++i) {
        // If back or a tap beside the box has not closed it, the next way is tried at once.
        if (!isOpen || i > plainWays) below = GoTo(box);
        const Place open = Observe();
        if (open.Box != box.Name) Fail(box.Opens + " opens " + open.Box + " and not " + box.Name);

        const std::vector<Control> reached = Reached();
        const bool isLit =
            std::ranges::any_of(reached, [](const Control& each) { return each.Is("ButtonBack"); });
        if (i == 0)
            for (const Control& each : reached)
                if (const size_t at = each.Path.find(box.Name + "/"); at != std::string::npos)
                    if (const std::string way = "tap " + each.Path.substr(at);
                        each.Path.find("/Button", at) != std::string::npos &&
                        std::ranges::find(ways, way) == ways.end())
                        ways.push_back(way);

        Ask(ways[i]);
        Pass(1);
        const Place now = Observe();
        isOpen = now.Box == box.Name;
        if (i < 2 && isOpen == isLit) Fail(ways[i] + (isLit ? " does not close " : " closes ") + box.Name);
        if (i < plainWays && !isOpen && (now.Screen != open.Screen || now.Box != below.Box))
            Fail(ways[i] + " on " + box.Name + " leads to " + now.Screen + " " + now.Box);
    }
}
