#pragma once
#include "support/Program.h"

#include <curl/curl.h>
#include <gtest/gtest.h>

#include <ctime>
#include <filesystem>
#include <fstream>
#include <memory>
#include <string>

// The game server of this machine with a folder and an address of its own. It can be stopped and started
// again.
class LocalServer {
  public:
    // Plain: without all that only this server says and understands.
    explicit LocalServer(bool isPlain = false) : _isPlain(isPlain) {
        std::string name = testing::TempDir() + "quillvaneXXXXXX";
        Folder = ::mkdtemp(name.data());
        Address = OwnAddress();
        std::filesystem::create_directory(Bundles());
        Start();
    }
    ~LocalServer() {
        Stop();
        std::filesystem::remove_all(Folder);
    }
    LocalServer(const LocalServer&) = delete;
    LocalServer& operator=(const LocalServer&) = delete;

    void Start() {
        Stop();
        const std::string source = SOURCE_DIR;
        std::vector<std::string> command{LOCALSERVER,
                                         "--address",
                                         Address,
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
                                         "--repeatable"};
        if (_isPlain) command.emplace_back("--plain");
        _program = std::make_unique<Program>(std::move(command));
        EXPECT_NE(_program->ReadLine(), "");
        PassMidnight();
    }
    void Stop() { _program.reset(); }

    std::filesystem::path Bundles() const { return Folder / "bundles"; }  // looked at anew for each request
    std::string Url() const { return "http://" + Address + ":8081"; }
    // Orders such as "fault" or "maintenance" (localserver/net/Faults.h).
    // The reply of "journal" is what clients have sent.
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

    // By its own clock.
    static std::time_t Now() { return std::time(nullptr) + Ahead(); }

    std::filesystem::path Folder{};
    std::string Address{};

  private:
    void PassMidnight() const {
        if (Ahead() > 0) Control("clock", R"({"seconds":)" + std::to_string(Ahead()) + "}");
    }
    // A new day would open its reward over what a test is about to tap: the last half hour of one is left
    // out.
    static std::time_t Ahead() {
        constexpr std::time_t Day = 24 * 60 * 60, HalfHour = 30 * 60;
        static const bool isLate = Day - std::time(nullptr) % Day < HalfHour;
        return isLate ? HalfHour : 0;
    }

    const bool _isPlain;
    std::unique_ptr<Program> _program{};
};
