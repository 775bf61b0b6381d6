/*
 * Plays random steps on the real screens and checks after each that client and server agree. Play
 * plants connection faults, runs a step that returns a law about the records, disturbs the client,
 * and hands the law to Balance. Balance waits for both sides to agree, checks the payments, and
 * applies the law to the records before and after the step. _books and _payments hold the state
 * after the last step, so the next one is measured from there. The draws come from one seeded
 * generator, so an added or moved call of Below changes what a seed plays.
 */
#include "screens/flow/Buyer.h"

#include "cards/filter/ModalCardList.h"
#include "cards/lists/GUICardList.h"
#include "cards/widget/GUICard.h"
#include "engine/app/Engine.h"
#include "engine/core/Answers.h"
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
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "state/cards/ServerHero.h"
#include "state/crafting/ServerCrafting.h"
#include "state/hub/GameManager.h"
#include "state/quests/ServerQuests.h"
#include "state/store/ServerStore.h"
#include "support/Until.h"

#include <fmt/ranges.h>

#include <map>
#include <set>

using Quillvane::GameManager;

namespace {

// Seconds that pass in one frame: 20 frames make one second.
constexpr double Moment = 0.05;
// Limits the notes, not the steps: a step and its disturbance can both leave one, so ten notes may
// cover fewer than ten steps.
constexpr size_t StepsTold = 10;
// What the player has to spend at first, and again after every 10 steps.
constexpr const char* Means =
    R"(,"gold":6000,"gems":400,"goldw":900,"cards":{"101":[8,0],"103":[8,0],"105":[8,0],"301":[9,0],"306":[9,0],
    "401":[90,0],"402":[90,0],"403":[90,0],"411":[90,0],"412":[90,0],"413":[90,0],"414":[90,0],"415":[90,0]},
    "quests":{"lasting":{"1":[250,0],"2":[40,0],"3":[200,0],"4":[100,0]}})";

// Whether a purchase with real money is not confirmed yet.
bool HasOpenPurchase() {
    // The list is kept in the preferences of the device, so a purchase stays open when the client
    // is killed and started again.
    const std::string open = engine::DevicePreferences().GetString("deskPurchases");
    return !open.empty() && open != "[]";
}

// Whether the client still waits for an answer before it shows what an order has changed.
bool IsWaiting() {
    const ServerStore& store = *GameManager::Store();
    return HasOpenPurchase() || store.CurrentOrder || !store.Ready ||
           GameManager::Instance->Payments.IsLoading() || VanePackage::IsSyncLocked("refreshList_G") ||
           VanePackage::IsSyncLocked("refreshList_W") || VanePackage::IsSyncLocked("buyDeckPage");
}

std::string Describe(const ServerDeck& deck) {
    // The map sorts the cards by number. This text has to match that of Books::Deck down to the
    // separators, as Difference compares the two as strings, for example "Company 7, 1-2-3, (101,
    // 2) (103, 1)".
    const std::map<int, int> cards(deck.CardIDs.begin(), deck.CardIDs.end());
    std::string text =
        fmt::format("{}, {}, {}", deck.Name, fmt::join(deck.HeroIDs, "-"), fmt::join(cards, " "));
    for (const auto& [slot, worn] : deck.HeroEquipment) text += "; " + worn.ToString();
    return text;
}

}  // namespace

std::string Buyer::Books::Deck(int id) const {
    // Builds the same text as Describe, but from the server's record; a change to the form of one
    // needs the same change in the other.
    const engine::Json deck = Profile["decks"][std::to_string(id)];
    std::map<int, int> cards;
    for (const auto& [card, copies] : deck["cards"].Members())
        cards[std::stoi(std::string(card))] = copies.Int();
    const engine::Json heroes = deck["heroes"];
    std::string text = fmt::format("{}, {}-{}-{}, {}", deck["name"].TextOr(""), heroes[0].Int(),
                                   heroes[1].Int(), heroes[2].Int(), fmt::join(cards, " "));
    for (const engine::Json& worn : deck["worn"].Elements())
        text += fmt::format("; {},{},{}", worn[0].Int(), worn[1].Int(), worn[2].Int());
    return text;
}

