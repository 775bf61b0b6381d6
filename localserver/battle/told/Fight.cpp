/*
 * Moves a battle on after an order, an answer or a forced end, and keeps what a client needs to
 * load it again. Before the change a teller prints the battle into _unseen; GoOn then plays
 * scenes, the opponent's orders and changes of turn, and Finish passes the teller's elements
 * through _told into both the reply and _unseen. BeginTurn starts _replay when the player's turn
 * ends, and Load chooses between the two. Neither Do refuses anything by itself, so WhyNot belongs
 * before it.
 */
#include "battle/told/Fight.h"

#include "battle/cards/CardList.h"
#include "battle/opponent/Judgement.h"
#include "battle/story/QuestionKind.h"
#include "battle/told/Teller.h"

namespace {

constexpr int GemsToRise = 10;

// The element without the player's money and cards, for a client that shows it later: these may have changed
// since.
Json WithoutPurse(Json element) {
    // Read through a const reference, so that looking for "t" can't add the key to an element that
    // lacks it.
    const std::string kind = std::as_const(element)["t"].Text();
    if (kind == "ac") element.Remove("c");
    if (kind == "plc") element.Remove("cid");
    return element;
}

}  // namespace

// The battle is built from _level, not from `level`, which has been moved from by then. This
// relies on _level being declared before _battle and _scene.
Fight::Fight(const Rulebook& rules, const CardList& cards, Level level, const Party& party, Occasion occasion,
             std::uint64_t seed, const Party& defenders)
    : _cards(cards),
      _level(std::move(level)),
      _battle(_level.Build(rules, party, seed)),
      _scene(_level),
      _occasion(std::move(occasion)) {
    if (defenders.Members.empty()) return;
    std::vector<Tile> places;
    for (const Json& place : _level["defence"].AsItems()) places.push_back(ReadTile(place.Text()));
    _battle.Join(Side::Enemy, defenders, places);
    _battle.FaceEnemies();
}

Fight::Fight(const Rulebook& rules, const CardList& cards, const Json& saved)
    : _cards(cards),
      _level(saved["level"]),
      _battle(rules, saved["battle"]),
      _scene(_level, saved["scene"]),
      _occasion(saved["occasion"]),
      _unseen(saved["opening"]),
      _replay(saved["replay"]),
      _answered(saved["answered"]),
      _isClosed(saved["closed"].Int() == 1),
      _isChallengeLost(saved["challengeLost"].Int() == 1) {
    // Replies that were saved before the card list changed have records of the old cards.
    if (saved["cards"].Text() != cards.Edition()) _unseen = _replay = {};
}

// The keys and the 0 or 1 for flags have to match what the constructor for saved battles reads.
// _told is not saved, because Finish empties it before a request ends.
Json Fight::Save() const {
    return {{"level", _level.Authored()}, {"battle", _battle.Now().Save()},
            {"scene", _scene.Save()},     {"occasion", _occasion.Save()},
            {"opening", _unseen},         {"replay", _replay},
            {"cards", _cards.Edition()},  {"answered", _answered},
            {"closed", int(_isClosed)},   {"challengeLost", int(_isChallengeLost)}};
}

std::optional<std::string> Fight::WhyNoOrder() const {
    if (_scene.Question()) return "Answer the open question first.";
    if (_battle.Now().Active() != Side::Player) return "It is not your turn.";
    return {};
}

std::optional<std::string> Fight::WhyNot(const Order& order) const {
    if (auto reason = WhyNoOrder()) return reason;
    return _battle.WhyNot(order);
}

std::optional<std::string> Fight::WhyNot(const Answer& answer, const Traveller& traveller) const {
    // The scene has moved on from a question that was answered before, and would judge the answer
    // against its present state. Do only returns the stored reply.
    if (IsRepeated(answer)) return {};
    return _scene.WhyNot(answer, traveller);
}

Json Fight::Begin(Traveller& traveller) {
    Teller teller(_battle, _occasion, _cards);
    if (_occasion.Defender > 0) Introduce(teller);
    _unseen = teller.Load(_scene);
    GoOn(teller, traveller);
    return Finish(teller);
}

// A new order drops the replay of the opponent's last turn. GoOn may start another one if this
// order ends the player's turn.
Json Fight::Do(const Order& order, Traveller& traveller, Outcome decided) {
    _replay = {};
    Teller teller(_battle, _occasion, _cards);
    _unseen = teller.Load(_scene);
    _battle.Do(order, teller);
    // Numbers below FirstID are not copies from the battle's piles, so the card comes out of what
    // the player owns. This has to happen before GoOn, where CountPotions reads the amounts he
    // owns.
    if (order.Does == Order::Kind::Card && order.Card < Battle::FirstID) traveller.TakeCards(order.Card, 1);
    if (decided != Outcome::None) _scene.End(decided);
    GoOn(teller, traveller);
    Json reply = Finish(teller);
    // With no open question, Load can use the replay or print the present battle. With one,
    // _unseen stays, as it has the question and what led to it.
    if (!_scene.Question()) _unseen = {};
    return reply;
}

