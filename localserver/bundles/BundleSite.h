#pragma once
#include "base/Json.h"
#include "base/Site.h"
#include "net/Faults.h"

#include <filesystem>
#include <mutex>

// The content server: ".../android/versions.json" lists the bundles of a folder, ".../android/<name>" sends
// one. The folder is read for each request, so that new bundles are found while the server runs.
class BundleSite : public Site {
  public:
    explicit BundleSite(std::filesystem::path folder) : _folder(std::move(folder)) {}

    HttpReply Answer(const HttpRequest& request) override;
    std::unique_ptr<Conversation> Open(const HttpRequest&, std::shared_ptr<Socket>) override { return {}; }

    // Spoils replies, see Faults. The rule's "page" is the name of the file that is asked for.
    void AddFault(const Json& rule);
    void ClearFaults();

  private:
    std::string Versions() const;

    std::filesystem::path _folder;
    std::mutex _lock{};
    Faults _faults{};
};
