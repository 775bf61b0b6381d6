#pragma once
#include "engine/data/EnumNames.h"

#include <memory>
#include <string>
#include <string_view>

enum class GameServer { Dev = 0, Alpha = 1, Beta = 2, Live = 3 };
ENUM_NAMES(GameServer, Dev, Alpha, Beta, Live)

// Settings of the build, from assets/settings/<name>.xml.
class GlobalSettingsZQ {
  public:
    std::string GameVersion = "1.0";
    GameServer Server = GameServer::Live;
    bool ForceServerForBuild = false;  // false: the build uses the server Live

    static std::shared_ptr<GlobalSettingsZQ> Load(std::string_view name);
};
