#pragma once
#include "engine/data/Json.h"
#include "house/Traveller.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <set>
#include <string>
#include <vector>

// A player who can afford every order, and a comparison of his client's data with the server's.
class Customer : public Traveller {
  public:
    using Traveller::Traveller;

    void SignUp() {
        Do("wait MessageBoxInput 60; skip 1; tap MessageBoxInput/Panel/Consent/Box");
        Do("tap MessageBoxInput/Panel/Buttons/ButtonOK; wait PanelReady/Content 60; skip 2; quit");
        EXPECT_EQ(Client->End(), 0);
        Server.Control(
            "profile",
            R"({"uid":1000,"gold":6000,"gems":300,"notes":{"battles":1,"login":{"streak":1,"day":)" +
                Server.Today() + R"(}},
            "gifts":{"1":{"text":"Yours","at":0,"list":[{"t":"gold","v":50}]}},
            "heroes":{"11":{"level":4,"xp":0},"12":{"level":4,"xp":0},"13":{"level":4,"xp":0}},
            "decks":{"1":{"name":"First Company","heroes":[11,12,13],"worn":[[0,0,0],[0,0,0],[0,0,0]],
                          "cards":{"111":4},"valid":1}}})");
        StartClient();
        Do("wait PanelReady/Content 60; skip 3");
    }
    engine::Json Profile() const { return engine::Json::Parse(Server.Control("profile", R"({"uid":1000})")); }
    engine::Json Journal() const { return engine::Json::Parse(Server.Control("journal", "{}")); }
    // Lets time pass for the client and the server.
    void Pass(double seconds) {
        _ahead += seconds;
        Do("skip " + std::to_string(seconds));
        const int whole = static_cast<int>(_ahead);
        if (whole > 0) Server.Control("clock", R"({"seconds":)" + std::to_string(whole) + "}");
        _ahead -= whole;
    }
    bool Within(double seconds, const std::function<bool()>& condition) {
        for (; seconds > 0; seconds -= 0.1) {
            if (condition()) return true;
            Pass(0.1);
        }
        return condition();
    }

    // ---- what differs between the client and the server ----
    std::string Difference() {
        const engine::Json own = engine::Json::Parse(Ask("books").substr(3)), profile = Profile();
        std::string found;
        const auto compare = [&](const std::string& what, const engine::Json& here,
                                 const engine::Json& there) {
            if (here.TextOr("0") != there.TextOr("0"))
                found += what + ": " + here.TextOr("0") + " here, " + there.TextOr("0") + " there; ";
        };
        for (const char* money : {"gold", "gems", "goldw"}) compare(money, own[money], profile[money]);
        for (const auto& [id, copies] : profile["cards"].Members())
            compare(std::string(id), own["cards"][id], copies[0]);
        for (const auto& [id, deck] : profile["decks"].Members())
            compare("deck", own["decks"][id]["name"], deck["name"]);
        return found;
    }
    // Lists the units that have life left in the server's battle, and are missing in the client's battle or
    // have another tile or another amount of life there. Empty if there are none.
    std::string BoardDifference() {
        const std::string board = " " + Ask("board").substr(4);
        std::string found;
        for (const engine::Json& unit : Profile()["battle"]["battle"]["units"].Elements()) {
            const std::string here = " " + unit["n"][0].TextOr("") + ":" + unit["at"].TextOr("") + "/" +
                                     unit["n"][5].TextOr("") + " ";
            if (unit["n"][5].Int() > 0 && board.find(here) == std::string::npos) found += here;
        }
        return found.empty() ? "" : found + "there, " + board + "here";
    }

    struct Order {
        std::string Name{}, Request{};  // Request: the value "a" of the request that carries the order
        std::string Way{}, Taps{};
        std::string Screen{};  // the screen on which the player is afterwards
        bool IsPaid = false;
        double Seconds = 5;  // within which client and server agree again
    };
    // An order of each kind outside of battles. Each way begins where the last order has left the player.
    static std::vector<Order> OrdersInTheMenu() {
        const std::string back = "tap ButtonBack; skip 2";
        return {
            {"purchase", "store", "tap ButtonShop/Button; skip 2; tap TabGold; skip 1",
             "tap 325 458; skip 1; tap 325 458", "ShopGold", true},
            {"pack", "store", "skip 1", "tap 404 208; skip 1; tap 404 208", "ShopGold", true},
            {"workshop", "crafting",
             back +
                 "; tap ButtonWorkshop/Button; skip 2; tap ButtonCraft; skip 1; tap ButtonAbilities; skip 2;"
                 "tap Cards/CR: 0; skip 2",
             "tap Slot1/Result/ResultCard/ResultCard", "CraftCards", true},
            {"deck", "deck",
             back + ";" + back +
                 "; tap ButtonDecks/Button; skip 2; tap DeckSelectItem/Content/Back; skip 2;"
                 "tap MessageBoxInfo/Panel/ButtonOK; skip 1;"
                 "tap ButtonName; skip 1; tap MessageBoxInput/Panel/Input; key LeftControl+A; type Lanterns;"
                 "tap MessageBoxInput/Panel/Buttons/ButtonOK; skip 1",
             "tap ButtonBack", "PanelDeckManagerSelect"},
            {"claim", "claim", back + "; tap ButtonRewards/Button; skip 2",
             "tap ListItemReward/Content/Cards/GUICard", "PanelRewards", true},
            {"letter", "messages",
             back + "; tap ButtonChat; skip 1; tap Rows/CR: 0/Who; skip 2; tap ButtonMessage; skip 1;"
                    "tap ModalUserMessageBox/Panel/Letter; type Well fought",
             "tap ModalUserMessageBox/Panel/ButtonSend", "PanelReady"}};
    }
    void GoThere(const Order& order) {
        if (order.Way.empty()) return;
        Do(order.Way);
        _ahead += 8;  // roughly the seconds that the commands of `Way` skip
        Pass(0.1);
    }
    size_t Sent(const std::string& request) const {
        size_t sent = 0;
        for (const engine::Json& entry : Journal()["requests"].Elements())
            sent += entry["a"].View() == request;
        return sent;
    }
    void ReachOwnTurn() {
        for (int i = 0; i < 60 && Ask("tap ButtonNextHero") != "ok"; ++i) {
            Ask("tap PanelInGame/Content/ModalScreen");
            Ask("tap MessageBoxInfo/Panel/ButtonOK");  // closes a help box
            Do("skip 1");
        }
        Do("skip 1");
    }
    void EnterBattle() {
        Do("tap ButtonPlay; skip 3");
        Ask("tap MessageBox/Panel/Buttons/ButtonCancel");  // closes a message on the map
        for (int i = 0; i < 20 && Ask("screen") != "ok PanelInGame"; ++i) {
            for (const char* next : {"Area: The Toll Road (6)", "ButtonEnter", "DeckSelector/DeckSelectItem"})
                Ask(std::string("tap ") + next);
            Do("skip 2");
        }
        ReachOwnTurn();
    }
    // Turns over and takes the cards of a pack that has come.
    void EmptyPack() {
        for (int x = 200; x < 1100; x += 80) Ask("tap " + std::to_string(x) + " 380");
        Do("skip 2");
        Ask("tap ButtonCardsDone");
        Do("skip 1");
    }

  private:
    double _ahead = 0;  // seconds by which the client's clock is ahead of the server's
};
