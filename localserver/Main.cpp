#include "base/Files.h"
#include "bundles/BundleSite.h"
#include "frame/Server.h"
#include "frame/Settings.h"
#include "net/Certificate.h"
#include "net/Crowd.h"
#include "net/Listener.h"

#include <malloc.h>
#include <sys/resource.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <map>
#include <stdexcept>
#include <string>
#include <utility>

namespace {

constexpr const char* Usage =
    "localserver --data FOLDER [--address 127.0.0.1] [--port 8081] [--pages FOLDER] [--world FOLDER]\n"
    "            [--cards FILE] [--bundles FOLDER] [--content-port 8443] [--frames] [--frame-port 8080]\n"
    "            [--begin SECONDS] [--repeatable] [--plain]\n"
    "  --data      where accounts, players and messages are kept\n"
    "  --pages     authored data pages\n"
    "  --world     the campaign, its heroes and the store\n"
    "  --cards     the card list\n"
    "  --bundles   content bundles, served over HTTPS; --data/certificate.pem is what clients have to trust\n"
    "  --frames    takes game requests over a WebSocket on a port of its own as well\n"
    "  --port, --content-port, --frame-port    with 0 the system chooses one that is free: the first line of "
    "the\n"
    "              output tells all\n"
    "  --begin     the game's time now, in seconds since 1970, instead of the machine's: for tests\n"
    "  --repeatable  new players have the same luck each time, for tests: who knows the program can foretell "
    "it\n"
    "  --plain     leaves out all that only this server says and understands: localserver/Additions.md\n";

const std::map<std::string, bool Settings::*> Flags{{"--frames", &Settings::HasFrameTransport},
                                                    {"--plain", &Settings::IsPlain},
                                                    {"--repeatable", &Settings::IsRepeatable}};

Settings Read(int count, char** arguments) {
    Settings settings;
    for (int i = 1; i < count; ++i) {
        const std::string name = arguments[i];
        if (const auto flag = Flags.find(name); flag != Flags.end()) {
            settings.*flag->second = true;
            continue;
        }
        if (i + 1 == count) throw std::invalid_argument("what is " + name + "?");
        const std::string value = arguments[++i];
        if (name == "--address")
            settings.Address = value;
        else if (name == "--port")
            settings.Port = std::stoi(value);
        else if (name == "--content-port")
            settings.ContentPort = std::stoi(value);
        else if (name == "--frame-port")
            settings.FramePort = std::stoi(value);
        else if (name == "--begin")
            settings.Time = Clock::BeginningAt(std::stoll(value));
        else if (name == "--data")
            settings.Data = value;
        else if (name == "--pages")
            settings.Pages = value;
        else if (name == "--world")
            settings.World = value;
        else if (name == "--cards")
            settings.Cards = value;
        else if (name == "--bundles")
            settings.Bundles = value;
        else
            throw std::invalid_argument("what is " + name + "?");
    }
    // Passwords come from the environment: others could read them in a file or in the list of processes.
    const auto given = [](const char* name) { return std::getenv(name) ? std::getenv(name) : ""; };
    settings.UploadUser = given("QUILLVANE_UPLOAD_USER");
    settings.UploadPassword = given("QUILLVANE_UPLOAD_PASSWORD");
    if (settings.Data.empty()) throw std::invalid_argument("--data is missing");
    // The game port has no encryption, and players' passwords are sent to it.
    if (!settings.Address.starts_with("127."))
        throw std::invalid_argument("the address must be of this machine");
    return settings;
}

// Each connection counts as an open file, and the usual limit is too low for many players.
std::size_t RaiseLimitOfFiles() {
    rlimit limit{};
    if (::getrlimit(RLIMIT_NOFILE, &limit) != 0) return 0;
    const rlim_t before = std::exchange(limit.rlim_cur, limit.rlim_max);
    return ::setrlimit(RLIMIT_NOFILE, &limit) == 0 ? limit.rlim_max : before;
}

int Run(const Settings& settings) {
    Crowd crowd(RaiseLimitOfFiles());
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGTERM);
    sigaddset(&signals, SIGINT);
    sigprocmask(SIG_BLOCK, &signals, nullptr);
    std::signal(SIGPIPE, SIG_IGN);

    std::filesystem::create_directories(settings.Data);
    const FolderLock lock(settings.Data);
    Server server(settings);
    Certificate certificate(settings.Data, settings.Address);
    BundleSite bundles(settings.Bundles);
    server.ControlContent(bundles, certificate);
    // The listeners come after their sites, so that the ports close before the sites are destroyed.
    const Listener game(server, crowd, settings.Address, settings.Port);
    server.NotePort(game.PortNumber());
    std::unique_ptr<Listener> frames;
    if (settings.HasFrameTransport)
        frames = std::make_unique<Listener>(server, crowd, settings.Address, settings.FramePort);
    const Listener content(bundles, crowd, settings.Address, settings.ContentPort, &certificate);
    const auto tell = [&](const char* scheme, const Listener& port) {
        std::printf(" %s://%s:%d", scheme, settings.Address.c_str(), port.PortNumber());
    };
    std::printf("ready");
    tell("http", game);
    tell("https", content);
    if (frames) tell("ws", *frames);
    std::printf("\n");
    std::fflush(stdout);

    // Returns freed memory to the system every 20 seconds.
    constexpr timespec Pause{.tv_sec = 20, .tv_nsec = 0};
    while (::sigtimedwait(&signals, nullptr, &Pause) < 0) ::malloc_trim(0);
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        return Run(Read(count, arguments));
    } catch (const std::invalid_argument& fault) {
        std::fprintf(stderr, "%s\n%s", fault.what(), Usage);
        return 2;
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "localserver: %s\n", fault.what());
        return 1;
    }
}
