/*
 * Two rewards can be earned by watching a video: gems, with a pause in between, and the locked
 * card of a battle. Begin stores a video with a random ID in the player's notes, and Pay accepts
 * that ID once and gives the reward. Each kind has its own record, so one video of each can be
 * under way. Answers carry Section, except when a video has just begun.
 */
#include "play/Videos.h"

#include "base/Secrets.h"
#include "play/Claims.h"
#include "play/Request.h"
#include "play/Rewards.h"
#include "play/World.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace {

constexpr std::int64_t SecondsBetweenVideos = std::int64_t{4} * 3600;
constexpr int Gems = 2;
constexpr const char* ForGems = "std";
constexpr const char* ForCard = "rwc";

Json Begin(Request& request) {
    const std::string slot = request.Text("slot");
    VideoRecord& videos = request.Player.Notes.Video;
    const Json card = Claims::LockedCard(request.Player, request.Int("gid"));
    const bool isOpen = slot == ForCard ? !card.IsNull() : slot == ForGems && videos.Next <= request.Now;
    // The video is no longer offered. For example, the player has watched it on another device.
    if (!isOpen) return {{"rewardVid", "0"}, {"slot", slot}, {"ads", Videos::Section(request)}};
    // An earlier video of the same kind is replaced, so its ID can no longer be paid.
    WatchedVideo& video = (slot == ForCard ? videos.ForCard : videos.ForGems).emplace();
    video.ID = RandomHex(8);
    video.Battle = request.Int("gid");
    video.Card = card;
    return {{"rewardVid", video.ID}, {"slot", slot}};
}

void Pay(Request& request) {
    VideoRecord& videos = request.Player.Notes.Video;
    // Empties the record when the ID matches, so the same ID cannot be paid twice.
    const auto take = [&](std::optional<WatchedVideo>& video) {
        return video && video->ID == request.Text("aid") ? std::exchange(video, {}) : std::nullopt;
    };
    if (take(videos.ForGems)) {
        videos.Next = request.Now + SecondsBetweenVideos;
        return request.Player.AddMoney("gems", Gems);
    }
    const auto seen = take(videos.ForCard);
    if (!seen) throw Refusal("ADS", "This video has been rewarded already.");
    // If the player has begun another battle since, the card is known only from the video's record.
    if (!Claims::OpenCard(request, seen->Battle) && !Claims::AreOf(request.Player, seen->Battle) &&
        !seen->Card.IsNull())
        Rewards::Give(request, seen->Card);
}

}  // namespace

namespace Videos {

void NoteOpened(Profile& player, int battle) {
    auto& video = player.Notes.Video.ForCard;
    // Only the card is cleared. The ID stays, so Pay still accepts the video instead of refusing
    // it.
    if (video && video->Battle == battle) video->Card = {};
}

Json Section(const Request& request) {
    const std::int64_t left = std::max<std::int64_t>(request.Player.Notes.Video.Next - request.Now, 0);
    Json slots = left > 0 ? Json::List() : Json::List({ForGems});
    if (!request.Player.Spoils.LockedCard.IsNull()) slots.Add(ForCard);
    // With 100 seconds left, "nts" is 100; once the gems are on offer, it is the full pause of
    // 14400.
    return {{"nts", left > 0 ? left : SecondsBetweenVideos}, {"slots", slots}};
}

Json Answer(Request& request) {
    const std::string type = request.Text("type");
    if (type == "reqShowVid") return Begin(request);
    if (type == "complVid") Pay(request);
    return {{"ads", Section(request)}};
}

}  // namespace Videos
