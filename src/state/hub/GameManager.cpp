/*
 * Holds the player's records together and keeps them supplied from the server. OnCreated makes the
 * rules and recipes, and OnStarted waits for the connection and then starts LoadEverything, which
 * asks for the rules, the recipes and the player's full data. Their answers may come in a
 * different order, so a reader sets its own flag and raises OnInfoLoaded. Later refreshes share
 * one timer: whoever needs news sets _infoRefreshTimer to the full interval, and the next OnFrame
 * asks if the network is connected.
 */
#include "state/hub/GameManager.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/core/OneOnly.h"
#include "foundation/device/PanelDB.h"
#include "net/chat/ChatNetwork2.h"
#include "net/reporting/VaneNetworkLog.h"
#include "net/session/VaneNetwork.h"
#include "state/ads/ServerAds.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/clan/ServerClan.h"
#include "state/clan/ServerClanArea.h"
#include "state/crafting/ServerCrafting.h"
#include "state/crafting/ServerRecipes.h"
#include "state/player/ServerFacebook.h"
#include "state/player/ServerUser.h"
#include "state/quests/ServerQuests.h"
#include "state/rules/ServerRules.h"
#include "state/store/ServerStore.h"
#include "state/sync/BaseServerTimedComponent.h"
#include "state/war/ServerWar.h"

