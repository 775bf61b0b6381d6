#pragma once
#include "engine/core/Routine.h"
#include "engine/device/SignedPlayer.h"

class VaneNetwork;

// Signs the player in by his Game Center account, which a signature of the platform proves.
class GameCenterSignIn : public engine::Referable {
  public:
    explicit GameCenterSignIn(VaneNetwork& network) : _network(network) {}

    void Login_GameCenter();
    void LoginRetry_GameCenter();  // after a failure: tries again after two seconds

  private:
    void Authenticate();
    engine::Routine Retry();
    void ProvePlayer();
    void SendAccount(const engine::SignedPlayerService::Proof& proof);

    VaneNetwork& _network;
    bool _isUnderWay = false;  // the account has not been sent to the game server yet
};
