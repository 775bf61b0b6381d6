#pragma once
#include "base/Clock.h"

#include <filesystem>
#include <string>

struct Settings {
    std::string Address = "127.0.0.1";
    int Port = 8081;                             // of this one and the next two, 0 is any that is free
    int ContentPort = 8443;                      // HTTPS, for the content bundles
    int FramePort = 8080;                        // for game requests over a WebSocket
    std::filesystem::path Data{};                // everything that is kept: accounts, players, messages
    std::filesystem::path Pages{};               // authored data pages
    std::filesystem::path World{};               // the campaign, its heroes, the store
    std::filesystem::path Bundles{};             // what the content packer has written
    std::filesystem::path Cards{};               // the card list
    std::string UploadUser{}, UploadPassword{};  // of developers; without them nobody uploads
    bool HasFrameTransport = false;              // takes those requests at all
    bool IsPlain = false;                        // says and understands nothing of its own: frame/Plain.h
    bool IsRepeatable = false;                   // new players have the same luck each time, for tests
    Clock::Source Time = Clock::OfMachine;       // what the game takes for the time; tests have their own
};