int Buyer::Books::Cards() const {
    int copies = 0;
    // Counts only the first number of each card, as CopiesOf and Difference do.
    for (const auto& [id, card] : Profile["cards"].Members()) copies += card[0].Int();
    return copies;
}
int Buyer::Books::Experience() const {
    int experience = 0;
    for (const auto& [id, hero] : Profile["heroes"].Members()) experience += hero["xp"].Int();
    return experience;
}

// ---- start and end ----------------------------------------------------------------------------------------

Buyer::Buyer(uint32_t seed) : _chance(seed), _seed(seed) {
    engine::StartEngine();
    engine::SetDataFolder(_server.Folder / "client");
    VaneNetwork::UsedBehaviour = LoginBehaviourType::autoLogin;
    VaneConnector::OverrideAddress = _server.Url();
    // _player is still 0 here, so this registers a new player. Once the id is stored below, later
    // calls sign the same player in.
    Enter();
    VaneNetwork::Instance->Save();
    _player = VaneNetwork::Instance->UserID;
    // Needs the id from the line above, since the request names the player by it.
    Read(std::string(Means) + R"(,"notes":{"battles":3})");
    GameManager::Instance->Payments.ReloadInfo();
    // The client learns of the money only through the reload; 6000 is the gold in Means. The books
    // are read after that, so the gift does not count as part of the first step.
    engine::Check(Until([] { return GameManager::Campaign()->Gold == 6000; }), "he has no money");
    _books = Read();
}

Buyer::~Buyer() {
    // Runs while the server still exists, as members are destroyed after this body. The address
    // and the purchase service are static and have to be reset for whoever comes next.
    engine::ResetEngine();
    VaneConnector::OverrideAddress.clear();
    engine::PurchaseService::Use(nullptr);
}

void Buyer::Enter() {
    // Throws the running client away, as a kill would; the server and the data on the device stay,
    // and the player comes back with what they hold.
    engine::World::Instance().Reset();
    engine::PurchaseService::Use(nullptr);
    engine::Scenes::Load("maingame");
    Frames(60);
    // Has to be set on every entry, as the scene has just been loaded anew.
    VaneNetwork::Instance->Connector->ResyncErrors = 1 << 30;
    if (_player == 0)
        VaneNetwork::Instance->StartRegisterNew("ann@quillvane.example", "Ann", "owl", nullptr, nullptr);
    else
        VaneNetwork::Instance->SetupInitialConnection();
    engine::Check(Until([] { return GameManager::Instance->ReadyToPlay(); }), "he can't sign in");
}

void Buyer::Frames(int count) {
    for (int i = 0; i < count; ++i) {
        // With the answers awaited before each frame, what a frame sees depends on the number of
        // frames and not on the speed of the machine.
        engine::Answers::WaitForAll();
        engine::World::Instance().Frame(Moment);
    }
}

void Buyer::CloseBoxes() {
    if (MessageBox::Instance->Host().IsActive()) MessageBox::Instance->ClickOK();
    if (MessageBoxInput::Instance->Host().IsActive()) MessageBoxInput::Instance->Hide();
    // While the pack still waits for its cards there is nothing to dismiss, so it is left alone.
    if (PackCards::Instance->Host().IsActive() && !PackCards::Instance->Waiting->IsActive())
        PackCards::Instance->ClickDone();
    GUIRoot::Instance->ClickBackKey();
}

void Buyer::SpoilConnection() {
    // Plants zero to three faults. One of the request patterns is listed twice, so half of the
    // faults fall on it.
    for (int faults = Below(4); faults > 0; --faults) {
        const char* requests[] = {R"("page":"play")", R"("page":"play")", R"("a":"store")",
                                  R"("page":"retry")"};
        const char* ways[] = {R"("do":"late","seconds":3)",
                              R"("do":"late","seconds":14)",
                              R"("do":"drop")",
                              R"("do":"cut")",
                              R"("do":"status","status":500)",
                              R"("do":"error","code":"NO","text":"No.")"};
        const int way = Below(std::size(ways));
        // With "drop" and carriedOut the server does the work but the client does not hear of it,
        // which is how a repeated request could pay twice. An error answer, way 5, is not combined
        // with this. Below comes first in the condition, so a number is drawn for every way.
        const bool isCarriedOut = Below(2) && way < 5;
        _server.Control("fault",
                        fmt::format("{{{},{},\"carriedOut\":{}}}", requests[Below(std::size(requests))],
                                    ways[way], int(isCarriedOut)));
    }
}

