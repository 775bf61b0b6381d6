#include "play/Videos.h"

#include "base/Secrets.h"
#include "play/Campaign.h"
#include "play/Claims.h"
#include "play/Request.h"
#include "play/World.h"

#include <algorithm>
#include <utility>

namespace {

constexpr std::int64_t SecondsBetweenVideos = std::int64_t{4} * 3600;
constexpr int Gems = 2;
constexpr const char* ForGems = "std";
constexpr const char* ForCard = "rwc";

// What is being watched, by its slot; and when the next one for gems is due, "next".
Json& NotesOf(Profile& player) {
    Json& notes = player.Notes.Video;
    if (const Json before = notes; before.Has("slot")) {  // older servers have kept one for all slots
        notes = {{"next", before["next"]}};
        if (before["id"].Text().size() > 1)  // "0": refused
            notes[before["slot"].Text()] = {
                {"id", before["id"]}, {"battle", before["battle"]}, {"card", before["card"]}};
    }
    return notes;
}

Json Begin(Request& request) {
    const std::string slot = request.Text("slot");
    Json& notes = NotesOf(request.Player);
    const Json card = Claims::LockedCard(request.Player, request.Int("gid"));
    const bool isOpen =
        slot == ForCard ? !card.IsNull() : slot == ForGems && notes["next"].Int() <= request.Now;
    // The player has watched it elsewhere.
    if (!isOpen) return {{"rewardVid", "0"}, {"slot", slot}, {"ads", Videos::Section(request)}};
    notes[slot] = {{"id", RandomHex(8)}, {"battle", request.Int("gid")}, {"card", card}};
    return {{"rewardVid", notes[slot]["id"]}, {"slot", slot}};
}

void Reward(Request& request) {
    Json& notes = NotesOf(request.Player);
    const auto take = [&](const char* slot) {
        const Json seen = std::as_const(notes)[slot];
        if (seen.IsNull() || seen["id"].Text() != request.Text("aid")) return Json();
        notes.Remove(slot);
        return seen;
    };
    if (!take(ForGems).IsNull()) {
        notes["next"] = request.Now + SecondsBetweenVideos;
        return request.Player.AddMoney("gems", Gems);
    }
    const Json seen = take(ForCard);
    if (seen.IsNull()) throw Refusal("ADS", "This video has been rewarded already.");
    // The player may have left the battle since.
    const int battle = int(seen["battle"].Int());
    if (!Claims::OpenCard(request, battle) && !Claims::AreOf(request.Player, battle) &&
        !seen["card"].IsNull())
        request.Game.Campaign->Give(request.Player, seen["card"]);
}

}  // namespace

namespace Videos {

void NoteOpened(Profile& player, int battle) {
    Json& notes = NotesOf(player);
    if (notes.Has(ForCard) && notes[ForCard]["battle"].Int() == battle) notes[ForCard].Remove("card");
}

Json Section(const Request& request) {
    const std::int64_t next = std::as_const(request.Player.Notes.Video)["next"].Int();
    const std::int64_t left = std::max<std::int64_t>(next - request.Now, 0);
    Json slots = left > 0 ? Json::List() : Json::List({ForGems});
    if (!request.Player.Spoils.LockedCard.IsNull()) slots.Add(ForCard);
    return {{"nts", left > 0 ? left : SecondsBetweenVideos}, {"slots", slots}};
}

Json Answer(Request& request) {
    const std::string type = request.Text("type");
    if (type == "reqShowVid") return Begin(request);
    if (type == "complVid") Reward(request);
    return {{"ads", Section(request)}};
}

}  // namespace Videos