namespace Quillvane {

AUTHORED(GameManager, Component, ServerCampaign, ServerCrafting, ServerStore, ServerWar, ServerQuests,
         ServerAds, ServerFacebook, InfoRefreshInterval);

namespace {

constexpr float LongPause = 10;  // seconds in the background, after which the clan is loaded again

}  // namespace

engine::Ref<GameManager> GameManager::Instance;

void GameManager::MakeCurrent() {
    // Both references are set together, since the records are reached either way: ServerRecipes
    // asks Records::Campaign(), DeckMerger asks GameManager::Rules().
    Instance = *this;
    Records::Instance = *this;
}

const XXHash& GameManager::Hash() {
    static const XXHash hash(3843240);
    return hash;
}

void GameManager::OnCreated() {
    // An object that does not become the instance stops here, before it registers itself or makes
    // any records.
    if (!engine::BecomeInstance(*this)) return;
    MakeCurrent();
    ChatPlayer::Use(this);
    LostPayments::Use(&Payments);
    // The leading :: is needed, as the member of the same name hides the type inside this class.
    // ReadRules and ReadRecipes use these two records without a check, so they must exist before
    // the first answer.
    ServerRules = std::make_shared<::ServerRules>();
    ServerRecipes = std::make_shared<::ServerRecipes>();
    for (BaseServerTimedComponent* record : Host().GetAllBelow<BaseServerTimedComponent>(engine::Parts::All))
        if (!record->JsonIndex().empty()) _serverComponents.emplace_back(record);
}

void GameManager::OnDestroyed() {
    // Takes back what OnCreated has registered. Payments is a part of this object and ends with
    // it, so nobody may go on using it.
    ChatPlayer::Forget(*this);
    LostPayments::Forget(Payments);
}

void GameManager::OnStarted() {
    if (!VaneNetwork::Instance) return;
    VaneNetwork& network = *VaneNetwork::Instance;
    const auto onStatus = [this](ServerStatus status, ServerStatus old) {
        // A resumed session does not start the first load, and _initialInfo keeps a second
        // connection from repeating it.
        if (status == ServerStatus::connected && old != ServerStatus::resumingSession && !_initialInfo)
            LoadEverything();
    };
    network.SubscribeStatusUpdated.Subscribe(
        *this, [onStatus](ServerStatus status, ServerStatus old, auto&&...) { onStatus(status, old); });
    if (network.Connector)
        network.Connector->SubscribePackageReceived.Subscribe(*this, [this](VanePackage& reply) {
            // Dispatch runs as a routine that may outlast this event, so it gets a shared pointer
            // that keeps the reply alive.
            engine::StartRoutineFor(Host(), Dispatch(reply.shared_from_this()));
        });
    // The connection may have been made before the subscription above, and then no event would
    // follow. This call handles the present status as if it had just changed.
    onStatus(network.Status(), ServerStatus::disabled);
    // Asks for news that the chat has missed while it was not connected.
    if (ChatNetwork2::Instance)
        ChatNetwork2::Instance->SubscribeChatConnected.Subscribe(*this, [this] {
            // A full timer makes the next OnFrame ask for news.
            if (ReadyToPlay()) _infoRefreshTimer = InfoRefreshInterval;
        });
}

// ---- the first load ---------------------------------------------------------------------------------------

void GameManager::LoadEverything() {
    InfoLoaded = false;
    // Set before anything is sent, so that a change of status meanwhile can't start a second load.
    _initialInfo = true;
    engine::LogInfo("LOAD DATA");
    LoadRecord();

    if (ServerStore) ServerStore->Initialize();
    LoadPage("rules", &GameManager::ReadRules);
    LoadPage("craftcards", &GameManager::ReadRecipes);
    if (ServerQuests) ServerQuests->RefreshFutureEvents();
    const PackagePointer info = MakeFullInfo();
    // The callback may run after this object is gone, so it holds a reference that it tests first,
    // and not a bare `this`.
    info->CallbackError = [self = engine::Ref(*this)](VanePackage&) {
        if (self) self->Payments.ReloadInfo();
    };
    VaneNetwork::Instance->SessionSend(info);
}

// Requests one page and hands the answer to the given reader. After an answer with an error the
// reader does not run, so the page's flag, such as RulesLoaded, is not set.
void GameManager::LoadPage(const std::string& name, void (GameManager::*read)(const engine::Json&)) {
    const PackagePointer package = VanePackage::Make(name, OrderKind::Needed);
    package->IsDataPackage = true;
    package->CallbackSuccess = [self = engine::Ref(*this), read](VanePackage& reply) {
        if (self && !reply.Error) (*self.*read)(reply.ResponseJSON);
    };
    VaneNetwork::Instance->SessionSend(package);
}

void GameManager::ReadRules(const engine::Json& page) {
    ServerRules->UpdateFromJSON(page);
    if (page.Has("cards_std")) ServerCard::ReadStandardCards(page["cards_std"]);
    if (ServerStore && page.Has("promoDur")) ServerStore->PromotionDurationMins = page["promoDur"].Float();
    // The flag is set before the event, so that listeners already find the rules loaded.
    RulesLoaded = true;
    // The rules say what a deck can take, and may come after the cards.
    if (ServerCampaign && !ServerCampaign->Cards.empty()) ServerCampaign->UpdateDeckNewCards();
    OnInfoLoaded.Raise();
}

void GameManager::ReadRecipes(const engine::Json& page) {
    ServerRecipes->UpdateFromJSON(page);
    CraftLoaded = true;
    OnInfoLoaded.Raise();
}

PackagePointer GameManager::MakeFullInfo() {
    PackagePointer package = VanePackage::Make("play", OrderKind::Needed);
    package->AddValue("a", "fullinfo");
    package->AddValue("lastUpdate", -1);
    AddSeen(*package);
    package->CallbackSuccess = [self = engine::Ref(*this)](VanePackage& reply) {
        if (self && !reply.Error) self->ReadInitialSections(reply.ResponseJSON["ini"]);
    };
    return package;
}

void GameManager::ReadInitialSections(const engine::Json& initial) {
    // A guard around each section keeps a broken one from stopping the others. The options are
    // passed explicitly, because default arguments don't apply to a call through a pointer to a
    // method.
    const auto read = [&](const char* key, auto& record, auto method) {
        if (record && initial.Has(key))
            engine::Guard(key, [&] { (record.Get()->*method)(initial[key], JSONOptions()); });
    };
    read("store", ServerStore, &::ServerStore::UpdateFromJSON);
    read("craft", ServerCrafting, &::ServerCrafting::UpdateFromJSON);
    read("quest", ServerQuests, &::ServerQuests::UpdateFromJSONInitial);
    // A missing section is requested separately if its record is not loaded yet, or if an order waits for it.
    const auto lacks = [&](const char* key, const auto& record, const char* awaited) {
        return record && !initial.Has(key) && (!record->Ready || Payments.Awaits(awaited));
    };
    if (lacks("store", ServerStore, Payments::Goods)) ServerStore->RefreshStore();
    if (lacks("craft", ServerCrafting, Payments::Job)) ServerCrafting->RefreshCrafting();
    if (lacks("quest", ServerQuests, "")) ServerQuests->RefreshQuests();
}

void GameManager::HandOnRewards(const engine::Json& rewards) {
    if (ServerCampaign) ServerCampaign->ReadRewards(rewards);
}
void GameManager::HandOnStock(const engine::Json& store) {
    if (ServerStore) ServerStore->UpdateFromJSON(store);
}

// ---- what the chat asks and brings ------------------------------------------------------------------------

int32_t GameManager::ClanID() const {
    return ServerCampaign && ServerCampaign->Clan ? ServerCampaign->Clan->ClanID : 0;
}
bool GameManager::MayJoinOfficers() const {
    // The number comes first for a reason: if it is not 0, both the campaign and its clan exist
    // and can be used.
    return ClanID() != 0 && ServerCampaign->Clan->HasPermission("officerChat");
}
void GameManager::UpdateClan(const engine::Json& section) {
    _clanNews = section.ToCompact();
    _clanNewsTime = engine::Clock::UnscaledTime();
    const auto isAtQuest = [this] {
        return ClanID() != 0 && std::ranges::any_of(ServerCampaign->Clan->Areas,
                                                    [](const auto& area) { return area.second->IsActive(); });
    };
    // Has to be noted before ReadClan changes the areas. ReadClan must also stay first in the
    // condition below, since a true part before it would skip the update itself.
    const bool wasAtQuest = isAtQuest();
    // The player's data depend on his clan, his rank, and whether a clan quest is on: asks for news of them.
    if (ReadClan(section) || section.Has("leave") || isAtQuest() != wasAtQuest)
        _infoRefreshTimer = InfoRefreshInterval;
}

// Returns whether the player has changed his clan or his rank in it.
bool GameManager::ReadClan(const engine::Json& section) {
    if (!ServerCampaign) return false;
    const auto place = [this] {
        // Copies number and rank, to be compared after the update. A change from (12, "member") to
        // (12, "officer") counts, while a player without a clan gives (0, "") both times.
        return std::pair(ClanID(), ClanID() == 0 ? std::string() : ServerCampaign->Clan->GetRank());
    };
    const auto before = place();
    ServerCampaign->UpdateClan(section);
    return place() != before;
}
void GameManager::UpdateQuests(const engine::Json& section) {
    if (ServerQuests) ServerQuests->UpdateFromJSON(section);
}

// ---- refreshes --------------------------------------------------------------------------------------------

void GameManager::OnFrame() {
    // The exchange clears the flag at once, so a return from the background is handled in one
    // frame only.
    if (std::exchange(_doRefresh, false)) {
        // The difference is taken before the conversion, since a float is too coarse for a whole
        // time in ticks. A pause of 12 seconds exceeds LongPause and refreshes the campaign, one
        // of 8 does not.
        const float paused = static_cast<float>(engine::Clock::UtcNow() - _pausedAt) /
                             static_cast<float>(engine::Clock::TicksPerSecond);
        PanelDB::AddLine("data", "GameManager:_doRefresh pauseTime=" + std::to_string(paused));
        if (paused > LongPause && ServerCampaign) ServerCampaign->RefreshAfterPause(paused);
    }
    _infoRefreshTimer += engine::Clock::UnscaledDelta();
    if (_infoRefreshTimer < InfoRefreshInterval) return;
    // The timer starts anew even without a connection, so the next attempt comes a full interval
    // later and not in the next frame.
    _infoRefreshTimer = 0;
    if (VaneNetwork::Instance && VaneNetwork::Instance->Status() == ServerStatus::connected) AskForNews();
}

void GameManager::OnPaused(bool paused) {
    if (!paused) {
        // The return is only noted here; the next OnFrame measures the pause from _pausedAt and
        // does the work.
        _doRefresh = true;
        return;
    }
    _pausedAt = engine::Clock::UtcNow();
    if (VaneNetworkLog::Instance) VaneNetworkLog::Instance->ProcessLogs(true);
}

}  // namespace Quillvane
