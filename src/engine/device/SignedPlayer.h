#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace engine {

// For platforms on which the player has an account: the platform's signature proves the player's identity to
// a game server.
class SignedPlayerService {
  public:
    struct Answer {
        bool Success = false;
        int ErrorCode = 0;  // only set on failure
        std::string ErrorText{};
    };
    struct Proof {
        Answer Result{};
        std::string PublicKeyUrl{};
        std::string Salt{}, Signature{};  // bytes
        uint64_t Time = 0;                // time of the signature, in the platform's unit
    };
    virtual ~SignedPlayerService() = default;
    virtual bool IsSignedIn() const = 0;
    virtual std::string PlayerID() const = 0;
    virtual std::string Alias() const = 0;
    virtual void SignIn(std::function<void(const Answer&)> done) = 0;
    virtual void Prove(std::function<void(const Proof&)> done) = 0;

    // The service of this device; on a desktop computer every attempt fails. Tests set a scripted one.
    static SignedPlayerService& Instance();
    static void Use(std::unique_ptr<SignedPlayerService> service);  // null: uses the device's own again
};

}  // namespace engine
