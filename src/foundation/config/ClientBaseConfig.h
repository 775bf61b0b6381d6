#pragma once
#include "engine/core/Component.h"
#include "engine/data/OrderedMap.h"
#include "foundation/config/GlobalSettingsZQ.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>

// The server environment of this run, and a few options that a developer may store on the device. It is the
// first component of every scene with screens, as all addresses depend on it.
class ClientBaseConfig : public engine::Component {
  public:
    static engine::Ref<ClientBaseConfig> Instance;

    std::shared_ptr<GlobalSettingsZQ> GlobalSettings{};
    GameServer Server = GameServer::Live;
    bool IsServerOverride = false;  // a preference replaces the option "server"

    // Without an instance, GetOption returns nothing and CheckOption false.
    static std::optional<std::string> GetOption(std::string_view key);
    static bool CheckOption(std::string_view key, std::string_view value);
    static void SetOption(std::string_view key, std::string_view value);
    void Save() const;

    void OnCreated() override;

  private:
    engine::OrderedMap<std::string, std::string> _options{};
};
