// One box after the other, closed in every way that it has.
#include "house/Roamer.h"

#include <algorithm>
#include <fstream>

namespace {

const std::string Party = "tap ButtonDecks/Button; skip 1.5; tap DeckSelector/DeckSelectItem; skip 2";
const std::string War = "tap ButtonRaids; skip 1.5";
const std::string Collection = "tap ButtonInventory/Button; skip 1.5; tap ";

}  // namespace

// From the menu; the last tap opens the box.
const std::vector<Roamer::KnownBox>& Roamer::KnownBoxes() {
    static const std::vector<KnownBox> boxes = {
        {"MessageBoxPay", War, "tap ButtonRestock"},
        {"MessageBoxOffer", "tap ButtonShop/Button; skip 2", "tap ShopOffers/Content/Shelves/Others/GUICard"},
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

std::string Roamer::CloseEveryBox(const std::filesystem::path& folder) {
    return Tell(
        [&] {
            SpendAMonth();
            AdmitAVillager();
            // What is told once has been read.
            for (const std::string& first : {Party, std::string("tap Campaign/ButtonPlay; skip 2")}) {
                ReturnToMenu();
                Do(first);
            }
            for (const KnownBox& box : KnownBoxes()) CloseInEveryWay(box);
            CheckLog();
        },
        folder);
}

// Into the clan that he has founded after all authored ones.
void Roamer::AdmitAVillager() {
    std::ifstream authored(SOURCE_DIR "/localserver/world/clans.json");
    int clan = 1;
    for (std::string line; std::getline(authored, line);) clan += line.find("\"desc\"") != std::string::npos;
    _game.Server.Control("villager", R"({"id":1000001,"clan":)" + std::to_string(clan) + "}");
}

void Roamer::CloseInEveryWay(const KnownBox& box) {
    std::vector<std::string> ways{"key Escape", "tap ButtonBack",
                                  "tap 6 300"};  // the last is beside all boxes
    const size_t plainWays = ways.size();
    for (size_t i = 0; i < ways.size(); ++i) {
        ReturnToMenu();
        if (!box.Way.empty()) Do(box.Way);
        const Place below = Observe();
        Do(box.Opens + "; skip 1");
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
        const bool isOpen = now.Box == box.Name;
        if (i < 2 && isOpen == isLit) Fail(ways[i] + (isLit ? " does not close " : " closes ") + box.Name);
        if (i < plainWays && !isOpen && (now.Screen != open.Screen || now.Box != below.Box))
            Fail(ways[i] + " on " + box.Name + " leads to " + now.Screen + " " + now.Box);
    }
}
