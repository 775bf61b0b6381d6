#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>

namespace engine {

// Services that count installs and events: attribution, the social network, analytics.
class ReportingService {
  public:
    using Values = std::map<std::string, std::string>;
    virtual ~ReportingService() = default;
    virtual void Initialise(const std::string& key) = 0;
    virtual void Event(const std::string& name, const Values& values) = 0;
};

class SocialNetworkService : public ReportingService {
  public:
    virtual bool Exists() const { return true; }
    virtual bool IsInitialised() const = 0;
    virtual bool IsSignedIn() const = 0;
    virtual std::string AccessToken() const = 0;
    // `error` is a text for the player. It is empty if the player closed the window.
    virtual void SignIn(std::function<void(bool signedIn, const std::string& error)> done) = 0;
    virtual void SignOut() = 0;
};

// On a desktop computer these services count nothing, and every sign-in fails.
struct Reporting {
    static ReportingService& Attribution();
    static SocialNetworkService& Social();
    static ReportingService& Analytics();
    static void UseAttribution(std::unique_ptr<ReportingService> service);
    static void UseSocial(std::unique_ptr<SocialNetworkService> service);
    static void UseAnalytics(std::unique_ptr<ReportingService> service);
};

}  // namespace engine
