#pragma once
#include <filesystem>
#include <string>

struct Settings {
    std::string Address = "127.0.0.1";
    int Port = 8081;
    int ContentPort = 8443;                      // HTTPS, for the content bundles
    std::filesystem::path Data{};                // everything that is kept: accounts, players, messages
    std::filesystem::path Pages{};               // authored data pages
    std::filesystem::path World{};               // the campaign, its heroes, the store
    std::filesystem::path Bundles{};             // what the content packer has written
    std::filesystem::path Cards{};               // the card list
    std::string UploadUser{}, UploadPassword{};  // of developers; without them nobody uploads
    bool HasFrameTransport = false;              // game requests over a WebSocket on port 8080
    bool IsPlain = false;                        // says and understands nothing of its own: frame/Plain.h
    bool IsRepeatable = false;                   // new players have the same luck each time, for tests
};
