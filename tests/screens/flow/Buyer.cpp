#include "screens/flow/Buyer.h"

#include "cards/filter/ModalCardList.h"
#include "cards/lists/GUICardList.h"
#include "cards/widget/GUICard.h"
#include "engine/app/Engine.h"
#include "engine/core/Scene.h"
#include "engine/core/World.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/device/Purchases.h"
#include "gui/boxes/MessageBox.h"
#include "gui/boxes/MessageBoxInput.h"
#include "gui/counters/GUICounter.h"
#include "gui/counters/InfoBarCampaign.h"
#include "gui/lists/ScrollInfinite.h"
#include "gui/screens/GUIRoot.h"
#include "net/session/VaneNetwork.h"
#include "screens/campaign/PanelStoreParent.h"
#include "screens/collection/PanelInventory.h"
#include "screens/shared/PackCards.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/heroes/ServerHero.h"
#include "state/hub/GameManager.h"
#include "state/store/ServerStore.h"
#include "support/Until.h"

#include <fmt/format.h>

using Quillvane::GameManager;

namespace {

constexpr double Moment = 0.05;
constexpr size_t StepsTold = 10;
constexpr int Training = 306, ExperienceOfTraining = 150;

void Frames(int count) {
    for (int i = 0; i < count; ++i) engine::World::Instance().Frame(Moment);
}

const char* NameOf(MoneyType money) {
    return money == MoneyType::Gem ? "gems" : money == MoneyType::WarToken ? "goldw" : "gold";
}

// An order, what is paid at the desk and not confirmed yet, or a shelf that is being filled: nothing of this
// is done ahead of the answer.
bool IsWaiting() {
    const std::string open = engine::DevicePreferences().GetString("deskPurchases");
    const ServerStore& store = *GameManager::Store();
    return (!open.empty() && open != "[]") || store.CurrentOrder || !store.Ready ||
           VanePackage::IsSyncLocked("refreshList_G") || VanePackage::IsSyncLocked("refreshList_W");
}

}  // namespace

int Buyer::Books::Cards() const {
    int copies = 0;
    for (const auto& [id, card] : Profile["cards"].Members()) copies += card[0].Int();
    return copies;
}
int Buyer::Books::Experience() const {
    int experience = 0;
    for (const auto& [id, hero] : Profile["heroes"].Members()) experience += hero["xp"].Int();
    return experience;
}

// ---- coming and going -------------------------------------------------------------------------------------

Buyer::Buyer(uint32_t seed) : _chance(seed), _seed(seed) {
    engine::StartEngine();
    engine::SetDataFolder(_server.Folder / "client");
    VaneNetwork::UsedBehaviour = LoginBehaviourType::autoLogin;
    VaneConnector::OverrideAddress = _server.Url();
    Enter();
    VaneNetwork::Instance->StartRegisterNew("ann@quillvane.example", "Ann", "owl", nullptr, nullptr);
    engine::Check(Until([] { return GameManager::Instance->ReadyToPlay(); }), "nobody can sign in");
    VaneNetwork::Instance->Save();
    _player = VaneNetwork::Instance->UserID;
    Read(R"(,"gold":6000,"gems":400,"goldw":900,"notes":{"battles":3},"cards":{"301":[9,0],"306":[9,0]})");
    GameManager::Instance->Payments.ReloadInfo();
    engine::Check(Until([] { return GameManager::Campaign()->Gold == 6000; }), "he has no money");
    _books = Read();
}

Buyer::~Buyer() {
    engine::ResetEngine();
    VaneConnector::OverrideAddress.clear();
    engine::PurchaseService::Use(nullptr);
}

void Buyer::Enter() {
    engine::World::Instance().Reset();
    engine::PurchaseService::Use(nullptr);
    engine::Scenes::Load("maingame");
    Frames(60);
    VaneConnector& connector = *VaneNetwork::Instance->Connector;
    connector.TimeOut = 0.4F;
    connector.ResyncErrors = 1 << 30;
    if (_player == 0) return;
    VaneNetwork::Instance->SetupInitialConnection();
    engine::Check(Until([] { return GameManager::Instance->ReadyToPlay(); }), "he can't come back");
}

void Buyer::CloseBoxes() {
    if (MessageBox::Instance->Host().IsActive()) MessageBox::Instance->ClickOK();
    if (MessageBoxInput::Instance->Host().IsActive()) MessageBoxInput::Instance->Hide();
    if (PackCards::Instance->Host().IsActive() && !PackCards::Instance->Waiting->IsActive())
        PackCards::Instance->ClickDone();
    GUIRoot::Instance->ClickBackKey();
}

