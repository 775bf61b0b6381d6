/*
 * Starts the client and runs it until its loop ends. The command line is read first, because some
 * options go straight into settings of the network, content and data classes, and the folder lock
 * depends on one of them. Then come the lock, the preferences, the engine, the first scene and the
 * loop. The exit code is 2 for a wrong command line, 1 if the folder is taken, the preferences
 * fail or no scene is there at the end, and otherwise 0.
 */
#include "content/AssetBundleManager.h"
#include "engine/app/Engine.h"
#include "engine/app/Loop.h"
#include "engine/core/Log.h"
#include "engine/core/Routine.h"
#include "engine/core/Scene.h"
#include "engine/data/Files.h"
#include "engine/data/FolderLock.h"
#include "engine/data/Preferences.h"
#include "engine/net/HttpClient.h"
#include "net/connector/VaneConnector.h"
#include "net/connector/VaneConnectorWS.h"
#include "net/session/VaneNetwork.h"

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <string>

namespace {

// Read compares the options by hand, so a new one needs both a line here and a branch there.
constexpr const char* Usage =
    "quillvane [gallery] [--scene NAME] [--server ADDRESS] [--content ADDRESS] [--frame-port N]\n"
    "          [--trust FILE] [--data FOLDER] [--remember] [--size WxH] [--dpi N] [--headless] [--drive]\n"
    "  gallery       every widget, text and figure in one scene\n"
    "  --scene       begins with another scene, such as a developer's tool: tools/effects\n"
    "  --server      the game server, instead of the one that the configuration names\n"
    "  --content     the content server, likewise\n"
    "  --frame-port  where the game server takes requests over a WebSocket, if not at 8080\n"
    "  --trust       certificates of servers that are trusted beside those of the system\n"
    "  --data        the player's folder: two players on one machine have two\n"
    "  --remember    keeps who is signed in for the next start, as a build for a store does\n"
    "  --drive       takes commands from standard input\n"
    "  --headless    needs no display\n";

// Holds what main itself needs. Read goes on after a wrong argument and only marks it; main
// decides at the end.
struct Options {
    engine::LoopOptions Loop{};
    std::string Scene = "startsceneBundles";
    bool Wrong = false, Help = false;
};

// Changes a copy of the present settings, so that all but the certificates stay as they were. A
// second --trust replaces the first.
void Trust(const std::string& certificates) {
    engine::HttpSettings settings = engine::HttpClient::Shared().Settings();
    settings.CaFile = certificates;
    engine::HttpClient::Shared().Configure(settings);
}

// "1280x720" gives 1280 and 720, while "1280" and "0x720" are refused. A refused text may already
// have changed `size`, which does no harm because main then ends before using it.
bool ReadSize(const std::string& text, glm::ivec2& size) {
    return std::sscanf(text.c_str(), "%dx%d", &size.x, &size.y) == 2 && size.x > 0 && size.y > 0;
}

Options Read(int count, char** arguments) {
    Options options;
    for (int i = 1; i < count; ++i) {
        const std::string argument = arguments[i];
        // Moves `i` on, so that the loop does not read the value as an option of its own. At the
        // end of the line it gives an empty text, which makes a last --size wrong.
        const auto next = [&]() -> std::string { return i + 1 < count ? arguments[++i] : ""; };
        if (argument == "gallery")
            options.Scene = "gallery";
        else if (argument == "--scene")
            options.Scene = next();
        else if (argument == "--server")
            VaneConnector::OverrideAddress = next();
        else if (argument == "--content")
            AssetBundleManager::OverrideAddress = next();
        else if (argument == "--frame-port")
            VaneConnectorWS::Port = std::atoi(next().c_str());
        else if (argument == "--trust")
            Trust(next());
        else if (argument == "--data")
            engine::SetDataFolder(next());
        else if (argument == "--remember")
            VaneNetwork::UsedBehaviour = LoginBehaviourType::autoLogin;
        else if (argument == "--size")
            options.Wrong |= !ReadSize(next(), options.Loop.Size);
        else if (argument == "--dpi")
            options.Loop.Dpi = std::strtof(next().c_str(), nullptr);
        else if (argument == "--headless")
            options.Loop.Headless = true;
        else if (argument == "--drive")
            options.Loop.Drive = true;
        else if (argument == "--help")
            options.Help = true;
        else
            options.Wrong = true;
    }
    return options;
}

// Ends the client if its first scene could not be made; the log has the reason.
engine::Routine EndWithoutScene() {
    // The check waits two frames after main has asked for the scene. Quit then ends the loop, and
    // main returns 1 because there is still no scene.
    co_await engine::NextFrame();
    co_await engine::NextFrame();
    if (engine::Scenes::Current().empty()) engine::Quit();
}

}  // namespace

int main(int count, char** arguments) {
    const Options options = Read(count, arguments);
    // If the line is both wrong and asks for help, wrong wins: the usage goes to the error output
    // and the code is 2.
    if (options.Wrong || options.Help) {
        std::fputs(Usage, options.Wrong ? stderr : stdout);
        return options.Wrong ? 2 : 0;
    }
    constexpr double LongestEnd = 5;  // seconds to wait until a client that was closed has ended
    // Has to come after Read, since --data changes the folder. The lock is a local of main, so it
    // lasts as long as the loop runs.
    const engine::FolderLock lock(engine::DataFolder(), LongestEnd);
    if (lock.IsTaken()) {
        std::fprintf(stderr, "Another client plays with %s: give this one a folder of its own with --data.\n",
                     engine::DataFolder().Path().c_str());
        return 1;
    }
    try {
        // Called for its effect alone. A failure shows up here, before the engine starts, and
        // becomes a message and an exit code instead of an exception that leaves main.
        engine::DevicePreferences();
    } catch (const engine::Fault& fault) {
        std::fprintf(stderr, "%s.\n", fault.what());
        return 1;
    }
    engine::StartEngine();
    engine::Scenes::Load(options.Scene);
    engine::StartRoutine(EndWithoutScene());
    engine::RunLoop(options.Loop);
    return engine::Scenes::Current().empty() ? 1 : 0;
}
