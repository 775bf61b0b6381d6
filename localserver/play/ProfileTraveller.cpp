/*
 * Connects a running battle with the player's profile. Questions are answered from the request's
 * profile, and costs, rewards and notes are written to it at once or passed on to the modules that
 * know their rules. The fight is only read: its occasion tells the level, the deck, the challenge
 * and whether this is a test.
 */
#include "play/ProfileTraveller.h"

#include "battle/story/LevelID.h"
#include "battle/told/Fight.h"
#include "people/Support.h"
#include "play/Areas.h"
#include "play/Campaign.h"
#include "play/Claims.h"
#include "play/Progress.h"
#include "play/Request.h"
#include "play/Rewards.h"
#include "play/Veterans.h"
#include "play/World.h"

// Chooses the purse as Profile::AddMoney does, with gold for any other kind, so that the amount
// shown here is the one Pay takes from.
int ProfileTraveller::Money(const std::string& kind) const {
    const Profile& player = _request.Player;
    return kind == "gems" ? player.Gems : kind == "goldw" ? player.WarTokens : player.Gold;
}

int ProfileTraveller::CountOf(int card) const { return _request.Player.CountOf(card); }

bool ProfileTraveller::Remembers(const std::string& note) const {
    return _request.Player.Notes.Story.contains(note);
}

Json ProfileTraveller::Changes() const {
    return _request.Game.Campaign->Changes(_request.Player, _request.Now);
}

// The amount is positive here and is negated for AddMoney, which refuses when the purse does not
// hold enough.
void ProfileTraveller::Pay(const std::string& kind, int amount) { _request.Player.AddMoney(kind, -amount); }

// A test uses up no cards.
void ProfileTraveller::TakeCards(int card, int number) {
    if (!_fight.Where().IsTest) _request.Player.AddCards(card, -number);
}

// Each reward is noted under the level and its card right after it is given; HasBeenGiven looks
// for the same mark. What a pack held is not passed back to the caller.
void ProfileTraveller::Give(const Json& rewards) {
    for (const Json& reward : rewards.AsItems()) {
        Rewards::Give(_request, reward);
        Rewards::NoteGiven(_request.Player, _fight.Where(), reward);
    }
}

bool ProfileTraveller::HasBeenGiven(const Json& reward) const {
    return Rewards::HasBeenGiven(_request, _fight.Where(), reward);
}

void ProfileTraveller::Remember(const std::string& note) { _request.Player.Notes.Story.insert(note); }

void ProfileTraveller::Forget(const std::string& note) { _request.Player.Notes.Story.erase(note); }

// Creates the area's progress when the player has none yet.
void ProfileTraveller::OpenArea(int area) {
    _request.Player.Areas[area].IsOpen = true;
    _request.Player.ChangedAreas.insert(area);
}

bool ProfileTraveller::CanSkip(const std::string& level) const {
    return _request.Game.Areas->LiesAhead(_request.Player, level);
}

// Only notes the skip. Progress::After later counts the level as passed and removes the note.
void ProfileTraveller::SkipLevel(const std::string& level) {
    _request.Player.Notes.SkippedLevels.insert(level);
    _request.Player.ChangedAreas.insert(LevelID(level).Area);
}

bool ProfileTraveller::HasHelpers() const {
    return !_fight.Where().IsTest && Support::HasHelpers(_request, _fight.Where().Deck);
}

bool ProfileTraveller::CanHelp(int member) const {
    return Support::CanHelp(_request, member, _fight.Where().Deck);
}

Json ProfileTraveller::TakeHelp(int member) { return Support::Take(_request, member); }

// Judged by the state of the fight at the moment of the call. A battle without a challenge cannot
// lose one, although KeepsTo returns false for an empty name.
bool ProfileTraveller::HasLostChallenge() const {
    const std::string& challenge = _fight.Where().Challenge;
    return !challenge.empty() && !Progress::KeepsTo(challenge, _fight, Veterans(_request, _fight));
}

Json ProfileTraveller::Settle(Outcome outcome, const Json& rewards) {
    return Claims::Settle(_request, _fight, outcome, rewards);
}
