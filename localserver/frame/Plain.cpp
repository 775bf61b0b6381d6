#include "frame/Plain.h"

#include "base/Call.h"
#include "base/Json.h"
#include "base/Site.h"
#include "frame/Least.h"

#include <algorithm>
#include <set>
#include <sstream>
#include <string>
#include <string_view>
#include <utility>

namespace {

// Keys that clients send only to this server. An exception is "c" in the request "crafting": all servers know
// this price of finishing a work early.
const std::set<std::string> Told{"c", "filling", "heard", "msgBefore", "ofClan", "st"};
// These keys say what the player has received and seen. A plain server assumes that he has received and seen
// everything, so that each message is sent only once.
const std::set<std::string> Heard{"msid", "seen"};
constexpr const char* Everything = "2147483647";

const std::set<std::string> Codes{"RESYNC", "CLIENTVERSION", "IAP"};
// Modifiers of cards that only this server knows.
const std::set<std::string> Mods{"use", "st", "off", "pierce", "room"};
// Keys that are removed at any place in a reply: of the store, battles, stories, areas, clans and the chat.
const std::set<std::string> Anywhere{"asks", "filling", "had", "idle", "leads", "spent", "unranked"};

constexpr int FieldOfMods = 17, FieldsOfCard = 31;

bool IsCard(std::string_view text) {
    return std::ranges::count(text, '|') + 1 >= FieldsOfCard && text[0] >= '0' && text[0] <= '9';
}

std::string WithoutMods(const std::string& card) {
    std::string plain;
    std::istringstream fields(card);
    int number = 0;
    for (std::string field; std::getline(fields, field, '|'); ++number) {
        if (number > 0) plain += '|';
        if (number != FieldOfMods) {
            plain += field;
            continue;
        }
        std::istringstream mods(field);
        bool isFirst = true;
        for (std::string mod; std::getline(mods, mod, ';');)
            if (!Mods.contains(mod.substr(0, mod.find('='))))
                plain += (std::exchange(isFirst, false) ? "" : ";") + mod;
    }
    return card.ends_with('|') ? plain + '|' : plain;
}

// Removes, at any depth, the JSON keys and the modifiers of cards that only this server knows.
Json WithPlainCards(const Json& value) {
    if (value.IsList()) {
        Json::Items items;
        for (const Json& item : value.AsItems()) items.push_back(WithPlainCards(item));
        return items;
    }
    if (value.IsObject()) {
        Json object = Json::Object();
        for (const auto& [key, member] : value.AsMembers())
            if (!Anywhere.contains(key)) object[key] = WithPlainCards(member);
        return object;
    }
    Json plain = value;
    value.Visit([&](const auto& held) {
        if constexpr (std::is_same_v<std::decay_t<decltype(held)>, std::string>)
            if (IsCard(held)) plain = WithoutMods(held);
    });
    return plain;
}

class PlainChat : public Socket {
  public:
    explicit PlainChat(std::shared_ptr<Socket> socket) : _socket(std::move(socket)) {}
    void Send(std::string text) override {
        Json frame = WithPlainCards(Json::Parse(text));
        // Only this server sends earlier messages in a frame of type "r". Clients must read them from a frame
        // of any type.
        if (std::as_const(frame)["t"].Text() == "r") frame["t"] = "msgs";
        _socket->Send(frame.Print());
    }
    void Close() override { _socket->Close(); }

  private:
    std::shared_ptr<Socket> _socket;
};

}  // namespace

namespace Plain {

void Understand(Call& call) {
    const bool isPriceKnown = call.Text("a") == "crafting";
    std::erase_if(call.Values, [&](const auto& value) {
        return Told.contains(value.first) && !(isPriceKnown && value.first == "c");
    });
    for (const std::string& key : Heard) call.Values[key] = Everything;
    if (call.Has("netID")) call.Values["netID"] = std::to_string(call.Int("netID"));
}

Json Say(const Call& call, const Json& reply) {
    Json said = WithPlainCards(reply);
    // Other servers don't know the code BEHIND. RESYNC makes the client load the whole game anew.
    if (reply["error"].Text() == "BEHIND") return {{"error", "RESYNC"}, {"errortext", reply["errortext"]}};
    for (const char* key : {"behind", "news"}) said.Remove(key);
    if (said.Has("error") && !Codes.contains(reply["error"].Text())) said["error"] = "1";
    if (call.Page == "register") said.Remove("email");
    if (said.Has("error")) said.Remove("st");
    for (const char* rule : {"mana_max", "wounded_rest", "one_battle"}) said.Remove(rule);
    for (const auto& [card, time] : reply["campaign"]["wDC"]["cs"].AsMembers())
        said["campaign"]["wDC"]["cs"][card].Remove("again");
    if (said.Has("msgs")) said["msgs"] = Json::List();
    for (Json message : reply["msgs"].AsItems()) {
        message.Remove("id");
        said["msgs"].Add(std::move(message));
    }
    return Least::WithoutDefaults(said);
}

std::shared_ptr<Socket> ChatBehind(std::shared_ptr<Socket> socket) {
    return std::make_shared<PlainChat>(std::move(socket));
}

}  // namespace Plain
