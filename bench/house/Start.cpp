#include "support/LocalServer.h"
#include "support/Measure.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>

namespace {

// The boot screen looks every half second whether the next scene is there, its cover takes two seconds, and
// the sign-in stays for two more.
constexpr double Waits = 0.5 + 2 + 2;

// Plays until the menu stands, and gives the seconds that this took.
double Start(const LocalServer& server, bool isFirst) {
    const auto start = std::chrono::steady_clock::now();
    Program client({CLIENT, "--remember", "--server", server.Url(), "--content", server.ContentUrl(),
                    "--trust", server.Folder / "server/certificate.pem", "--data", server.Folder / "player",
                    "--size", "1280x720", "--headless", "--drive"});
    const auto order = [&](const std::string& command) {
        client.Write(command);
        if (!client.ReadLine().starts_with("ok")) std::abort();
    };
    if (isFirst) {
        order("wait MessageBoxInput 30");
        order("skip 1");
        order("tap MessageBoxInput/Panel/Consent/Box");
        order("tap MessageBoxInput/Panel/Buttons/ButtonOK");
    }
    order("wait PanelReady/Content 30");
    const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
    order("quit");
    client.End();
    return taken.count();
}

const bench::Measurement SecondStart("second start", [] {
    const LocalServer server;
    for (const auto& file : std::filesystem::directory_iterator(SOURCE_DIR "/build/content/packed"))
        std::filesystem::create_symlink(std::filesystem::absolute(file.path()),
                                        server.Bundles() / file.path().filename());
    Start(server, true);
    double best = Start(server, false);
    for (int i = 1; i < bench::Times(5); ++i) best = std::min(best, Start(server, false));
    bench::Print("second start: from the client's start to the menu, in times of the waits on the way",
                 best / Waits, 1.11);
});

}  // namespace
