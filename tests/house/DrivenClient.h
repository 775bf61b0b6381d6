#pragma once
#include "support/LocalServer.h"

#include <filesystem>
#include <memory>
#include <sstream>
#include <string>
#include <utility>
#include <vector>

// The whole client, driven by a script, with a server, a folder and content of its own.
class DrivenClient {
  public:
    explicit DrivenClient(std::vector<std::string> more = {}, bool isPlain = false)
        : Shared(std::make_shared<LocalServer>(isPlain)), _more(std::move(more)) {
        namespace fs = std::filesystem;
        for (const auto& file : fs::directory_iterator(fs::path(SOURCE_DIR) / "build/content/packed"))
            fs::create_symlink(fs::absolute(file.path()), Server.Bundles() / file.path().filename());
        StartClient();
    }
    // Another player on the same server.
    DrivenClient(const DrivenClient& first, std::string name) : Shared(first.Shared), _name(std::move(name)) {
        StartClient();
    }
    void StartClient() {
        std::vector<std::string> command{CLIENT,         "--remember",
                                         "--server",     Server.Url(),
                                         "--content",    Server.ContentUrl(),
                                         "--frame-port", Server.FramePort(),
                                         "--trust",      Server.Folder / "server/certificate.pem",
                                         "--data",       Server.Folder / _name,
                                         "--size",       "1280x720",
                                         "--headless",   "--drive"};
        command.insert(command.end(), _more.begin(), _more.end());
        Client = std::make_unique<Program>(std::move(command), LogFile());
    }
    std::string Ask(const std::string& command) {
        Client->Write(command);
        return Client->ReadLine();
    }
    // Runs several commands, with semicolons between them; each has to succeed.
    void Do(const std::string& commands) {
        std::istringstream lines(commands);
        for (std::string line; std::getline(lines, line, ';');) {
            const std::string answer = Ask(line.substr(line.find_first_not_of(' ')));
            EXPECT_TRUE(answer.starts_with("ok")) << line << ": " << answer;
        }
    }
    // The "X Y" of each entry with this name, from an answer "NAME X Y; ...".
    static std::vector<std::string> PointsIn(const std::string& answer, const std::string& name) {
        std::vector<std::string> points;
        for (size_t at = answer.find(name + " "); at != std::string::npos;
             at = answer.find(name + " ", at + 1))
            if (const size_t start = at + name.size() + 1; answer[at - 1] == ' ' || answer[at - 1] == '/')
                points.push_back(answer.substr(start, answer.find(';', start) - start));
        return points;
    }
    // The "X Y" of the first entry with this name; empty without one.
    static std::string PointIn(const std::string& answer, const std::string& name) {
        const auto points = PointsIn(answer, name);
        return points.empty() ? "" : points.front();
    }
    // The point of a tutorial's pointer in the deck editor, or empty. New players can only go on by following
    // it.
    std::string DeckHint() {
        if (!Ask("battle").starts_with("ok PanelDeckManagerEdit - ")) return {};  // not while a box is open
        const std::string hints = Ask("hints");
        for (const char* pointer : {"HintChangeFilter", "HintSelectCard", "HintClickAddArrow",
                                    "HintSelectEquipment", "HintSelectSlot", "HintClickContinue"})
            if (const std::string at = PointIn(hints, pointer); !at.empty()) return at;
        return {};
    }
    std::filesystem::path LogFile() const { return Server.Folder / ("log-" + _name); }

    std::shared_ptr<LocalServer> Shared;
    LocalServer& Server = *Shared;
    std::unique_ptr<Program> Client{};

  private:
    std::string _name = "player";
    std::vector<std::string> _more{};
};
