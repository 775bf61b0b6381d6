/*
 * Starts battles, carries out the player's orders and answers in them, and closes them. Between
 * requests a battle lives as JSON in the profile's Battle: Resume makes a Fight of it, and Keep
 * writes it back or closes it through Claims. Start goes on with a running battle or enters an
 * area and calls Open, while Act turns the client's values into an Order or an Answer for one of
 * the two Do. TryStart turns refusals into a reply and undoes the changes; refusals in Act leave
 * it as exceptions.
 */
#include "play/Battles.h"

#include "accounts/Accounts.h"
#include "base/vault/Vault.h"
#include "battle/cards/CardList.h"
#include "battle/rules/Battle.h"
#include "battle/rules/Rulebook.h"
#include "battle/story/Levels.h"
#include "battle/story/QuestionKind.h"
#include "battle/told/Fight.h"
#include "people/ClanQuest.h"
#include "play/Areas.h"
#include "play/Campaign.h"
#include "play/Claims.h"
#include "play/DeckLessons.h"
#include "play/Decks.h"
#include "play/Journal.h"
#include "play/Parties.h"
#include "play/ProfileTraveller.h"
#include "play/Progress.h"
#include "play/Request.h"
#include "play/Tolls.h"
#include "play/World.h"
#include "state/Profile.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

