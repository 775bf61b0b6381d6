#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "foundation/records/HashFunction.h"
#include "foundation/records/JSONSerializable.h"
#include "net/chat/ChatPlayer.h"
#include "net/package/VanePackage.h"
#include "net/session/ServerStatus.h"
#include "state/hub/Payments.h"
#include "state/upward/Records.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

class BaseServerTimedComponent;
class ServerDeck;
class ServerGame;
class ServerUser;

namespace Quillvane {

// The hub of the player's data: loads it after the sign-in, hands each section of a reply to the record that
// owns it, asks for news, and starts and ends battles. Its base class has the records.
class GameManager : public engine::Component, public Records, private ChatPlayer {
  public:
    static engine::Ref<GameManager> Instance;
    // Makes this the hub that screens and records use. Tests call it in place of OnCreated.
    void MakeCurrent();
    static const XXHash& Hash();  // for random looks that stay the same, such as the tilt of an area's marker

    float InfoRefreshInterval = 60;          // seconds between two refreshes of the player's data
    std::shared_ptr<ServerUser> UserData{};  // the player's own profile, from the first reply that has it
    RecordTable<ServerGame> Games{};         // every battle that was loaded and not resigned
    bool TestMode = false;                   // the server counts this player as a tester
    ::Payments Payments{*this};

    PackagePointer MakeFullInfo();  // the request for all of the player's data
    // `nice`: the text is the server's message to the player.
    engine::Event<bool /*nice*/, const std::string& /*text*/> GameLoadFailed{};

    // ---- what the server has to tell, oldest first (GameManagerNews.cpp) ----
    std::optional<Message> GetMessage(std::string_view type = {}) const;  // an empty type means any
    void MessageShownCorrectly(const Message& message);
    void Tell(Message message) override;
    void SaveRecord() const override;
    void NoteSeen() override;

    // ---- battles (GameManagerBattles.cpp) ----
    void NewGameSingle(int32_t area, int32_t deck, int32_t fromGame, const std::string& challenge = {},
                       const ServerDeck* updated = nullptr);
    void NewGameSingleCurrentArea(int32_t fromGame, const ServerDeck* updated, int32_t deck);
    void NewGameWar(int32_t opponent, int32_t deck, bool test);
    void LoadGame(int32_t game);
    void CancelGame(std::function<void()> failed);  // resigns the battle on the board
    // `game` -1: outside of a battle. Calls neither function if the card cannot be used.
    void ConsumeConsumable(int32_t card, VanePackage::Function success, VanePackage::Function error,
                           int32_t hero, int32_t game);
    std::shared_ptr<ServerGame> ReadGameJSON(const engine::Json& game);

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
    void ProveSession(std::function<void()> proven) override { Payments.ProveSession(std::move(proven)); }
    void HandOnRewards(const engine::Json& rewards) override;
    void HandOnStock(const engine::Json& store) override;

    void LoadEverything();
    void LoadPage(const std::string& name, void (GameManager::*read)(const engine::Json&));
    void ReadRules(const engine::Json& page);
    void ReadRecipes(const engine::Json& page);
    void ReadInitialSections(const engine::Json& info);
    engine::Routine Dispatch(PackagePointer reply);
    void ApplySections(const VanePackage& reply);
    struct ReplyTimes {
        int64_t Written = 0;         // when the data were written, by the server's clock
        double Asked = 0, Read = 0;  // unscaled seconds of this device
    };
    bool WasOvertaken(const VanePackage& reply, ReplyTimes& last);
    void NoteHeard(const VanePackage& reply);
    void QueueMessages(const engine::Json& messages);
    void Queue(Message message);
    void KeepMessages() const;
    void LoadRecord();
    void AddSeen(VanePackage& package) const;
    void AskForNews();

    static PackagePointer MakeLoad(int32_t game);
    // `editedDeck`: a deck that is sent along. It is saved even if no battle begins.
    void SendBattleRequest(const PackagePointer& package, int32_t editedDeck = 0);
    void OnBattleLoaded(const VanePackage& reply);
    void OnBattleFailed(const VanePackage& package);
    engine::Routine FindBattle(PackagePointer start, int32_t editedDeck);
    engine::Routine NewGameInNextArea(int32_t fromGame, std::shared_ptr<ServerDeck> updated, int32_t deck);

    std::vector<engine::Ref<BaseServerTimedComponent>> _serverComponents{};
    std::vector<Message> _messages{};
    int32_t _lastArrived = 0;  // number of the last message that has arrived
    int64_t _heard = 0;        // all of the server's changes up to this number have arrived
    bool _missesNews = false;  // a lost answer may have held news
    int64_t _seenUntil = 0;    // the player has seen the news up to this time of the server
    float _infoRefreshTimer = 0;
    bool _initialInfo = false, _loaded = false, _doRefresh = false;
    engine::Clock::Ticks _pausedAt = 0;
    ReplyTimes _lastCampaign{};   // of the last reply with the player's data
    ReplyTimes _lastStock{};      // of the last reply with the shop's stock
    std::string _timesSession{};  // session in which these two came
    std::string _clanNews{};      // the clan's section as the chat last sent it
    double _clanNewsTime = 0;     // when `_clanNews` came, in unscaled seconds
};

}  // namespace Quillvane
