#pragma once
#include "base/Clock.h"

#include <filesystem>
#include <string>

struct Settings {
    std::string Address = "127.0.0.1";
    // For this port and the next two, 0 lets the system choose a free one.
    int Port = 8081;
    int ContentPort = 8443;                      // HTTPS, for the content bundles
    int FramePort = 8080;                        // for game requests over a WebSocket
    std::filesystem::path Data{};                // the folder of all stored data: accounts, players, messages
    std::filesystem::path Pages{};               // authored data pages
    std::filesystem::path World{};               // the campaign, its heroes, the store
    std::filesystem::path Bundles{};             // the folder of the packed content
    std::filesystem::path Cards{};               // the card list
    std::string UploadUser{}, UploadPassword{};  // for developers; uploads are refused without them
    bool HasFrameTransport = false;              // takes game requests over a WebSocket
    bool IsPlain = false;                        // leaves out all that only this server knows: frame/Plain.h
    bool IsRepeatable = false;                   // new players have the same luck each time, for tests
    Clock::Source Time = Clock::OfMachine;       // the source of the game's time; tests can set another one
};
