#pragma once
#include "engine/core/Component.h"
#include "engine/core/Upward.h"
#include "foundation/events/SubscribeHandler.h"
#include "net/package/VanePackage.h"

#include <map>
#include <string>
#include <vector>

// Knows whether the server takes requests, and reads its status from replies.
class ServerWatcher : public engine::Upward<ServerWatcher> {
  public:
    virtual ~ServerWatcher() = default;
    virtual bool ServerAvailable() const { return true; }
    virtual void ReadReply(const engine::Json& /*reply*/) {}  // reads the server's status from a reply
    virtual engine::Clock::Ticks ServerTime() const { return engine::Clock::UtcNow(); }  // in UTC
};

// The player to whom the requests belong.
class PlayerSession : public engine::Upward<PlayerSession> {
  public:
    virtual ~PlayerSession() = default;
    virtual int32_t Player() const { return -1; }
    virtual float MeanResponseTime() const { return 0; }
    virtual void AddResponseTime(float /*seconds*/) {}
    // The time of this device's clock when the server wrote the reply.
    virtual engine::Clock::Ticks WhenSaid(const VanePackage& /*reply*/) const {
        return engine::Clock::UtcNow();
    }
    virtual void SetChatPing(int32_t /*seconds*/) {}
    virtual void CancelAllCurrentPackages() {}
    // The server has ended the session; `why` is shown to the player.
    virtual void EndSession(const std::string& /*why*/) {}
    // The server refuses to send data that the game needs, and may have forgotten the session. `why` is shown
    // to the player.
    virtual void DoubtSession(const std::string& /*why*/) {}
    // Whether the package belongs to a session that the server may have forgotten.
    virtual bool IsUnproven(const VanePackage& /*package*/) const { return false; }
};

// Collects the time and outcome of requests.
class RequestStatistics : public engine::Upward<RequestStatistics> {
  public:
    virtual ~RequestStatistics() = default;
    virtual void AddResult(int /*level*/, const VanePackage& /*package*/, bool /*success*/, int /*resync*/) {}
    virtual void SetLogLevelUser(int /*level*/) {}
    virtual void SetLogLevelServer(int /*level*/) {}

    // Seconds, from the server's rules: slower replies are recorded.
    static float LatencyForLog;
};

// Takes packages to the server and back. A transport stores the reply or the failure on the package; from
// there on the way of a reply is the same for all: maintenance, common keys, retries, the end of the request,
// errors, subscribers, success.
class VaneConnector : public engine::Component {
  public:
    SubscribeHandler<VanePackage&> SubscribePackageReceived{};
    std::string ServerDev{}, ServerAlpha{}, ServerBeta{}, ServerLive{};
    int ResyncErrors = 3;
    float ResyncTimeTolerance = 10;
    float ConnectTimeOut = 5, TimeOut = 10;
    bool KeepAlive = true;

    virtual void Init() {}
    virtual void DoSend(const PackagePointer& package) = 0;

    std::string ServerAddress() const;
    void Send(const PackagePointer& package);
    void ProcessReceivedPackage(const PackagePointer& package);

    // Removes the loading box and frees the package's `SyncLockKey`. Called at every end of a request.
    static void EndWait(VanePackage& package);
    // For a request without an answer: the queue goes on, but neither success nor error is called.
    static void Abandon(VanePackage& package);
    // Shows the "Game Error" box, as for requests without an error callback. Does nothing for a lost order.
    static void ShowError(const VanePackage& package);
    static std::string Reason(const VanePackage& package);  // why the request has failed, as in that box
    // Shows a refusal in a banner: `text`, such as "Purchase Failed", and the server's reason, if it is meant
    // for the player. Does nothing for a lost order, which may have been carried out.
    static void ShowRefusal(const VanePackage& package, const std::string& text);
    void AbandonAll();  // abandons all requests that are under way when the connector ends

    void OnDestroyed() override { AbandonAll(); }

    // Set once for the whole client: takes the place of every authored game server.
    static std::string OverrideAddress;
    // The address of the file that tells of a maintenance. `location`: the authored folder, ending with "/".
    static std::string StatusFile(const std::string& location);

  protected:
    static void TellPlayer(const char* text);  // shows `text` in a banner, unless it is empty
    static std::string ForEnvironment(const std::string& dev, const std::string& alpha,
                                      const std::string& beta, const std::string& live);

  private:
    engine::Routine Process(PackagePointer package);
    void ReadCommonKeys(VanePackage& package);
    void Tune(const engine::Json& network);
    void HandOver(VanePackage& package);
    void HandleError(const PackagePointer& package);
    void Resynchronise(const VanePackage& package, int kind);
    engine::Routine Reload(std::function<void()> uncover);
    bool AsksForReload(const VanePackage& package);
    bool CountsAsOrdinary(const VanePackage& package);
    void Forget(const VanePackage& package);
    void LookFor(VanePackage& lost) const;

    std::vector<double> _errorsForResync{};
    std::map<std::string, double> _reloadedFor{};  // by sort of order: when it last caused a reload
    double _reloadedAt = -1;
    bool _isReloading = false;
    std::vector<PackagePointer> _pending{};
};
