#pragma once
#include "content/LoaderAbove.h"
#include "engine/core/Clock.h"
#include "engine/core/Component.h"
#include "net/connector/VaneConnector.h"

#include <string>
#include <vector>

// Requests worth noting: slow, repeated, failed. They wait on the device, also over a restart, and go to the
// server in batches.
class VaneNetworkLog : public engine::Component, public RequestStatistics, public FailedDownloads {
  public:
    static engine::Ref<VaneNetworkLog> Instance;

    float StatSendInterval = 60;  // seconds between two uploads
    int LogLevelServer = 1;
    int LogLevelUser = -1;  // -1: the server has set no level for this player
    int LogLevel() const { return LogLevelUser >= 0 ? LogLevelUser : LogLevelServer; }

    // `level` 1: slow or repeated, 2: the stored reply had to be fetched, 3: failed.
    void AddResult(int level, const VanePackage& package, bool success, int resync) override;
    void AddResult(int level, const std::string& query, engine::Clock::Ticks start, bool success,
                   const std::string& message);
    void AddFailure(const std::string& query, engine::Clock::Ticks start,
                    const std::string& message) override {
        AddResult(3, query, start, false, message);
    }
    void SetLogLevelUser(int level) override { LogLevelUser = level; }
    void SetLogLevelServer(int level) override { LogLevelServer = level; }
    void ProcessLogs(bool force);

    void OnCreated() override;
    void OnDestroyed() override;
    void OnFrame() override;

  private:
    using Records = std::vector<std::string>;  // each a JSON object
    bool IsKept(int level) const;
    void Add(std::string record);
    void Uploaded(bool arrived);

    Records _logItems{}, _logItemsExtra{};  // `_logItemsExtra` collects during an upload
    float _statSendTimer = 0;
    bool _sending = false;
};