namespace {

// Whether the request is about the player's present battle, which may have ended but is not closed yet.
bool IsRunning(const Request& request) {
    // Open numbers battles from 1 on, so 0 means none and must not match a gameid of 0.
    const int battle = Occasion::Of(request.Player.Battle).Battle;
    return battle > 0 && battle == request.Int("gameid");
}

// Changes made to this Fight reach the profile only when its Save is stored again, as Keep and
// Return do.
Fight Resume(const Request& request) {
    return {*request.Game.Rulebook, *request.Game.Cards, request.Player.Battle};
}

// Whether the player still has to do something in the battle: give orders, answer a question after its end,
// or claim the rewards of a victory and leave its summary.
bool IsOn(const Request& request, const Fight& fight) {
    // Until claims exist for this battle it is on, whatever its outcome. After that only a victory
    // with open spoils holds the player.
    const bool isSettled = Claims::AreOf(request.Player, fight.Where().Battle);
    return !isSettled || (fight.Ended() == Outcome::Won && request.Player.Spoils.IsOpen());
}

// Also 0 for a battle without a time limit, so callers have to look at ExpiresAt as well.
std::int64_t SecondsLeft(const Request& request, const Fight& fight) {
    return std::max<std::int64_t>(fight.Where().ExpiresAt - request.Now, 0);
}

// The limit itself is already late: with ExpiresAt 1000, a request at 999 has one second left and
// one at 1000 has none. A battle that has ended is never late.
bool IsLate(const Request& request, const Fight& fight) {
    return fight.Where().ExpiresAt > 0 && fight.Ended() == Outcome::None && SecondsLeft(request, fight) == 0;
}

Json LoadOf(const Request& request, const Fight& fight) {
    Json reply = fight.Load();
    // For a running battle with a limit, "xp" carries the seconds left.
    if (fight.Where().ExpiresAt > 0 && fight.Ended() == Outcome::None)
        reply["game"]["xp"] = SecondsLeft(request, fight);
    return reply;
}

// Stores the battle only if the Fight reports a change. Unlike Keep it neither takes a toll nor
// closes anything.
Json Return(Request& request, Fight& fight) {
    if (fight.Return(ProfileTraveller(request, fight))) request.Player.Battle = fight.Save();
    return LoadOf(request, fight);
}

// Has to follow whatever changes the battle. It runs after every order, not only the first, so
// Tolls::Take is called repeatedly during one battle.
void Keep(Request& request, const Fight& fight) {
    const Occasion& where = fight.Where();
    const bool isAsked = fight.Question() && fight.Ended() == Outcome::None;
    // If the battle begins with a question, the toll is taken after it: a player who turns back there pays
    // nothing.
    if (where.Area > 0 && !isAsked && fight.Ended() != Outcome::Left)
        Tolls::Take(request.Player, request.Game.Areas->Find(where.Area), request.Now);
    // A battle that has ended but is not closed is stored, too, so that its last questions can
    // still be answered.
    if (!fight.IsClosed()) {
        request.Player.Battle = fight.Save();
        return;
    }
    // Chosen before Close and stored after it, so that closing can neither influence the choice
    // nor wipe the lesson from the Spoils.
    Json lesson = DeckLessons::Next(request);
    Claims::Close(request);
    if (!lesson.IsNull()) request.Player.Spoils.Lesson = std::move(lesson);
}

// Ends the battle with this outcome. `first`: the first element of "actions", which answers the order.
Json EndNow(Request& request, Fight& fight, Outcome outcome, Json first) {
    ProfileTraveller traveller(request, fight);
    Json actions = Json::List({std::move(first)});
    for (const Json& element : fight.End(outcome, traveller).AsItems()) actions.Add(element);
    // Until here the outcome is only in `fight`; without Keep the next request would resume the
    // battle as if it had not ended.
    Keep(request, fight);
    return {{"actions", actions}};
}

// ---- a new battle -----------------------------------------------------------------------------------------

void UpdateDeck(Request& request) {
    // Cuts the prefix off, so that SaveDeck finds its usual keys: "uddeckID" becomes "deckID".
    // Other values of the request are not passed on.
    constexpr std::string_view Prefix = "ud";
    Call call;
    for (const auto& [key, value] : request.Call.Values)
        if (key.starts_with(Prefix)) call.Values[key.substr(Prefix.size())] = value;
    SaveDeck(request.Player, call, request.Game);
}

// The challenge that the player has chosen for the area; empty without one.
std::string ReadChallenge(const Request& request, const Area& area, const AreaProgress& own) {
    const std::string wanted = request.Text("chl");
    if (wanted.empty()) return wanted;
    const std::vector<std::string> known = area.Challenges();
    if (std::ranges::find(known, wanted) == known.end())
        throw Refusal("Unknown challenge", "This area has no such challenge.");
    // IsDone outlasts a new beginning, as Enter resets only Won and the toll; otherwise no
    // challenge could be chosen after that reset.
    if (!own.IsDone) throw Refusal("Not yet", "Complete the area first to open its challenges.");
    return wanted;
}

// Enters the next level of the area. If the player has completed the area, it begins anew.
Occasion Enter(Request& request) {
    Profile& player = request.Player;
    const Area& area = request.Game.Areas->Find(request.Int("area"));
    Occasion occasion;
    // Checked first: a player without a clan should read that he needs one, not that the area is closed.
    if (area.Is == Area::Kind::Clan) occasion.Stakes = ClanQuest::Enter(request, area);
    if (!request.Game.Areas->OpenTo(player).contains(area.ID))
        throw Refusal("Unknown road", "This area is not open to you yet.");
    // Creates the progress of an area that the player enters for the first time; Won is then still
    // unset.
    AreaProgress& own = player.Areas[area.ID];
    // With 5 of 5 levels won the area starts again from 0; with 3 of 5 it goes on.
    if (!own.Won || *own.Won >= area.Levels) {
        own.Won = 0;
        own.HasPaidToll = false;
    }
    // Holds until the first victory, so a player who lost the first battle can choose the
    // challenge again.
    if (own.Won == 0) {
        own.Challenge = ReadChallenge(request, area, own);
        Tolls::Ask(player, area, request.Now);
    } else if (!request.Call.Has("fromGameID") && !request.Call.Has("chl")) {
        own.Challenge.clear();  // he comes from the map, where he has not chosen the challenge again
    }
    player.ChangedAreas.insert(area.ID);
    // Areas::NextOf starts from this area when it looks for the next battle.
    player.Notes.Area = area.ID;

    occasion.Area = area.ID;
    // Needs the reset of Won above, which makes a completed area start from its first level that
    // is not skipped.
    occasion.Level = Areas::NextLevel(player, area);
    occasion.Challenge = own.Challenge;
    occasion.OpponentName = area.Authored["name"].Text();
    occasion.MayRise = !area.IsFirst();
    return occasion;
}

// Each step makes a changed copy, and the authored level stays as it is for others. A challenge
// without an entry in the rules adds no difficulty.
Level AsHeMeetsIt(const Request& request, const Level& authored, const Occasion& where) {
    Level level = request.Player.Notes.Wins > 0 ? authored.ForVeterans() : authored;
    if (Progress::HadWon(request.Player, where.Area, where.Level)) level = level.WithoutLessons();
    for (const Json& known : request.Game.Rules["challlenge"]["types"].AsItems())
        if (known["ID"].Text() == where.Challenge) return level.Harder(int(known["l"].Int()));
    return level;
}

Json Begin(Request& request) {
    Profile& player = request.Player;
    // The player comes from the summary of his last battle: the battle is closed now if the request that
    // closes it was lost.
    const int from = request.Int("fromGameID");
    // Spoils with something unclaimed are not closed here; GoOn or LeaveLast deals with them.
    if (Claims::AreOf(player, from) && player.Spoils.IsOpen() && !player.Spoils.Unclaimed)
        Claims::Close(request);
    // Only the area is set, so a raid or a test does not count as the same place.
    Occasion there;
    there.Area = request.Int("area");
    // Asking twice for the same area leads back to the running battle instead of beginning a
    // second one.
    if (Json running = Battles::GoOn(request, there); !running.IsNull()) return running;
    // Refuses while another battle is unfinished, before the deck or the area's progress is
    // touched.
    Battles::LeaveLast(request);
    const bool hasNewDeck = request.Int("updateDeck") == 1;
    // Saved before Open, which checks this deck and builds the party from it.
    if (hasNewDeck) UpdateDeck(request);
    Occasion occasion = Enter(request);
    const Level* level = request.Game.Levels->Find(occasion.Area, occasion.Level);
    // Enter has already changed the progress by now; TryStart takes that back.
    if (!level) throw Refusal("The road is closed", "This area cannot be played yet.");
    // Without a positive time ExpiresAt keeps its initial value, and no limit is set here.
    if (const auto time = (*level)["time"].Int(); time > 0) occasion.ExpiresAt = request.Now + time;
    Json reply = Battles::Open(request, occasion, AsHeMeetsIt(request, *level, occasion));
    if (hasNewDeck) reply["deck"] = request.Game.Campaign->Deck(player, request.Int("uddeckID"));
    return reply;
}

// ---- orders -----------------------------------------------------------------------------------------------

Tile ReadPlace(const std::string& text) { return text.empty() ? Tile{} : ReadTile(text); }

// Refuses an order that was given on an old board: the client then loads the battle anew.
[[noreturn]] void RefuseOldBoard(const std::string& reason) { throw Refusal("GAMESYNC", reason); }

// Tells two kinds of mistakes apart: an order that fits no longer, because the client's board is
// old, makes it load again, while a forbidden one only shows its reason.
void Check(const Request& request, const Fight& fight, const Order& order) {
    if (const auto reason = fight.WhyNoOrder()) RefuseOldBoard(*reason);
    const Unit* unit = fight.Now().Find(order.Unit);
    // "A0sp" is where the client believes the hero stands. If he stands elsewhere, the client has
    // missed a move.
    if (order.Does == Order::Kind::Move && unit && ReadTile(request.Text("A0sp")) != unit->At)
        RefuseOldBoard("This hero is no longer there.");
    const auto reason = fight.WhyNot(order);
    if (!reason) return;
    // The client asks what to discard, so a wrong number means that it shows an old hand.
    if (order.Does == Order::Kind::EndTurn) RefuseOldBoard(*reason);
    throw Refusal("BATTLE", *reason);
}

Json Do(Request& request, Fight& fight, const Order& order) {
    // The order itself is dropped: once the time is up, the battle is lost.
    if (IsLate(request, fight))
        return EndNow(request, fight, Outcome::Lost, {{"t", "x"}, {"cancelCurrentAction", 1}});
    Check(request, fight, order);
    const bool isEnd = order.Does == Order::Kind::EndTurn;
    // NextEnd is used up by the first end of a turn that passes Check. Moves, attacks and cards
    // leave it in place.
    const Outcome decided = isEnd ? std::exchange(request.Game.NextEnd, Outcome::None) : Outcome::None;
    ProfileTraveller traveller(request, fight);
    Json actions = fight.Do(order, traveller, decided);
    // The client itself counts the potion that was drunk.
    request.Player.ChangedCards.erase(order.Card);
    Keep(request, fight);
    Json reply{{"actions", actions}};
    const bool isPotion = order.Does == Order::Kind::Card && order.Card < Battle::FirstID;
    // Potions drunk in a test do not count for quests. `fight` is still usable here, even if Keep
    // has closed the battle.
    if (isPotion && !fight.Where().IsTest)
        if (const Json counted = request.Player.Quests.Count("potion", 1, request.Now); !counted.IsNull())
            reply["qUpd"] = counted;
    return reply;
}

Json Do(Request& request, Fight& fight, const Answer& answer) {
    // Asked first, because a repeated answer is let through after the time is up: it was already
    // given once.
    const bool isRepeated = fight.IsRepeated(answer);
    if (!isRepeated && IsLate(request, fight)) return EndNow(request, fight, Outcome::Lost, {{"t", "x"}});
    ProfileTraveller traveller(request, fight);
    if (!fight.IsOpen(answer)) RefuseOldBoard("This question is no longer open.");
    if (const auto reason = fight.WhyNot(answer, traveller)) throw Refusal("BATTLE", *reason);
    // Noted only after the checks, so a refused repetition does not enter the journal.
    if (isRepeated) request.Game.Journal->AddRepetition(request.Call);
    Json actions = fight.Do(answer, traveller);
    Keep(request, fight);
    return {{"actions", actions}};
}

// For testers: wins the battle at once.
Json KillAll(Request& request) {
    // Generated players are refused, since anybody can sign up as one.
    const Account* account = request.Game.Accounts->Find(request.Player.UserID);
    // A player without an account is refused as well.
    if (!request.Player.Notes.IsTester || !account || account->IsGenerated)
        throw Refusal("BATTLE", "Only testers can do this.");
    Fight fight = Resume(request);
    if (fight.Ended() != Outcome::None) throw Refusal("BATTLE", "This battle is over.");
    // A battle with a defender is a raid, and it can be skipped only when it is a test.
    if (fight.Where().Defender > 0 && !fight.Where().IsTest)
        throw Refusal("BATTLE", "You can only skip test raids.");
    return EndNow(request, fight, Outcome::Won, {{"t", "tm"}});
}

// Ends the battle if its time is up. Otherwise it replies with the seconds left, or with
// "noExpire" if the battle is not running, has no limit or has ended.
Json TryExpire(Request& request) {
    if (!IsRunning(request)) return {{"tryExpire", 1}, {"noExpire", 1}};
    Fight fight = Resume(request);
    if (IsLate(request, fight)) return EndNow(request, fight, Outcome::Lost, {{"t", "x"}});
    if (fight.Where().ExpiresAt == 0 || fight.Ended() != Outcome::None)
        return {{"tryExpire", 1}, {"noExpire", 1}};
    return {{"tryExpire", 1}, {"xp", SecondsLeft(request, fight)}};
}

}  // namespace

