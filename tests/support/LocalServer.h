#pragma once
#include "support/FirstMoment.h"
#include "support/OwnFolder.h"
#include "support/Program.h"

#include <curl/curl.h>
#include <gtest/gtest.h>

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <memory>
#include <string>

// The local server as a process, with a folder, an address, ports and a clock of its own. It can be stopped
// and started again.
class LocalServer {
  public:
    // `isPlain`: a server without the additions that only the local server has.
    explicit LocalServer(bool isPlain = false) : _isPlain(isPlain) {
        std::filesystem::create_directory(Bundles());
        Start();
    }
    LocalServer(const LocalServer&) = delete;
    LocalServer& operator=(const LocalServer&) = delete;

    // Starts the server, again at the same address after a stop. Its clock has gone on meanwhile, but has
    // lost the seconds that the order "clock" added.
    void Start() {
        Stop();
        const std::string source = SOURCE_DIR, log = Folder / "server.log";
        const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - _begun;
        std::vector<std::string> command{LOCALSERVER,
                                         "--address",
                                         Address,
                                         "--port",
                                         ServerUrls::PortOf(_urls.Game),
                                         "--content-port",
                                         ServerUrls::PortOf(_urls.Content),
                                         "--frame-port",
                                         ServerUrls::PortOf(_urls.Frames),
                                         "--data",
                                         Folder / "server",
                                         "--pages",
                                         source + "/localserver/pages",
                                         "--world",
                                         source + "/localserver/world",
                                         "--cards",
                                         source + "/content/cards/cards.json",
                                         "--bundles",
                                         Bundles(),
                                         "--frames",
                                         "--begin",
                                         std::to_string(FirstMoment + std::int64_t(passed.count())),
                                         "--repeatable"};
        if (_isPlain) command.emplace_back("--plain");
        _program = std::make_unique<Program>(std::move(command), log);
        _urls = ServerUrls::Of(*_program, log);
    }
    void Stop() { _program.reset(); }

    std::filesystem::path Bundles() const { return Folder / "bundles"; }  // read again for each request
    std::string Url() const { return _urls.Game; }
    std::string ContentUrl() const { return _urls.Content; }
    int Port() const { return std::stoi(ServerUrls::PortOf(_urls.Game)); }
    std::string FramePort() const { return ServerUrls::PortOf(_urls.Frames); }
    // Gives the server an order, such as "fault" (localserver/net/Faults.h) or "maintenance", and returns its
    // reply. "journal" lists the latest requests of clients, and which of them have changed money or cards.
    std::string Control(const std::string& operation, const std::string& wish) const {
        std::string reply, word;
        std::getline(std::ifstream(Folder / "server/control"), word);
        CURL* curl = ::curl_easy_init();
        curl_slist* headers = ::curl_slist_append(nullptr, ("Authorization: Bearer " + word).c_str());
        ::curl_easy_setopt(curl, CURLOPT_URL, (Url() + "/control/" + operation).c_str());
        ::curl_easy_setopt(curl, CURLOPT_HTTPHEADER, headers);
        ::curl_easy_setopt(curl, CURLOPT_POSTFIELDS, wish.c_str());
        ::curl_easy_setopt(
            curl, CURLOPT_WRITEFUNCTION, +[](char* text, size_t, size_t size, void* into) {
                static_cast<std::string*>(into)->append(text, size);
                return size;
            });
        ::curl_easy_setopt(curl, CURLOPT_WRITEDATA, &reply);
        EXPECT_EQ(::curl_easy_perform(curl), CURLE_OK);
        ::curl_easy_cleanup(curl);
        ::curl_slist_free_all(headers);
        return reply;
    }

    // Seconds on the server's clock.
    std::int64_t Now() const { return AskClock("t"); }
    // The number of the server's day, as in the "notes" of a player's profile.
    std::string Today() const { return std::to_string(AskClock("day")); }

    const OwnFolder Folder{};
    const std::string Address = OwnAddress();

  private:
    std::int64_t AskClock(const std::string& what) const {
        const std::string reply = Control("clock", "{}"), key = "\"" + what + "\":";
        return std::stoll(reply.substr(reply.find(key) + key.size()));
    }

    const bool _isPlain;
    const std::chrono::steady_clock::time_point _begun = std::chrono::steady_clock::now();
    ServerUrls _urls{};
    std::unique_ptr<Program> _program{};
};