void Buyer::SpoilConnection() {
    for (int faults = Below(3); faults > 0; --faults) {
        const char* requests[] = {R"("a":"store")", R"("a":"store")", R"("a":"consume")",
                                  R"("page":"retry")"};
        const char* ways[] = {R"("do":"late","seconds":0.1)",
                              R"("do":"late","seconds":0.6)",
                              R"("do":"drop")",
                              R"("do":"cut")",
                              R"("do":"status","status":500)",
                              R"("do":"error","code":"NO","text":"No.")"};
        const int way = Below(std::size(ways));
        const bool isCarriedOut = Below(2) && way < 5;
        _server.Control("fault",
                        fmt::format("{{{},{},\"carriedOut\":{}}}", requests[Below(std::size(requests))],
                                    ways[way], int(isCarriedOut)));
    }
}

void Buyer::Disturb() {
    Frames(Below(12));
    const int what = Below(12);
    if (what == 0) {
        Note("killed");
        Enter();
    } else if (what < 3) {
        Note("paused");
        engine::World::Instance().TellPaused(true);
        engine::World::Instance().TellPaused(false);
    } else if (what < 6) {
        Note("back");
        GUIRoot::Instance->ClickBack();
    } else if (what == 6) {
        Note("other tab");
        PanelStoreParent::Instance->ShopGems->Show();
    }
}

void Buyer::Note(const std::string& step) {
    engine::LogInfo("BUYER: " + step);
    _last.push_back(step);
    if (_last.size() > StepsTold) _last.pop_front();
}

// ---- books ------------------------------------------------------------------------------------------------

Buyer::Books Buyer::Read(const std::string& change) const {
    return {
        engine::Json::Parse(_server.Control("profile", fmt::format(R"({{"uid":{}{}}})", _player, change)))};
}

std::string Buyer::Difference(const Books& books) const {
    std::string found;
    const auto compare = [&](const std::string& what, int client, int server) {
        if (client != server) found += fmt::format("{}: {} here, {} there; ", what, client, server);
    };
    const ServerCampaign& campaign = *GameManager::Campaign();
    const InfoBarCampaign& bar = *InfoBarCampaign::Instance;
    compare("gold", campaign.Gold, books.Money("gold"));
    compare("gems", campaign.Gold2, books.Money("gems"));
    compare("tokens", campaign.GoldWar, books.Money("goldw"));
    compare("gold of the bar", bar.GoldCounter->Value(), campaign.Gold);
    compare("gems of the bar", bar.GemCounter->Value(), campaign.Gold2);
    compare("premium", campaign.IsPremium, books.Profile["notes"]["premium"].Int());
    for (const auto& [id, copies] : books.Profile["cards"].Members())
        compare("card " + std::string(id), campaign.GetCardCount(std::stoi(std::string(id))),
                copies[0].Int());
    for (const auto& [id, hero] : campaign.Heroes)
        compare("hero", hero->XP, books.Profile["heroes"][std::to_string(id)]["xp"].Int());
    for (const auto& [shelf, cards] : GameManager::Store()->StoreCards)
        for (size_t i = 0; i < cards.size(); ++i)
            if (const engine::Json entry = books.Profile["notes"]["shelves"][shelf]["places"][i])
                compare("stock of " + shelf, cards[i]->Number, entry["a"].Int());
    return found;
}

// Waits until nothing is under way any more.
std::string Buyer::Balance(const Law& law) {
    for (int i = 0; i < 30; ++i) {
        Frames(1);
        if (i % 10 == 9) CloseBoxes();
    }
    Books books;
    int frame = 0;
    const bool isSame = Until(
        [&] {
            if (++frame % 20 == 0) CloseBoxes();
            if (frame % 5 != 0 || IsWaiting()) return false;
            books = Read();
            return Difference(books).empty();
        },
        Moment);
    _server.Control("clear", "{}");
    if (!isSame) return "the books differ: " + Difference(books);
    const Books before = std::exchange(_books, books);
    return law(before, books) ? "" : "paid and got do not match";
}

std::string Buyer::Play(int steps) {
    using Step = Law (Buyer::*)();
    constexpr Step All[] = {&Buyer::BuyCards, &Buyer::BuyCards, &Buyer::BuyCards,   &Buyer::BuyPack,
                            &Buyer::Restock,  &Buyer::Drink,    &Buyer::BuyProduct, &Buyer::WaitForStock};
    for (int i = 0; i < steps; ++i) {
        SpoilConnection();
        const Law law = (this->*All[Below(std::size(All))])();
        Disturb();
        if (const std::string fault = Balance(law); !fault.empty())
            return fmt::format("seed {}, step {}: {}\n{}", _seed, i + 1, fault, fmt::join(_last, "\n"));
        // He would run out of all in the end.
        if (i % 10 == 9) {
            Read(R"(,"gold":6000,"gems":400,"goldw":900,"cards":{"301":[9,0],"306":[9,0]})");
            GameManager::Instance->Payments.ReloadInfo();
            if (!Until([this] { return Difference(_books = Read()).empty(); }, Moment))
                return "new money does not come: " + Difference(_books);
        }
    }
    return {};
}

