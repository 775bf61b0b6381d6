#pragma once
#include "engine/core/Component.h"
#include "foundation/records/HashFunction.h"
#include "net/chat/ChatPlayer.h"
#include "net/package/VanePackage.h"
#include "net/session/ServerStatus.h"
#include "state/battles/BattleStart.h"
#include "state/hub/Payments.h"
#include "state/player/MenuMessages.h"
#include "state/sync/ReplyOrder.h"

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

class BaseServerTimedComponent;
class ServerUser;

namespace Quillvane {

// The hub of the player's data: loads them after the sign-in, hands each section of a reply to the record
// that owns it, and asks for news. Its base class has the records.
class GameManager : public engine::Component, public Records, private ChatPlayer {
  public:
    static engine::Ref<GameManager> Instance;
    // Makes this the hub that screens and records use. Tests call it in place of OnCreated.
    void MakeCurrent();
    static const XXHash& Hash();  // for random looks that stay the same, such as the tilt of an area's marker

    float InfoRefreshInterval = 60;          // seconds between two refreshes of the player's data
    std::shared_ptr<ServerUser> UserData{};  // the player's own profile, from the first reply that has it
    bool TestMode = false;                   // the server counts this player as a tester
    ::Payments Payments{*this};
    BattleStart Battles{*this, *this};
    MenuMessages Messages{};

    PackagePointer MakeFullInfo();  // the request for all of the player's data
    void NoteSeen() override;

    void OnCreated() override;
    void OnStarted() override;
    void OnFrame() override;
    void OnPaused(bool paused) override;
    void OnDestroyed() override;

  private:
    int32_t ClanID() const override;
    bool MayJoinOfficers() const override;
    bool IsReadyToPlay() const override { return ReadyToPlay(); }
    void UpdateClan(const engine::Json& section) override;
    bool ReadClan(const engine::Json& section);
    void UpdateQuests(const engine::Json& section) override;

    bool Send(const PackagePointer& package, const std::function<void()>& foresee) override {
        return Payments.Send(package, foresee);
    }
    void ReloadInfo() override { Payments.ReloadInfo(); }
    bool IsLoading() const override { return Payments.IsLoading(); }
    void ProveSession(std::function<void()> proven) override { Payments.ProveSession(std::move(proven)); }
    void Tell(Message message) override { Messages.Tell(std::move(message)); }
    void SaveRecord() const override;
    void HandOnRewards(const engine::Json& rewards) override;
    void HandOnStock(const engine::Json& store) override;

    void LoadEverything();
    void LoadPage(const std::string& name, void (GameManager::*read)(const engine::Json&));
    void ReadRules(const engine::Json& page);
    void ReadRecipes(const engine::Json& page);
    void ReadInitialSections(const engine::Json& info);
    engine::Routine Dispatch(PackagePointer reply);
    void ApplySections(const VanePackage& reply);
    void NoteHeard(const VanePackage& reply);
    void LoadRecord();
    void AddSeen(VanePackage& package) const;
    void AskForNews();

    std::vector<engine::Ref<BaseServerTimedComponent>> _serverComponents{};
    int64_t _heard = 0;        // all of the server's changes up to this number have arrived
    bool _missesNews = false;  // a lost answer may have held news
    int64_t _seenUntil = 0;    // the player has seen the news up to this time of the server
    float _infoRefreshTimer = 0;
    bool _initialInfo = false, _loaded = false, _doRefresh = false;
    engine::Clock::Ticks _pausedAt = 0;
    ReplyOrder _campaignOrder{};  // of the replies with the player's data
    ReplyOrder _stockOrder{};     // of the replies with the shop's stock
    std::string _clanNews{};      // the clan's section as the chat last sent it
    double _clanNewsTime = 0;     // when `_clanNews` came, in unscaled seconds
};

}  // namespace Quillvane
