/*
 * Brings the profile up to date after a passed level and tells what that has changed: the share of
 * the area that is done, or its completion with the areas it opens. After compares the state
 * before with the state afterwards, so it must read the open areas, the completion and the
 * challenge before it overwrites them.
 */
#include "play/Progress.h"

#include "battle/story/LevelID.h"
#include "battle/story/Levels.h"
#include "battle/told/Fight.h"
#include "play/Areas.h"
#include "play/Campaign.h"
#include "play/Request.h"
#include "play/Veterans.h"
#include "play/World.h"

#include <utility>

// An empty or unknown challenge is never kept.
bool Progress::KeepsTo(const std::string& challenge, const Fight& fight, const Veterans& veterans) {
    if (challenge == "swift") return fight.Now().Round() <= Occasion::SwiftRounds;
    if (challenge == "unhurt") return veterans.AllStand();
    return challenge == "alone" && veterans.Size() == 1;
}

bool Progress::HadWon(const Profile& player, int area, int level) {
    const std::string name = LevelID(area, level).Name();
    const auto own = player.Areas.find(area);
    // In a completed area each level counts as won, except those in UnwonLevels, which the player
    // had only skipped.
    const bool isAgain = own != player.Areas.end() && own->second.IsDone;
    return player.Notes.Explored.contains(name) || (isAgain && !player.Notes.UnwonLevels.contains(name));
}

Progress Progress::After(Request& request, const Fight& fight, const Veterans& veterans) {
    const Campaign& campaign = *request.Game.Campaign;
    Profile& player = request.Player;
    const Areas& areas = *request.Game.Areas;
    const Area& place = areas.Find(fight.Where().Area);
    const int area = fight.Where().Area, levels = place.Levels;
    // Taken before the area is marked as done, so that the loop at the end can tell which areas
    // are new.
    const std::set<int> openBefore = areas.OpenTo(player);
    AreaProgress& own = player.Areas[area];
    player.ChangedAreas.insert(area);
    // The levels that the player skips count, too.
    own.Won = Areas::LevelAfter(player, area, fight.Where().Level) - 1;
    const bool isAgain = own.IsDone;
    // A skipped level that is now behind the player loses its note. In the first pass through the
    // area it becomes an unwon level, so that a later victory there still counts as the first.
    for (int passed = 1; passed <= own.LevelsWon(); ++passed)
        if (const std::string level = LevelID(area, passed).Name();
            player.Notes.SkippedLevels.erase(level) == 1 && !isAgain)
            player.Notes.UnwonLevels.insert(level);

    Progress progress;
    // A copy, because the challenge may be cleared below while its name is still needed.
    const std::string mode = own.Challenge;
    const bool isKept = KeepsTo(mode, fight, veterans);
    if (!mode.empty() && !isKept) progress.Challenge = Ending::Lost;
    if (!isKept) own.Challenge.clear();
    progress.IsAgain = isAgain;
    // When the area is played again, erasing the level from UnwonLevels makes its first real
    // victory count as new just once.
    progress.HasWon =
        isAgain && player.Notes.UnwonLevels.erase(LevelID(area, fight.Where().Level).Name()) == 0;
    progress.IsComplete = own.LevelsWon() >= levels;
    if (!progress.IsComplete) {
        // Percent, rounded down: 3 of 8 levels give 37.
        progress.Told["areaCpl"][std::to_string(area)] = own.LevelsWon() * 100 / levels;
        return progress;
    }
    own.IsDone = true;
    own.End.clear();
    // If several ends are in the story notes, the last one listed stays. This has to come before
    // the notes are erased.
    for (const auto& [end, text] : place.Authored["ends"].AsMembers())
        if (player.Notes.Story.contains(end)) own.End = end;
    // The player's answers are forgotten, so that he is asked again when he plays the area anew.
    for (const std::string& note : request.Game.Levels->NotesOf(area)) player.Notes.Story.erase(note);
    // The insertion succeeds only the first time, so meeting the same challenge again leaves the
    // ending at None.
    if (isKept && own.ChallengesMet.insert(mode).second) progress.Challenge = Ending::Met;
    progress.Told["completedAreaFull"] = campaign.Area(player, place, request.Now);
    for (const int open : areas.OpenTo(player)) {
        if (openBefore.contains(open)) continue;
        player.ChangedAreas.insert(open);
        progress.Told["newAreas"].Add(campaign.Area(player, areas.Find(open), request.Now));
    }
    return progress;
}