// ---- steps ------------------------------------------------------------------------------------------------

GUICard* Buyer::Open(const char* shelf, int slot) {
    PanelStoreParent& store = *PanelStoreParent::Instance;
    (*shelf == 'W' ? store.ShopWar : store.ShopGold)->ShowWhenFree();
    Frames(20);
    for (const auto& list : store.StoreLists->CardLists)
        if (list->ListIdentifier == shelf)
            for (GUICard* card : list->GetCards())
                if (card->Card && card->Card->UniqueID == slot &&
                    card->Card->Type != ServerCard::CardType::Text)
                    return card;
    return nullptr;
}

// The first tap selects, unless the card is selected still.
Buyer::Law Buyer::BuyCards() {
    const char* shelf = Below(3) ? "G" : "W";
    const int slot = Below(5), taps = 1 + Below(8);
    engine::Ref<GUICard> card = Open(shelf, slot);
    if (!card) return [](const Books&, const Books&) { return true; };
    const ServerCard& offer = *card->Card;
    const int id = offer.CardID, price = offer.Price();
    const std::string money = NameOf(offer.PriceType);
    Note(fmt::format("{} taps on {} {}", taps, shelf, offer.Name));
    for (int i = 0; i <= taps && card; ++i) {
        card->Click();
        Frames(1 + Below(4));
        if (MessageBox::Instance->Host().IsActive()) MessageBox::Instance->ClickOK();
    }
    return [=](const Books& before, const Books& after) {
        const int bought = after.CopiesOf(id) - before.CopiesOf(id);
        return bought >= 0 && bought <= taps + 1 && after.Cards() - before.Cards() == bought &&
               before.Money(money) - after.Money(money) == bought * price;
    };
}

Buyer::Law Buyer::BuyPack() {
    engine::Ref<GUICard> card = Open("GE", Below(3));
    if (!card) return [](const Books&, const Books&) { return true; };
    const int price = card->Card->Price(), cards = card->Card->Text == "eq" ? 1 : 5;
    const std::string money = NameOf(card->Card->PriceType);
    Note("a pack " + card->Card->Text);
    card->Click();
    Frames(2);
    card->Click();
    return [=](const Books& before, const Books& after) {
        const int got = after.Cards() - before.Cards(), paid = before.Money(money) - after.Money(money);
        return (got == 0 && paid == 0) || (got == cards && paid == price);
    };
}

Buyer::Law Buyer::Restock() {
    const char* shelf = Below(2) ? "G" : "W";
    Open(shelf, 0);
    Note(fmt::format("restocks {}", shelf));
    PanelStoreParent::Instance->ClickRefresh(shelf);
    PanelStoreParent::Instance->ClickRefresh(shelf);
    return [](const Books& before, const Books& after) {
        const int paid = before.Money("gems") - after.Money("gems");
        return (paid == 0 || paid == 5) && after.Cards() == before.Cards();
    };
}

Buyer::Law Buyer::Drink() {
    const int taps = 1 + Below(3);
    const auto potion = GameManager::Campaign()->GetCard(Training, true);
    Note(fmt::format("{} trainings", taps));
    PanelInventory::Instance->ShowWhenFree();
    Frames(20);
    PanelInventory::Instance->ConsumeConsumable(potion);
    Frames(4);
    for (int i = 0; i < taps; ++i)
        if (ListItem* hero = ModalCardList::Instance->CardList->GetListItem(0)) hero->Click();
    return [=](const Books& before, const Books& after) {
        const int drunk = before.CopiesOf(Training) - after.CopiesOf(Training);
        return drunk >= 0 && drunk <= taps &&
               after.Experience() - before.Experience() == drunk * ExperienceOfTraining;
    };
}

Buyer::Law Buyer::BuyProduct() {
    constexpr int Gems[] = {100, 500, 1200};
    const int product = Below(3);
    Note(fmt::format("{} gems", Gems[product]));
    GameManager::Store()->PurchaseIAP({}, product + 1);
    return [got = Gems[product]](const Books& before, const Books& after) {
        const int gems = after.Money("gems") - before.Money("gems");
        return (gems == 0 || gems == got) && after.Cards() == before.Cards();
    };
}

Buyer::Law Buyer::WaitForStock() {
    constexpr int Filling = 8 * 3600;
    Note("the shelves are filled anew");
    Open("G", 0);
    _server.Control("clock", fmt::format(R"({{"seconds":{}}})", Filling));
    engine::World::Instance().Frame(Filling);
    return [](const Books& before, const Books& after) {
        return after.Cards() == before.Cards() && after.Money("gold") == before.Money("gold");
    };
}
