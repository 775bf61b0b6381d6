/*
 * Gives a test a player whose chat is open. Tell() speaks over the socket, while Say() and Clan()
 * are ordinary requests; what the server sends over the socket collects in the Ear, in the order
 * of arrival.
 */
#pragma once
#include "Player.h"

#include <algorithm>

// Stores what the server sends over the socket.
class Ear : public Socket {
  public:
    void Send(std::string text) override { Heard.push_back(Json::Parse(text)); }
    void Close() override { IsClosed = true; }
    Json Last() const { return Heard.empty() ? Json() : Heard.back(); }
    // The data of the last notice of a kind, such as "clan"; null without one.
    Json Notice(const std::string& kind) const {
        const auto notice = std::find_if(Heard.rbegin(), Heard.rend(),
                                         [&](const Json& frame) { return frame["dt"].Text() == kind; });
        return notice == Heard.rend() ? Json() : (*notice)["data"];
    }
    std::vector<Json> Heard{};
    bool IsClosed = false;
};

// A player with an open chat.
struct Guest {
    Guest(std::unique_ptr<Server>& server, const std::string& name)
        : Who(server, name + "'s phone"), Running(server) {
        Who.SignUp(name);
        Open();
    }
    // The old conversation ends before the new one begins, and the new Ear has heard nothing yet.
    void Open() {
        Line.reset();
        Hears = std::make_shared<Ear>();
        const std::string query = "u=" + Who.UserID + "&t=1";
        // The hash covers the query so far and the player's key, so h comes last, and SignUp() has
        // to come before.
        Line = Running->Open({"GET", "/chat", query + "&h=" + Md5(query + Who.Key), "", ""}, Hears);
    }
    void Tell(const Json& frame) { Line->Receive(frame.Print()); }
    Json Say(const std::string& text, const std::string& channel = "P") {
        return Who.Play("chat", {{"do", "send"}, {"channel", channel}, {"text", text}});
    }
    Json Clan(const std::string& type, Values values = {}) {
        values.insert(values.begin(), {"type", type});
        return Who.Play("clan", values);
    }

    Player Who;
    // A reference to the owner's pointer, so the guest finds the new server after a restart.
    std::unique_ptr<Server>& Running;
    std::shared_ptr<Ear> Hears{};
    std::unique_ptr<Conversation> Line{};
};
