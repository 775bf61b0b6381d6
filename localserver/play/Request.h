#pragma once
#include "base/Call.h"
#include "state/Profile.h"

#include <cstdint>
#include <string>

struct Session;
struct World;

// One request to the page "play". `Player` is a copy, which is stored only if the request is not refused.
struct Request {
    World& Game;
    const Session& Sender;
    const ::Call& Call;
    Profile& Player;
    std::int64_t Now = 0;

    std::string Text(const std::string& key) const { return Call.Text(key); }
    int Int(const std::string& key) const { return Call.Int(key); }

    // Whether the price is the one that the client has shown ("c"), or the client has not sent one.
    bool HasSeen(std::int64_t price) const { return !Call.Has("c") || Int("c") == price; }
    void PayGems(int price) const {
        if (!HasSeen(price)) throw Refusal("PRICE", "The price is now " + std::to_string(price) + " gems.");
        Player.AddMoney("gems", -price);
    }
};