void Buyer::Disturb() {
    // Zero to eleven frames let the disturbance fall before, during or after the answer.
    Frames(Below(12));
    // Out of twelve numbers one kills the client, two pause it, three go back, one changes the
    // tab, and the remaining five do nothing.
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
    // A change is put behind the player's id and so has to begin with a comma, as Means does.
    // Without one the call only reads.
    return {
        engine::Json::Parse(_server.Control("profile", fmt::format(R"({{"uid":{}{}}})", _player, change)))};
}

std::string Buyer::Difference(const Books& books) const {
    // Stays empty only if all comparisons match; Balance and Play take an empty text as agreement.
    std::string found;
    const auto compare = [&](const std::string& what, int client, int server) {
        if (client != server) found += fmt::format("{}: {} here, {} there; ", what, client, server);
    };
    const ServerCampaign& campaign = *GameManager::Campaign();
    const InfoBarCampaign& bar = *InfoBarCampaign::Instance;
    compare("gold", campaign.Gold, books.Money("gold"));
    compare("gems", campaign.Gold2, books.Money("gems"));
    compare("tokens", campaign.GoldWar, books.Money("goldw"));
    // The bar is compared with the client's own campaign, so a stale counter shows up separately
    // from a wrong record.
    compare("gold of the bar", bar.GoldCounter->Value(), campaign.Gold);
    compare("gems of the bar", bar.GemCounter->Value(), campaign.Gold2);
    compare("premium", campaign.IsPremium, books.Profile["notes"]["premium"].Int());
    compare("deck pages", campaign.DeckPages, books.Profile["notes"]["deckPages"].Int());
    for (const auto& [place, job] : GameManager::Crafting()->Jobs) {
        const engine::Json there = books.Profile["notes"]["jobs"][std::to_string(place)];
        const bool isIdle = job->Status == ServerCraftingJob::JobStatus::Idle;
        compare("idle place", isIdle, !there.Has("type"));
        if (!isIdle && job->ResultCard) compare("made", job->ResultCard->Number, there["number"].Int());
    }
    // The second number of the progress counts the tiers already paid out. With 1 there and 2
    // tiers completed, the client has to show an open reward.
    for (const auto& [id, progress] : books.Profile["quests"]["lasting"].Members())
        if (const auto quest = GameManager::Quests()->GetQuest("a", std::string(id)))
            compare("rewards of quest " + std::string(id), quest->UnclaimedRewards,
                    progress[1].Int() < quest->Completed);
    // Cards, materials and potions; each side may have some that the other lacks.
    for (const auto& [id, copies] : books.Profile["cards"].Members())
        compare("card " + std::string(id), campaign.GetCardCount(std::stoi(std::string(id))),
                copies[0].Int());
    for (const auto& [id, card] : campaign.Cards)
        if (!books.Profile["cards"].Has(std::to_string(id)))
            compare(fmt::format("card {}", id), card->Number, 0);
    for (const auto& [id, deck] : campaign.Decks)
        if (const std::string here = Describe(deck->GetDisplayVersion()), there = books.Deck(id);
            here != there)
            found += fmt::format("deck {}: {} here, {} there; ", id, here, there);
    for (const auto& [id, hero] : campaign.Heroes)
        compare("hero", hero->XP, books.Profile["heroes"][std::to_string(id)]["xp"].Int());
    // Cards are matched by their index on the shelf, and places without an entry on the server are
    // skipped.
    for (const auto& [shelf, cards] : GameManager::Store()->StoreCards)
        for (size_t i = 0; i < cards.size(); ++i)
            if (const engine::Json entry = books.Profile["notes"]["shelves"][shelf]["places"][i])
                compare("stock of " + shelf, cards[i]->Number, entry["a"].Int());
    return found;
}

