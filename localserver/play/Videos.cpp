#include "play/Videos.h"

#include "base/Secrets.h"
#include "frame/World.h"
#include "play/Claims.h"
#include "play/Request.h"

#include <algorithm>
#include <utility>

namespace {

constexpr std::int64_t SecondsBetweenVideos = std::int64_t{4} * 3600;
constexpr int Gems = 2;
constexpr const char* ForGems = "std";
constexpr const char* ForCard = "rwc";

Json Begin(Request& request) {
    const std::string slot = request.Text("slot");
    Json& note = request.Player.Notes.Video;
    const Json card = Claims::LockedCard(request.Player, request.Int("gid"));
    const bool isOpen =
        slot == ForCard ? !card.IsNull() : slot == ForGems && note["next"].Int() <= request.Now;
    note.Merge({{"id", isOpen ? RandomHex(8) : "0"}, {"slot", slot}, {"battle", request.Int("gid")}});
    note["card"] = card;
    Json reply{{"rewardVid", note["id"]}, {"slot", slot}};
    if (!isOpen) reply["ads"] = Videos::Section(request);  // he has watched it elsewhere
    return reply;
}

void Reward(Request& request) {
    Json& note = request.Player.Notes.Video;
    if (note["id"].Text().size() < 2 || note["id"].Text() != request.Text("aid"))
        throw Refusal("ADS", "This video has been rewarded already.");
    const Json seen = note;
    if (seen["slot"].Text() == ForGems) {
        note = {{"next", request.Now + SecondsBetweenVideos}};
        return request.Player.AddMoney("gems", Gems);
    }
    note = {{"next", seen["next"]}};
    // He may have left the battle since.
    const int battle = int(seen["battle"].Int());
    if (!Claims::OpenCard(request, battle) && !Claims::IsOpen(request.Player, battle) && seen.Has("card"))
        request.Game.Campaign.Give(request.Player, seen["card"]);
}

}  // namespace

namespace Videos {

Json Section(const Request& request) {
    const std::int64_t next = std::as_const(request.Player.Notes.Video)["next"].Int();
    const std::int64_t left = std::max<std::int64_t>(next - request.Now, 0);
    Json slots = left > 0 ? Json::List() : Json::List({ForGems});
    const Json& battle = std::as_const(request.Player.Spoils)["battle"];
    if (!Claims::LockedCard(request.Player, int(battle.Int())).IsNull()) slots.Add(ForCard);
    return {{"nts", left > 0 ? left : SecondsBetweenVideos}, {"slots", slots}};
}

Json Answer(Request& request) {
    const std::string type = request.Text("type");
    if (type == "reqShowVid") return Begin(request);
    if (type == "complVid") Reward(request);
    return {{"ads", Section(request)}};
}

}  // namespace Videos
