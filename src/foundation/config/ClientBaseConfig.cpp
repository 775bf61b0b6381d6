/*
 * Chooses the server at creation and keeps the stored options in step with their device record.
 * The choice goes from weak to strong: the build settings, then the option "server", then the
 * override preference. Option keys and values are put in lower case when set, and keys again when
 * looked up, so case doesn't matter to callers.
 */
#include "foundation/config/ClientBaseConfig.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/data/Unicode.h"
#include "foundation/device/SaveObject.h"
#include "foundation/text/UtilDebug.h"

AUTHORED(ClientBaseConfig, Component, GlobalSettings);

namespace {

constexpr const char* Record = "clientConfig";
constexpr const char* OverrideKey = "ex23u_KKDV";

}  // namespace

engine::Ref<ClientBaseConfig> ClientBaseConfig::Instance;

void ClientBaseConfig::OnCreated() {
    if (!engine::BecomeInstance(*this)) return;
    Server =
        GlobalSettings && GlobalSettings->ForceServerForBuild ? GlobalSettings->Server : GameServer::Live;
    // Applies only to the build settings; an option or preference "dev" can still select Dev
    // below.
    if (Server == GameServer::Dev) Server = GameServer::Alpha;
    if (const auto record = SaveObject::Load(Record))
        _options = record->GetDictionary<std::string, std::string>("opts");
    engine::LogInfo("CONFIG OPTIONS: " + UtilDebug::ToDebug(_options));

    std::string word = GetOption("server").value_or("");
    // A preference displaces the option even if it names no server; Server then keeps the value
    // from the build settings.
    if (const std::string own = VQPlayerPrefs::GetString(OverrideKey); !own.empty()) {
        word = engine::ToLower(own);
        IsServerOverride = true;
    }
    for (const GameServer server : engine::EnumValues<GameServer>())
        if (word == engine::ToLower(engine::EnumName(server))) Server = server;
}

std::optional<std::string> ClientBaseConfig::GetOption(std::string_view key) {
    const std::string* value = Instance ? Instance->_options.Find(engine::ToLower(key)) : nullptr;
    return value ? std::optional(*value) : std::nullopt;
}

bool ClientBaseConfig::CheckOption(std::string_view key, std::string_view value) {
    return GetOption(key) == engine::ToLower(value);
}

// Saves at once, but leaves Server as it is: a new "server" option counts only when OnCreated next
// reads the record.
void ClientBaseConfig::SetOption(std::string_view key, std::string_view value) {
    if (!Instance) return;
    Instance->_options.Set(engine::ToLower(key), engine::ToLower(value));
    Instance->Save();
}

void ClientBaseConfig::Save() const {
    SaveObject record(Record);
    record.SetDictionary("opts", _options);
    record.Save();
}
