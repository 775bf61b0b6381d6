/*
 * Reads the build settings from the attributes of an XML file over the defaults of a new object.
 * An unknown attribute or server name raises an error, which ends the reading.
 */
#include "foundation/config/GlobalSettingsZQ.h"

#include "engine/authored/Node.h"
#include "engine/core/Log.h"

#include <fmt/format.h>

std::shared_ptr<GlobalSettingsZQ> GlobalSettingsZQ::Load(std::string_view name) {
    auto settings = std::make_shared<GlobalSettingsZQ>();
    engine::Guard("settings", [&] {
        const engine::Node file = engine::ReadNode("settings/" + std::string(name) + ".xml");
        for (const auto& [key, value] : file.Attributes) {
            // Unknown text also yields Live, so the name is compared with the text below: "Live"
            // passes, "Liv" is an error.
            const auto server = engine::EnumFromText(value, GameServer::Live);
            if (key == "GameVersion")
                settings->GameVersion = value;
            else if (key == "Server" && engine::IsSameWord(engine::EnumName(server), value))
                settings->Server = server;
            else if (key == "ForceServerForBuild")
                settings->ForceServerForBuild = file.Flag(key);
            else
                throw engine::AuthoredError(file, fmt::format("there is no setting {}=\"{}\"", key, value));
        }
    });
    return settings;
}
