#pragma once
#include <functional>
#include <memory>
#include <string>

namespace engine {

// Signing in with the account that the device's owner has with its platform.
class SignInService {
  public:
    struct Answer {
        bool Success = false;
        std::string AuthCode{}, IdToken{};  // only set on success
        int ErrorCode = 0;                  // only set on failure
        std::string ErrorText{};
    };
    virtual ~SignInService() = default;
    virtual bool Exists() const { return true; }  // whether the device has the service, ready or not
    virtual bool IsAvailable() const = 0;
    virtual void MakeAvailable(std::function<void(bool)> done) = 0;
    virtual void SignIn(const std::string& clientId, std::function<void(const Answer&)> done) = 0;
    virtual std::string PlayerName() const = 0;
    virtual void SignOut() = 0;

    // The service of this device; on a desktop computer every attempt fails. Tests set a scripted one.
    static SignInService& Instance();
    static void Use(std::unique_ptr<SignInService> service);  // null: uses the device's own again
};

}  // namespace engine