Json Fight::Do(const Answer& answer, Traveller& traveller) {
    if (IsRepeated(answer)) return _answered["reply"];
    Teller teller(_battle, _occasion, _cards);
    // Has to be read before Take, which deals with the question. A question must be open here.
    const bool isLast = KindOf(*_scene.Question()) == QuestionKind::Ending;
    _unseen = teller.Load(_scene);
    _scene.Take(answer, _battle, teller, traveller);
    // After the last answer the scene plays once more without GoOn, which would find the battle
    // ended and call Close, and so Settle, a second time.
    if (isLast) {
        _scene.Play(_battle, teller, traveller);
        _isClosed = true;
    } else {
        GoOn(teller, traveller);
    }
    Json reply = Finish(teller);
    _answered = {{"question", answer.Question}, {"reply", reply}};
    return reply;
}

Json Fight::End(Outcome outcome, Traveller& traveller) {
    Teller teller(_battle, _occasion, _cards);
    _unseen = teller.Load(_scene);
    _scene.End(outcome);
    GoOn(teller, traveller);
    return Finish(teller);
}

bool Fight::Return(const Traveller& traveller) {
    // The answer to the question will update the potions.
    if (_scene.Question() || _scene.Ended() != Outcome::None) return false;
    Teller teller(_battle, _occasion, _cards);
    CountPotions(traveller);
    const Json told = teller.Take();
    // Load may start from an older state, so the changes are added to the elements that follow it.
    // With neither a replay nor an unseen reply, Load prints the present battle, which already has
    // the new numbers.
    for (const Json& element : told.AsItems())
        if (!_replay.IsNull())
            _replay["actions"].Add(element);
        else if (!_unseen.IsNull())
            _unseen["game"]["ca"].Add(element);
    return told.Size() > 0;
}

void Fight::CountPotions(const Traveller& traveller) {
    Piles piles = _battle.Now().PilesOf(Side::Player);
    for (const auto& [id, card] : _cards.All()) {
        if (card.Type != CardType::Potion) continue;
        // In a test, the potions drunk in this battle still count among those he owns: of 5 owned
        // with 2 drunk, 3 are left to pack.
        const int stillHis = _occasion.IsTest ? piles.Drunk[id] : 0;
        const int owned = traveller.CountOf(id) - stillHis;
        // A potion that is already packed is also updated when its number falls to 0; one that he
        // never had is not added.
        if (owned > 0 || piles.Potions.contains(id)) _battle.Pack(id, owned);
    }
}

void Fight::GoOn(Teller& teller, Traveller& traveller) {
    CountPotions(traveller);
    WatchChallenge(teller, traveller);
    // Each pass takes one step, such as a single order of the opponent, so that scenes can react
    // before the next. It stops when Play returns false, the player is to move or the battle
    // closes.
    while (_scene.Play(_battle, teller, traveller)) {
        if (_scene.Ended() != Outcome::None) return Close(teller, traveller);
        const Outcome outcome = _scene.Judge(_battle);
        // The exchange runs only on a defeat and clears MayRise, so the offer comes once. If the
        // battle is still lost after the answer, the next pass ends it.
        if (outcome == Outcome::Lost && std::exchange(_occasion.MayRise, false))
            _scene.Ask({{"t", CodeOf(QuestionKind::Rising)}, {"cost", GemsToRise}}, teller);
        else if (outcome != Outcome::None)
            _scene.End(outcome);
        else if (_battle.Now().IsTurnOver)
            BeginTurn(teller);
        else if (_battle.Now().Active() == Side::Player)
            return;
        else
            _battle.Do(Judgement::Next(_battle), teller);
        WatchChallenge(teller, traveller);
    }
}

// After a victory or defeat the battle stays until the player has seen the end. A test battle, and one that
// ends otherwise, is closed at once.
void Fight::Close(Teller& teller, Traveller& traveller) {
    _isClosed = _scene.Ended() == Outcome::Passed || _scene.Ended() == Outcome::Left || _occasion.IsTest;
    // A battle that was left settles nothing and shows no end.
    if (_scene.Ended() == Outcome::Left) return;
    Json last{{"t", _scene.Ended() == Outcome::Passed ? "eg" : CodeOf(QuestionKind::Ending)},
              {"nt", _battle.Now().Turn},
              {"us", teller.Users(_scene.Ended())}};
    last.Merge(traveller.Settle(_scene.Ended(), _scene.Earned(_battle)));
    if (_isClosed)
        teller.Show(last);
    else
        _scene.Ask(std::move(last), teller);
}

