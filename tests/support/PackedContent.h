/*
 * Serves the built bundles from a local TestServer and lets a real AssetBundleManager download
 * them. The constructor scripts an answer for each bundle and for a shortened versions.json,
 * points the manager at the server, and steps frames until the manager is ready. The server lives
 * as long as this object.
 */
#pragma once
#include "content/AssetBundleManager.h"
#include "engine/authored/Loader.h"
#include "engine/core/World.h"
#include "support/TestServer.h"

#include <algorithm>
#include <chrono>
#include <fstream>
#include <sstream>
#include <string>
#include <thread>

// The bundles that battles need, downloaded into the scene as players have them. The content has to be made.
class PackedContent {
  public:
    PackedContent() {
        std::string entries;
        for (const engine::Json& entry : engine::Json::Parse(Read("versions.json"))["assets"].Elements()) {
            const std::string name = entry["name"].TextOr("");
            // Entries outside OfBattles are left out of the served list, so the manager is not
            // told of bundles that the server lacks.
            if (std::find(std::begin(OfBattles), std::end(OfBattles), name) == std::end(OfBattles)) continue;
            entries += (entries.empty() ? "" : ",") + entry.ToCompact();
            _server.Answer(Folder + name, {.Body = Read(name)});
        }
        _server.Answer(Folder + "versions.json", {.Body = "{\"assets\":[" + entries + "]}"});
        // Has to be set before RefreshBundles, which starts the download.
        AssetBundleManager::OverrideAddress = _server.Url("");
        auto& manager =
            *engine::Copy(engine::Template("content/AssetBundleManager")).Get<AssetBundleManager>();
        manager.RefreshBundles();
        // Frames drive the manager, while the short sleep leaves the server's thread time to
        // answer. A failed download ends the wait.
        while (manager.Status() != AssetBundleManager::StatusOption::READY) {
            engine::Check(manager.Status() != AssetBundleManager::StatusOption::FAILED, "no made content");
            engine::World::Instance().Frame(0.01);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    // The address is static and would otherwise outlast the server it points to.
    ~PackedContent() { AssetBundleManager::OverrideAddress.clear(); }
    PackedContent(const PackedContent&) = delete;
    PackedContent& operator=(const PackedContent&) = delete;

  private:
    static constexpr const char* OfBattles[] = {"units.kelb", "levels.kelb", "obst.kelb", "effects.kelb",
                                                "music.kelb"};
    static inline const std::string Folder = "/live/android/";

    static std::string Read(const std::string& name) {
        std::ostringstream bytes;
        // A file that cannot be opened gives an empty string here, not an error.
        bytes << std::ifstream(SOURCE_DIR "/build/content/packed/" + name, std::ios::binary).rdbuf();
        return bytes.str();
    }

    TestServer _server{};
};
