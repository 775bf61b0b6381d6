#include "battle/told/Fight.h"

#include "battle/opponent/Judgement.h"
#include "battle/rules/Muster.h"
#include "battle/told/Teller.h"

namespace {

constexpr int GemsToRise = 10;

}  // namespace

Fight::Fight(const Rulebook& rules, const CardList& cards, Level level, const Party& party, Occasion occasion,
             std::uint64_t seed)
    : _cards(cards),
      _level(std::move(level)),
      _battle(_level.Build(rules, party, seed)),
      _scene(_level),
      _occasion(std::move(occasion)) {}

Fight::Fight(const Rulebook& rules, const CardList& cards, const Json& saved)
    : _cards(cards),
      _level(saved["level"]),
      _battle(rules, saved["battle"]),
      _scene(_level, saved["scene"]),
      _occasion(saved["occasion"]),
      _opening(saved["opening"]),
      _replay(saved["replay"]),
      _answered(saved["answered"]),
      _isClosed(saved["closed"].Int() == 1) {}

Json Fight::Save() const {
    return {{"level", _level.Authored()}, {"battle", _battle.Now().Save()},
            {"scene", _scene.Save()},     {"occasion", _occasion.Save()},
            {"opening", _opening},        {"replay", _replay},
            {"answered", _answered},      {"closed", int(_isClosed)}};
}

std::optional<std::string> Fight::WhyNot(const Order& order) const {
    if (_scene.Question()) return "Somebody waits for your answer.";
    if (_battle.Now().Active() != Side::Player) return "It is not your turn.";
    return _battle.WhyNot(order);
}

std::optional<std::string> Fight::WhyNot(const Answer& answer, const Traveller& traveller) const {
    if (IsRepeated(answer)) return {};
    return _scene.WhyNot(answer, traveller);
}

Json Fight::Begin(Traveller& traveller) {
    Teller teller(_battle, _occasion, _cards);
    GoOn(teller, traveller);
    Json reply = Finish(teller);
    _opening = teller.Shown();
    return reply;
}

Json Fight::Do(const Order& order, Traveller& traveller) {
    _opening = {};
    _replay = {};
    Teller teller(_battle, _occasion, _cards);
    _battle.Do(order, teller);
    if (order.Does == Order::Kind::Card && order.Card < Battle::FirstID) traveller.TakeCards(order.Card, 1);
    GoOn(teller, traveller);
    return Finish(teller);
}

Json Fight::Do(const Answer& answer, Traveller& traveller) {
    if (IsRepeated(answer)) return _answered["reply"];
    Teller teller(_battle, _occasion, _cards);
    const bool isLast = (*_scene.Question())["t"].Text() == "egf";
    _scene.Take(answer, _battle, teller, traveller);
    if (isLast)
        _isClosed = true;
    else
        GoOn(teller, traveller);
    Json reply = Finish(teller);
    if (!_opening.IsNull()) _opening = teller.Shown();
    _answered = {{"question", answer.Question}, {"reply", reply}};
    return reply;
}

Json Fight::End(Outcome outcome, Traveller& traveller) {
    Teller teller(_battle, _occasion, _cards);
    _scene.End(outcome);
    GoOn(teller, traveller);
    return Finish(teller);
}

void Fight::GoOn(Teller& teller, Traveller& traveller) {
    while (_scene.Play(_battle, teller, traveller)) {
        if (_scene.Ended() != Outcome::None) {
            Json last{{"t", "egf"}};
            last.Merge(traveller.Settle(_scene.Ended(), _level["won"]));
            return _scene.Ask(std::move(last), teller);
        }
        const Outcome outcome = _scene.Judge(_battle);
        if (outcome == Outcome::Lost && std::exchange(_occasion.MayRise, false))
            _scene.Ask({{"t", "res"}, {"cost", GemsToRise}}, teller);
        else if (outcome != Outcome::None)
            _scene.End(outcome);
        else if (_battle.Now().IsTurnOver)
            BeginTurn(teller);
        else if (_battle.Now().Active() == Side::Player)
            return;
        else
            _battle.Do(Judgement::Next(_battle), teller);
    }
}

void Fight::BeginTurn(Teller& teller) {
    if (_battle.Now().Active() == Side::Enemy) {
        _scene.EndRound(_battle, teller);
    } else {
        Tell(teller);
        _replay = {{"load", teller.Load(_scene)}, {"actions", Json::List()}};
    }
    _battle.BeginTurn(teller);
}

void Fight::Tell(Teller& teller) {
    for (const Json& element : teller.Take().AsItems()) {
        _told.Add(element);
        if (!_replay.IsNull() && !element.Has("bid")) _replay["actions"].Add(element);
    }
}

Json Fight::Finish(Teller& teller) {
    Tell(teller);
    return std::exchange(_told, Json::List());
}

Json Fight::Load() const {
    if (!_scene.Question() && !_replay.IsNull()) {
        Json reply = _replay["load"];
        reply["actions"] = Json::List({Json{{"turn", _battle.Now().Turn - 1},
                                            {"uID", _occasion.UserOf(Side::Enemy)},
                                            {"actions", _replay["actions"]}}});
        return reply;
    }
    Json reply = Teller(_battle, _occasion, _cards).Load(_scene);
    const Json current = _scene.Question() ? Json::List({*_scene.Question()}) : _opening;
    if (current.Size() > 0) reply["game"]["ca"] = current;
    return reply;
}