namespace Battles {

Json Open(Request& request, Occasion occasion, Level level, const Party& defenders) {
    Profile& player = request.Player;
    // Without a deck in the request, the one of the last battle is taken.
    occasion.Deck = request.Int("deckID") > 0 ? request.Int("deckID") : player.Notes.Deck;
    // Both checks come before the first change of the profile, so a refusal here leaves no
    // half-opened battle.
    Parties::CheckDeck(player, occasion.Deck, request.Game, request.Now);
    if (occasion.Area > 0)
        Tolls::Check(request.Game, player, request.Game.Areas->Find(occasion.Area), occasion.Deck,
                     occasion.Challenge);
    occasion.Battle = player.Notes.Battles + 1;
    occasion.Player = player.UserID;
    if (const Account* account = request.Game.Accounts->Find(player.UserID))
        occasion.PlayerName = account->Name;
    player.Notes.Battles = occasion.Battle;
    // Drops what is left of the last battle's spoils, so callers have to settle that battle first,
    // as Begin does with LeaveLast.
    player.Spoils = {};
    player.Notes.Deck = occasion.Deck;
    player.HasNews = true;

    // The player fills the upper 32 bits and the battle the lower ones: player 1 in battle 2 gives
    // 4294967298, which is then mixed with his Luck. The same three values give the same seed.
    const std::uint64_t seed = (std::uint64_t(player.UserID) << 32 | std::uint64_t(occasion.Battle)) ^
                               std::uint64_t(player.Notes.Luck);
    // `occasion` and `level` are moved away here; later code has to ask fight.Where().
    Fight fight(*request.Game.Rulebook, *request.Game.Cards, std::move(level),
                Parties::OfDeck(player, player.Decks.at(occasion.Deck), request.Game), std::move(occasion),
                seed, defenders);
    ProfileTraveller traveller(request, fight);
    // Begin comes before Keep, which has to know whether the battle opens with a question.
    fight.Begin(traveller);
    Keep(request, fight);
    return LoadOf(request, fight);
}

// Gives null when there is no battle, when it is elsewhere, or when nothing in it is left to see;
// the caller then begins a new one. Unclaimed spoils count as something to see even if IsOn is
// false.
Json GoOn(Request& request, const Occasion& there) {
    if (request.Player.Battle.IsNull()) return {};
    Fight last = Resume(request);
    const Occasion& where = last.Where();
    const bool isThere =
        where.Defender == there.Defender && where.Area == there.Area && where.IsTest == there.IsTest;
    const bool hasToSee = IsOn(request, last) || request.Player.Spoils.Unclaimed;
    return isThere && hasToSee ? Return(request, last) : Json();
}

// Closes a settled battle silently. For one that still needs the player it throws, and the text
// depends on whether rewards or the battle itself are waiting.
void LeaveLast(Request& request) {
    if (request.Player.Battle.IsNull()) return;
    const Fight last = Resume(request);
    if (!IsOn(request, last)) return Claims::Close(request);
    throw Refusal(
        "Unfinished battle",
        last.Ended() == Outcome::Won
            ? "You have not claimed the rewards of your last battle. Go back to it in the main menu first."
            : "Your heroes are still in a battle. Go back to it in the main menu, and finish it or resign.");
}

// With ExpiresAt 1000 and `secondsAgo` 60, nothing happens before 1060. This is tested on the
// stored occasion alone, so a Fight is built only when the time has passed.
void EndLate(Request& request, std::int64_t secondsAgo) {
    const std::int64_t expires = Occasion::Of(request.Player.Battle).ExpiresAt;
    if (expires == 0 || request.Now < expires + secondsAgo) return;
    Fight fight = Resume(request);
    if (!IsLate(request, fight)) return;
    const Json text = "You did not finish the battle in time: " + fight.Where().OpponentName + ".";
    EndNow(request, fight, Outcome::Lost, {{"t", "x"}});
    // EndNow may leave the ended battle in the profile; this closes it without waiting for the
    // client.
    Claims::Close(request);
    request.Player.Notes.Messages.Add({{"t", "battle"}, {"tl", "Time's up!"}, {"txt", text}});
}

// Gives battles back the time that the server stood still. At 5000 after a pause of 600, a limit
// of 4500 becomes 5100 and has 100 seconds left, as at 4400 when the pause began. Limits up to
// 4400 had already passed and stay.
void StandStill(World& world, std::int64_t seconds) {
    const std::int64_t closedAt = world.Clock.Now() - seconds;
    // Copied first, so that storing profiles does not change the collection while the loop runs
    // through it.
    std::vector<Profile> waiting;
    for (const auto& [userID, player] : world.Profiles->All())
        if (Occasion::Of(player.Battle).ExpiresAt > closedAt) waiting.push_back(player);
    for (Profile& player : waiting) {
        Occasion where = Occasion::Of(player.Battle);
        where.ExpiresAt += seconds;
        player.Battle["occasion"] = where.Save();
        world.Profiles->Keep(std::move(player));
    }
}

// Any refusal undoes everything, in the vault and in the profile, even the ending of a late
// battle, which the next start then repeats. Exceptions of other types pass through.
Json TryStart(Request& request, Json (*start)(Request&)) {
    const Profile before = request.Player;
    try {
        EndLate(request);
        return start(request);
    } catch (const Refusal& refusal) {
        request.Game.Vault->TakeBack();
        request.Player = before;
        request.Player.HasNews = true;  // the menu has to show the battle to which he is sent back
        return {{"loadGameError", 1}, {"errorTitle", refusal.Code}, {"errorText", refusal.what()}};
    }
}

Json Start(Request& request) { return TryStart(request, Begin); }

Json Load(Request& request) {
    if (IsRunning(request)) {
        Fight fight = Resume(request);
        Json reply = Return(request, fight);
        // The player may have missed a reply with changes of his cards. After the battle's end they are not
        // sent here, since he may not have claimed his rewards yet.
        if (!request.Player.Spoils.IsOpen())
            reply["campaign"] = request.Game.Campaign->Full(request.Player, request.Now);
        return reply;
    }
    // Makes the reply bring the player's news, which corrects the client.
    request.Player.HasNews = true;  // the client believes that the battle goes on
    return {{"loadGameError", 1},
            {"errorTitle", "This battle is over"},
            {"errorText", "You cannot go back to it."}};
}

// The order of the checks matters: "tryExpire" carries no order, and a repeated last answer must
// get its empty reply before a battle that is over is refused.
Json Act(Request& request) {
    if (request.Int("tryExpire") == 1) return TryExpire(request);
    // If the reply to the answer that closes a battle was lost, the client sends this answer again.
    if (request.Text("A0t") == CodeOf(QuestionKind::Ending) && !IsRunning(request))
        return {{"actions", Json::List()}};
    if (!IsRunning(request)) RefuseOldBoard("This battle is over.");
    // Handled before ReadAction, which does not know "tm" as an order.
    if (request.Text("A0t") == "tm") return KillAll(request);
    const auto wish = ReadAction(request.Call);
    Fight fight = Resume(request);
    return std::visit([&](const auto& wanted) { return Do(request, fight, wanted); }, wish);
}

// Cancelling a battle that is already over changes nothing and gets the same reply, so the client
// may repeat it.
Json Cancel(Request& request) {
    if (IsRunning(request)) Claims::GiveUp(request, Resume(request));
    return {{"cancelGameID", request.Int("gameid")}};
}

// A call with "A0blockid" is an answer to a question, any other an order. Just one action is
// accepted for each request.
std::variant<Order, Answer> ReadAction(const Call& call) {
    if (call.Int("aCount") != 1) throw Refusal("BATTLE", "One order at a time.");
    const std::string kind = call.Text("A0t");
    if (call.Has("A0blockid")) {
        Answer answer{.Question = call.Int("A0blockid"), .Number = call.Int("A0number", 1)};
        // If several of these keys are present, the last in this list wins.
        for (const char* key : {"A0oc", "A0cardid", "A0res", "A0rUserID", "A0claim", "A0s"})
            if (call.Has(key)) answer.Choice = call.Int(key);
        answer.IsDone = call.Int("A0d") == 1;
        return answer;
    }
    Order order{.Unit = call.Int("A0hid"), .Card = call.Int("A0cid"), .Target = call.Int("A0tid", -1)};
    order.Steps = call.Text("A0moves");
    // A move names its end in "A0ep", other orders their place in "A0tpos"; without one the
    // default Tile stays.
    order.At = ReadPlace(call.Text(kind == "mv" ? "A0ep" : "A0tpos"));
    if (call.Has("A0dc")) order.Discards = ReadNumbers(call.Text("A0dc"));
    // "eti" sets nothing here: such an order keeps the kind that a new Order has.
    if (kind == "mv")
        order.Does = Order::Kind::Move;
    else if (kind == "atk")
        order.Does = call.Text("A0at") == "r" ? Order::Kind::Shot : Order::Kind::Melee;
    else if (kind == "plc")
        order.Does = Order::Kind::Card;
    else if (kind != "eti")
        throw Refusal("BATTLE", "The server does not understand this order.");
    return order;
}

}  // namespace Battles