// Waits until client and server have the same records, and checks what the step has changed.
std::string Buyer::Balance(const Law& law) {
    // An order may not have left yet, and the records would then agree on the old state. These
    // frames, one and a half seconds, give it time to start.
    for (int i = 0; i < 30; ++i) {
        Frames(1);
        if (i % 10 == 9) CloseBoxes();
    }
    Books books;
    // They have to agree twice in a row, as an order that waits for the player's data is sent only after
    // them.
    int frame = 0, agreed = 0;
    const bool isSame = Until(
        [&] {
            if (++frame % 20 == 0) CloseBoxes();
            // An open purchase makes IsWaiting true and so blocks the comparison. After every 20
            // seconds of this the player starts the client again to have it confirmed.
            if (frame % 400 == 0 && HasOpenPurchase()) {
                Note("comes again for what he has paid");
                Enter();
            }
            // More than one owner of _film means that a video is still running and may yet bring
            // gems.
            if (frame % 5 != 0 || IsWaiting() || _film.use_count() > 1) return false;
            books = Read();
            agreed = Difference(books).empty() ? agreed + 1 : 0;
            return agreed == 2;
        },
        Moment);
    _server.Control("clear", "{}");
    // Comes before the look at the books, so a double payment is named as such even if the records
    // differ too.
    if (const std::string fault = CheckPayments(); !fault.empty()) return fault;
    if (!isSame) return "the books differ: " + Difference(books);
    // Moves the books forward, so that the next step is judged only by its own changes.
    const Books before = std::exchange(_books, books);
    return law(before, books) ? "" : "paid and got do not match";
}

// Compares the numbers of the requests, since a payment that took effect twice looks like two payments in the
// records.
std::string Buyer::CheckPayments() {
    std::set<std::string> numbers;
    const engine::Json effects = engine::Json::Parse(_server.Control("journal", ""))["effects"];
    // The journal is read from the start of the game, so a number that comes again in a much later
    // step is still found. An effect without a number enters the set as an empty text, which the
    // second condition catches.
    for (const auto& effect : effects.Elements())
        if (!numbers.insert(effect["netID"].TextOr("")).second || numbers.contains(""))
            return "took effect twice, or has no number: " + effect.ToCompact();
    // With 5 payments known and 7 in the journal, this step caused 2. Fewer than wanted is fine,
    // since an order may fail.
    const int payments = static_cast<int>(numbers.size()),
              more = payments - std::exchange(_payments, payments);
    return more <= _wanted ? "" : fmt::format("{} payments, and he wanted {}", more, _wanted);
}

std::string Buyer::Play(int steps) {
    using Step = Law (Buyer::*)();
    // Steps listed more than once are drawn more often: BuyCards has 3 of the 18 places, BuyPack
    // has 1. A change to the order or length changes what a seed plays.
    constexpr Step All[] = {&Buyer::BuyCards,     &Buyer::BuyCards,     &Buyer::BuyCards,
                            &Buyer::BuyPack,      &Buyer::Restock,      &Buyer::Drink,
                            &Buyer::BuyProduct,   &Buyer::WaitForStock, &Buyer::Craft,
                            &Buyer::Craft,        &Buyer::TendWorkshop, &Buyer::TendWorkshop,
                            &Buyer::TendWorkshop, &Buyer::ClaimQuest,   &Buyer::BuyDeckPage,
                            &Buyer::WatchVideo,   &Buyer::EditDeck,     &Buyer::EditDeck};
    for (int i = 0; i < steps; ++i) {
        SpoilConnection();
        // One payment is the default; a step that may cause another number sets it itself before
        // Balance checks it.
        _wanted = 1;
        const Law law = (this->*All[Below(std::size(All))])();
        Disturb();
        if (const std::string fault = Balance(law); !fault.empty())
            return fmt::format("seed {}, step {}: {}\n{}", _seed, i + 1, fault, fmt::join(_last, "\n"));
        // Every 10 steps the player gets new money and materials, as he would run out of them.
        if (i % 10 == 9) {
            Read(Means);
            GameManager::Instance->Payments.ReloadInfo();
            // The books are replaced in the condition itself, so the gift is not taken for
            // something the next step has earned.
            if (!Until([this] { return Difference(_books = Read()).empty(); }, Moment))
                return "new money does not come: " + Difference(_books);
        }
    }
    return {};
}
