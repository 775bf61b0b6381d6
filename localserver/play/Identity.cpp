#include "play/Identity.h"

#include "accounts/Accounts.h"
#include "base/Names.h"
#include "battle/story/LevelID.h"
#include "battle/told/Occasion.h"
#include "play/Campaign.h"
#include "play/Claims.h"
#include "play/Request.h"
#include "play/Rewards.h"
#include "play/World.h"

#include <utility>

namespace {

// Notes which areas, levels and challenges have given their rewards: most of these come only once, even if
// the story begins anew.
void NotePaid(const Areas& areas, Profile& player) {
    Notes& notes = player.Notes;
    for (const auto& [area, own] : player.Areas) {
        const std::string name = std::to_string(area);
        if (own.IsDone) notes.Explored.insert(name);
        for (const std::string& challenge : own.ChallengesMet) notes.Explored.insert(name + "." + challenge);
        const int won = own.IsDone ? areas.Find(area).Levels : own.LevelsWon();
        for (int number = 1; number <= won; ++number)
            if (const std::string level = LevelID(area, number).Name();
                !notes.UnwonLevels.contains(level) && !notes.SkippedLevels.contains(level))
                notes.Explored.insert(level);
    }
}

}  // namespace

namespace Identity {

Json Rename(Request& request) {
    Profile& player = request.Player;
    Accounts& accounts = *request.Game.Accounts;
    Account& account = *accounts.Find(player.UserID);
    if (Names::Tidy(request.Text("name")) == account.Name)
        throw Refusal("NAME", "This is your name already.");
    request.PayGems(Campaign::GemsOfNewName(player));
    ++player.Notes.Renamed;
    accounts.Rename(account, request.Text("name"));
    return {{"nameChangeOK", 1}, {"uname", account.Name}};
}

Json ResetStory(Request& request) {
    Profile& player = request.Player;
    if (!player.Battle.IsNull() && Occasion::Of(player.Battle).Defender == 0) Claims::Close(request);
    NotePaid(*request.Game.Areas, player);
    player.Spoils.Lesson = {};
    player.Areas.clear();
    player.Notes.Story.clear();
    player.Notes.SkippedLevels.clear();
    player.Notes.UnwonLevels.clear();
    player.Notes.Area = 0;
    Rewards::TakeBackStory(request);
    player.HasNews = true;
    return {{"resetStoryOK", 1}};
}

}  // namespace Identity