void Fight::Introduce(Teller& teller) const {
    static const std::map<CardType, const char*> Kinds{{CardType::Battlefield, "warLevel"},
                                                       {CardType::Banner, "warBanner"},
                                                       {CardType::Landmark, "warLandmark"},
                                                       {CardType::Ally, "warAlly"}};
    Json heroes = Json::List(), keep = Json::Object();
    for (const Unit& unit : _battle.Now().Units)
        if (unit.Owner == Side::Enemy && unit.IsHero()) heroes.Add(unit.ID);
    // Groups the keep's cards by type under the client's keys; unknown cards and other types are
    // skipped.
    for (const Json& number : _level["keep"].AsItems()) {
        const CardList::Card* card = _cards.Find(int(number.Int()));
        if (card && Kinds.contains(card->Type)) keep[Kinds.at(card->Type)].Add(_cards.Record(card->ID));
    }
    const Json defender{{"uID", Occasion::Opponent}, {"heroIDs", heroes}, {"warCards", keep}};
    teller.Show({{"t", "wi"}, {"oppos", Json::List({defender})}});
}

void Fight::BeginTurn(Teller& teller) {
    // Active() is still the side whose turn has ended; it changes in _battle.BeginTurn below.
    if (_battle.Now().Active() == Side::Enemy) {
        _scene.EndRound(_battle, teller);
    } else {
        // Empties the teller first, so that the new replay starts with the opponent's turn and not
        // with the end of the player's.
        Tell(teller);
        _replay = {{"load", teller.Load(_scene)}, {"actions", Json::List()}};
    }
    _battle.BeginTurn(teller);
    if (_battle.Now().Active() == Side::Player) CountRounds(teller);
}

// While the player can still buy his heroes back, the challenge is not lost.
void Fight::WatchChallenge(Teller& teller, const Traveller& traveller) {
    if (_occasion.MayRise && _scene.Judge(_battle) == Outcome::Lost) return;
    // Only a change is told: false to true says that the challenge is lost, true to false that it
    // goes on, and the same value again says nothing.
    const bool wasLost = std::exchange(_isChallengeLost, traveller.HasLostChallenge());
    if (wasLost == _isChallengeLost) return;
    const std::string text = !_isChallengeLost ? "All stand again: the challenge goes on"
                             : _occasion.LastRound() > 0
                                 ? "Turn " + std::to_string(_battle.Now().Round()) + ": challenge lost"
                                 : "A hero has fallen: challenge lost";
    teller.Show({{"t", "x"}, {"ams", Json::List({text})}});
}

void Fight::CountRounds(Teller& teller) const {
    // The scene's limit goes before the occasion's. If both are 0, every round from 1 is past
    // `last` and nothing is shown.
    const int last = _scene.LastRound() > 0 ? _scene.LastRound() : _occasion.LastRound();
    const int round = _battle.Now().Round();
    if (round > last) return;
    const std::string turn = "Turn " + std::to_string(round) + " of " + std::to_string(last);
    teller.Show({{"t", "x"}, {"ams", Json::List({turn})}});
}

void Fight::Tell(Teller& teller) {
    for (const Json& element : teller.Take().AsItems()) {
        _told.Add(element);
        // Elements with "bid" are questions; a replay must not ask them again.
        if (_replay.IsNull() || element.Has("bid")) continue;
        Json again = element;
        again.Remove("sync");  // a hash of the battle, which clients don't check in a replay
        _replay["actions"].Add(std::move(again));
    }
}

Json Fight::Finish(Teller& teller) {
    Tell(teller);
    _unseen["game"]["ca"] = Json::List();
    // _unseen gets the elements without the purse, while the reply keeps them whole.
    for (const Json& element : _told.AsItems()) _unseen["game"]["ca"].Add(WithoutPurse(element));
    return std::exchange(_told, Json::List());
}

Json Fight::Load() const {
    // An open question rules out the replay, which has no questions in it; _unseen does. In the
    // replay, the opponent's turn is the one before the present: in turn 8 it is sent as turn 7.
    if (!_scene.Question() && !_replay.IsNull()) {
        Json reply = _replay["load"];
        reply["actions"] = Json::List({Json{{"turn", _battle.Now().Turn - 1},
                                            {"uID", _occasion.UserOf(Side::Enemy)},
                                            {"actions", _replay["actions"]}}});
        return reply;
    }
    return _unseen.IsNull() ? Teller(_battle, _occasion, _cards).Load(_scene) : _unseen;
}

// Needs an open question. The battle is printed as it is now, so the elements that led here must
// not follow it again.
void Fight::SkipToQuestion() {
    _unseen = Teller(_battle, _occasion, _cards).Load(_scene);
    _unseen["game"]["ca"] = Json::List({*_scene.Question()});
}
