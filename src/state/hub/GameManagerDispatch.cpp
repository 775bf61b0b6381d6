#include "foundation/device/PanelDB.h"
#include "foundation/text/Util.h"
#include "foundation/time/Timer.h"
#include "net/messages/MessageNetwork.h"
#include "net/reporting/VQFaceBook.h"
#include "net/session/VaneNetwork.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "state/player/GameOptions.h"
#include "state/player/ServerUser.h"
#include "state/quests/ServerQuests.h"
#include "state/store/ServerStore.h"
#include "state/sync/BaseServerTimedComponent.h"
#include "state/upward/CurrencyBar.h"
#include "state/upward/RunningBattle.h"
#include "state/war/ServerWar.h"

// Every successful reply, whatever was asked, may carry news of any record.

namespace Quillvane {

engine::Routine GameManager::Dispatch(PackagePointer reply) {
    while (!RulesLoaded || !CraftLoaded) co_await engine::NextFrame();
    if (!reply->Error) ApplySections(*reply);
}

// The order of the sections matters: whether a raid is new depends on the time of the previous reply, and
// `OnInfoLoaded` is raised only when all data have been read.
void GameManager::ApplySections(const VanePackage& package) {
    const engine::Json& reply = package.ResponseJSON;
    const SecondsCountFrom said(package.SaidAt);  // times in the reply count from when the server wrote it
    // If one section is broken, the others are still read.
    const auto section = [](const engine::Json& node, const std::string& name, auto&& read) {
        if (node.IsPresent()) engine::Guard(name, [&] { read(node); });
    };

    section(reply["campaign"], "campaign", [&](const engine::Json& node) {
        Payments.Read(package, [&] {
            if (ServerCampaign) ServerCampaign->UpdateFromJSON(node, package.TestPackage);
        });
        // A reply that has been overtaken brings money and cards as they were before.
        if (_campaignOrder.WasOvertaken(package)) Payments.ReloadInfo();
    });
    section(reply["campaign"], "campaign, war", [&](const engine::Json& node) {
        if (ServerWar) ServerWar->UpdateFromJSON(node);
    });
    section(reply["ccards"], "ccards",
            [](const engine::Json& node) { ServerCard::ReadConsumableCards(node); });
    section(reply["qUpd"], "qUpd", [&](const engine::Json& node) {
        PanelDB::AddLine("quest", "Update: qUpd");
        if (ServerQuests) ServerQuests->UpdateFromJSON(node);
    });
    section(reply["cmd"]["rws"], "rws", [&](const engine::Json&) {
        if (ServerCampaign) ServerCampaign->RefreshRewards();
    });
    section(reply["defenses"], "defenses", [&](const engine::Json& node) {
        if (ServerWar) ServerWar->UpdateDefensesFromJSON(node);
    });
    section(reply["clan"], "clan", [&](const engine::Json& node) {
        if (!ServerCampaign) return;
        // The map has to show the quest of a new clan, which comes with the campaign.
        if (ReadClan(node) && !reply.Has("campaign")) _infoRefreshTimer = InfoRefreshInterval;
        // News of the clan that came over the chat after this request was sent may be newer than this reply.
        if (package.TimeSent < _clanNewsTime && node.ToCompact() != _clanNews)
            ServerCampaign->RefreshClanSoon();
    });
    section(reply["update"]["store"], "store", [&](const engine::Json& node) {
        if (ServerStore) ServerStore->SmallUpdateFromJSON(node);
    });
    const bool hasStock = reply.Has("store") || reply["update"]["store"].Has("full");
    if (hasStock && _stockOrder.WasOvertaken(package) && ServerStore) ServerStore->RefreshStore();
    section(reply["msgs"], "msgs", [&](const engine::Json& node) { Messages.Read(node); });
    for (const engine::Ref<BaseServerTimedComponent>& record : _serverComponents)
        if (record)
            section(reply[record->JsonIndex()], record->JsonIndex(),
                    [&](const engine::Json& node) { record->UpdateFromJSON(node); });
    section(reply["umsg"], "umsg", [&](const engine::Json& node) {
        const auto& asked = package.QueryValues();
        const std::string type = asked.Get("a") == "messages" ? asked.Get("type") : "";
        if (MessageNetwork::Instance)
            MessageNetwork::Instance->UpdateFromJSON(node,
                                                     {type, Util::ToInt(asked.Get("p")), package.TimeSent});
    });
    section(reply["user"], "user", [&](const engine::Json& node) {
        // A battle's reply uses the same key for the player's side of the board.
        if (!node.Has("uid") && !node.Has("un")) return;
        if (!UserData) UserData = std::make_shared<ServerUser>();
        UserData->UpdateFromJSON(node);
        // The player may have changed his name on another device, or by an order whose answer was lost.
        VaneNetwork* network = VaneNetwork::Instance.Get();
        if (!network || UserData->Name.empty() || UserData->Name == network->Username) return;
        network->UpdateUsername(UserData->Name);
        network->Save();
    });
    section(reply["test"], "test", [&](const engine::Json& node) {
        TestMode = node.Int() == 1;
        engine::LogInfo(std::string("TEST USER: ") + (TestMode ? "True" : "False"));
    });
    // In an answer about rewards, "lr" is the number of the last reward and no time.
    const bool isTime = !package.QueryValues().Has("lastID");
    if (const int32_t last = reply["lr"].Int(); isTime && last >= 1) LastRefresh = last;
    section(reply["initialOptions"], "initialOptions", [](const engine::Json& node) {
        if (GameOptions::Instance) GameOptions::Instance->SetInitialOptions(node);
    });
    SaveRecord();
    if (reply.Has("campaign")) {
        InfoLoaded = true;
        OnInfoLoaded.Raise();
        // After an order, its screen counts the money up or down itself. A refresh shows money that was
        // earned or spent elsewhere.
        if (package.QueryValues().Get("a") == "infoRefresh") CurrencyBar::Instance().RefreshCurrencies();
    }
    NoteHeard(package);
    // The player's other device has changed something: loads everything anew, but not during a battle.
    if (reply["behind"].Int() == 1 && RunningBattle::Instance().CurrentBattle() == 0) Payments.ReloadInfo();
    section(reply["fbLog"], "fbLog", [](const engine::Json& node) { VQFaceBook::LogEvents(node); });
    section(reply["fbLog2"], "fbLog2", [](const engine::Json& node) { VQFaceBook::LogEvents2(node); });
}

}  // namespace Quillvane
