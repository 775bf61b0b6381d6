// Questions, shops, and cards to choose from.
#include "battle/Reward.h"
#include "battle/story/Condition.h"
#include "battle/story/Names.h"
#include "battle/story/QuestionKind.h"
#include "battle/story/Scene.h"

#include <algorithm>

namespace {

// Returns a pointer into `options`, valid only while that list lives unchanged, or null if no
// option has this id. An option without an id counts as -1.
const Json* Find(const Json& options, int id) {
    const auto& all = options.AsItems();
    const auto found =
        std::ranges::find_if(all, [id](const Json& option) { return option["id"].Int(-1) == id; });
    return found == all.end() ? nullptr : &*found;
}

// The answer's name in `_taken`, which stays the same when its question is asked again.
std::string NameOf(const Json& option) { return option["id"].Text() + " " + option["t"].Text(); }

// Such a shop names the card that it takes as money in "pc". Other shops take gold.
bool PaysWithCards(const Json& shop) { return shop["p"].Text() == "CARD"; }

// Whether the answer would skip a level that the player need not pass any more: he would pay for nothing.
bool IsInVain(const Json& option, const Traveller& traveller) {
    return std::ranges::any_of(option["do"].AsItems(), [&](const Json& step) {
        return step.Has("skip") && !traveller.CanSkip(step["skip"].Text());
    });
}

// Forgets the notes of all answers to this question, so that only the new answer counts.
void ForgetAnswers(const Json& options, Traveller& traveller) {
    // Goes through the steps of all options, not only those of the answer given before, because
    // that one isn't known here.
    for (const Json& option : options.AsItems())
        for (const Json& step : option["do"].AsItems())
            if (step.Has("note")) traveller.Forget(step["note"].Text());
}

// The question as the player sees it, without keys for the server. Leaves out answers that can no longer be
// given. Answers whose conditions are not met stay, and clients show them as closed.
Json Shown(const Json& asked, const std::set<std::string>& taken, const BattleState& now,
           const Traveller& traveller) {
    // Works on a copy: Take still needs the steps under "do" from the authored question.
    Json element = asked;
    for (const char* key : {"again", "into", "holds"}) element.Remove(key);
    if (element.Has("asks")) element["asks"] = Names::Resolve(asked["asks"], now);
    if (!asked.Has("opt")) return element;
    element["opt"] = Json::List();
    for (const Json& option : asked["opt"].AsItems()) {
        // The name comes from the option before its names are resolved. Take builds it from the
        // authored option too, so both match even if a resolved text changes during the battle.
        const bool isTaken = taken.contains(NameOf(option));
        Json shown = Names::Resolve(option, now);
        // A taken answer disappears only if it has "once". Otherwise it stays and is marked with
        // "s" below.
        if (shown.IsNull() || (isTaken && option.Has("once")) || IsInVain(option, traveller)) continue;
        if (isTaken) shown["s"] = 1;
        for (const char* key : {"do", "once"}) shown.Remove(key);
        element["opt"].Add(std::move(shown));
    }
    return element;
}

// Returns the reason against a purchase, or nothing if it may go ahead. Buy uses the choice as an
// index and takes the price without checking again.
std::optional<std::string> WhyNotBuy(const Json& shop, const Answer& answer, const Traveller& traveller) {
    if (answer.IsDone) return {};
    // A negative choice turns into a huge index here, so the next line has to refuse it before
    // `place` is used.
    const Json& place = shop["cs"].At(std::size_t(answer.Choice));
    if (answer.Choice < 0 || place.IsNull()) return "Nothing lies there.";
    // "n" is what is left, not what was authored: of 3 pieces with 2 sold, the player can buy 1,
    // and a wish for 2 is refused.
    if (answer.Number < 1 || answer.Number > place["n"].Int()) return "There are not that many left.";
    const std::int64_t price = place["c"].Int() * answer.Number;
    const int own = PaysWithCards(shop) ? traveller.CountOf(int(shop["pc"].Int())) : traveller.Money("gold");
    // A price that passes is at most `own`, which is an int, so Buy can count it as an int.
    if (price > own) return "You cannot pay for that.";
    return {};
}

// Marks one sold piece in `_taken`. The second piece from the first place of a shop titled "Smith"
// is "Smith|0|1". Shops with the same title in one battle therefore share their marks.
std::string SoldAt(const Json& shop, int place, int copy) {
    return shop["ttl"].Text() + "|" + std::to_string(place) + "|" + std::to_string(copy);
}

}  // namespace

// Numbers the question, keeps it as the open one and shows it. Raising `_questions` also ends the
// shortened retelling of a known opening, which Tell gives only while the count is 0.
void Scene::Ask(Json element, Stage& stage) {
    element["bid"] = ++_questions;
    const QuestionKind kind = KindOf(element);
    // Cards get the number as text: "3" instead of 3.
    if (kind == QuestionKind::Card) element["bid"] = element["bid"].Text();
    // Adds the title and subtitle that an "end" step has put aside.
    if (kind == QuestionKind::Ending) element.Merge(_ending);
    _question = std::move(element);
    stage.Show(*_question);
}

// Keeps a question in two forms: `_asked` with the steps of its answers, for Take, and `_question`
// as the player sees it, for WhyNot.
void Scene::Open(const Json& authored, const Run& run) {
    Json element = Shown(authored, _taken, run.Fight.Now(), run.Player);
    const QuestionKind kind = KindOf(element);
    const bool isAboutOffer = authored.Has("opt") && !authored.Has("again");
    // A question without "again" is not asked at all if one of its answers is left out: often only "no" would
    // remain.
    if (isAboutOffer && element["opt"].Size() < authored["opt"].Size()) return;
    _asked = authored;
    if (kind == QuestionKind::Dialogue && !element.Has("sc")) element["sc"] = -1;
    // Buy sets "bs" to the place just bought from before it opens the shop again, so this applies
    // only to a shop without a purchase.
    if (kind == QuestionKind::Shop && !element.Has("bs")) element["bs"] = -1;
    if (kind == QuestionKind::Card && !element.Has("txc")) element["txc"] = "without a card";
    if (kind == QuestionKind::Helper) {
        element["ru"] = -1;
        _hasSeenClan = true;
    }
    // Choosing a card or a helper does not interrupt the fight.
    const bool isFight = kind == QuestionKind::Card || kind == QuestionKind::Helper;
    // The test for a fight comes first, so that choosing a card or a helper leaves `_isTalking`
    // alone. Only the element that starts the talk gets "ngs".
    if (!isFight && !std::exchange(_isTalking, true)) element["ngs"] = "Story";
    Ask(std::move(element), run.Stage);
}

// Checks an answer against the question as it was shown, so an answer that Shown left out is
// refused. Has to come before Take, which reads the question and the chosen option without looking
// whether they exist.
std::optional<std::string> Scene::WhyNot(const Answer& answer, const Traveller& traveller) const {
    if (!IsOpen(answer)) return "This question is no longer open.";
    const Json& asked = *_question;
    const QuestionKind kind = KindOf(asked);
    if (kind == QuestionKind::Dialogue || kind == QuestionKind::Mark) {
        const Json* option = Find(asked["opt"], answer.Choice);
        if (!option) return "This was not offered.";
        const auto& conditions = (*option)["ci"].AsItems();
        const auto holds = [&](const Json& condition) { return Meets(condition.Text(), traveller); };
        // Conditions count only for options with "d". They are checked now, against the player's
        // present state, not the one at the time of asking.
        if (option->Has("d") && !std::ranges::all_of(conditions, holds)) return "You cannot do that now.";
    }
    if (kind == QuestionKind::Shop) return WhyNotBuy(asked, answer, traveller);
    if (kind == QuestionKind::Card) {
        const auto& cards = asked["cards"].AsItems();
        const auto isChosen = [&](const Json& card) { return card.Int() == answer.Choice; };
        // Without "skip" the player may decline, which he does with the choice 0. Any value but 1
        // forces him to choose.
        const bool mayDecline = asked["skip"].Int(1) == 1;
        if (answer.Choice == 0 ? !mayDecline : std::ranges::none_of(cards, isChosen))
            return "This card was not offered.";
    }
    if (kind == QuestionKind::Helper && answer.Choice != 0 && !traveller.CanHelp(answer.Choice))
        return "This player cannot help you.";
    if (kind == QuestionKind::Rising && answer.Choice == 1 && traveller.Money("gems") < asked["cost"].Int())
        return "You have too few gems.";
    return {};
}

// Carries out an answer that WhyNot has let pass.
void Scene::Take(const Answer& answer, Battle& battle, Stage& stage, Traveller& traveller) {
    const Run run{battle, stage, traveller};
    // The question is closed before anything else happens, because Buy opens the next one within
    // this call. Clearing the members afterwards would lose it.
    const Json shown = std::move(*_question);
    const Json asked = std::exchange(_asked, {});
    _question.reset();
    const QuestionKind kind = KindOf(shown);
    if (kind == QuestionKind::Dialogue || kind == QuestionKind::Mark) {
        const Json* option = Find(asked["opt"], answer.Choice);
        _taken.insert(NameOf(*option));
        // Has to happen before the steps of the new answer are added, or its own note would be
        // forgotten as well.
        ForgetAnswers(asked["opt"], traveller);
        // The last entry of `_next` is the next step. So the question goes in before the answer's
        // steps, and is asked again when they are done. An answer with "x" ends this.
        if (asked.Has("again") && !option->Has("x")) _next.push_back(asked);
        Add((*option)["do"]);
    } else if (kind == QuestionKind::Shop && !answer.IsDone) {
        Buy(answer, asked, run);
    } else if (kind == QuestionKind::Card) {
        Choose(answer.Choice, asked, run);
    } else if (kind == QuestionKind::Helper) {
        stage.Show({{"t", CodeOf(kind)}, {"ru", answer.Choice}});
        if (answer.Choice != 0) Act(traveller.TakeHelp(answer.Choice), run);
    } else if (kind == QuestionKind::Crate) {
        // What a crate holds stands only in `_asked`: Get doesn't send it with the question.
        Give(asked["holds"], run);
        stage.Show({{"t", CodeOf(kind)}, {"cs", asked["holds"]}});
    } else if (kind == QuestionKind::Ending) {
        _hasSeenRewards = true;
    } else if (kind == QuestionKind::Rising && answer.Choice == 1) {
        // The cost comes from the shown question, the same one that WhyNot has compared with the
        // player's gems.
        traveller.Pay("gems", int(shown["cost"].Int()));
        stage.Show({{"t", CodeOf(kind)}, {"doRessurect", 1}});
        battle.Raise();
        stage.Show({{"t", "x"}, {"sk", 1}});  // clients show the player's gems until another element comes
    }
}

// How many goods the player has bought from this place of the shop in this battle. They stay sold when he
// comes back to the shop.
int Scene::CountSold(const Json& shop, int place) const {
    // Pieces are numbered from 0 without gaps, so the first number not in `_taken` is the count:
    // with 0 and 1 taken, it is 2.
    int sold = 0;
    while (_taken.contains(SoldAt(shop, place, sold))) ++sold;
    return sold;
}

// Expects the shelf as authored. With 5 pieces and 2 sold, 3 are left; a second pass over the
// result would leave 1. That is why Buy lowers the number itself and goes straight to Open.
Json Scene::WithoutSold(Json shop) const {
    Json::Items shelf = shop["cs"].AsItems();
    for (std::size_t i = 0; i < shelf.size(); ++i)
        shelf[i]["n"] = shelf[i]["n"].Int() - CountSold(shop, int(i));
    shop["cs"] = std::move(shelf);
    return shop;
}

// `shop` is the shop as last opened, already without sold goods. After the purchase it opens
// again, with fewer goods.
void Scene::Buy(const Answer& answer, Json shop, const Run& run) {
    Json::Items shelf = shop["cs"].AsItems();
    Json& place = shelf[std::size_t(answer.Choice)];
    const int price = int(place["c"].Int()) * answer.Number;
    if (PaysWithCards(shop))
        run.Player.TakeCards(int(shop["pc"].Int()), price);
    else
        run.Player.Pay("gold", price);
    Give(Json::List({{{"t", "card"}, {"id", place["card"]}, {"n", answer.Number}}}), run);
    for (int i = 0; i < answer.Number; ++i)
        _taken.insert(SoldAt(shop, answer.Choice, CountSold(shop, answer.Choice)));
    // `place` refers into `shelf`, so this has to come before the shelf is moved.
    place["n"] = place["n"].Int() - answer.Number;
    shop["cs"] = std::move(shelf);
    shop["bs"] = answer.Choice;
    Open(shop, run);
}

// A card chosen from the discard pile goes into the hand. A card that a scene has offered goes into the deck,
// or into play on the player's first hero.
void Scene::Choose(int card, const Json& asked, const Run& run) {
    run.Stage.Show({{"t", CodeOf(QuestionKind::Card)}, {"scID", card}});
    // Here the fight itself waits for the choice. This stands before the test for 0, so that the
    // fight also learns when the player declines.
    if (!run.Fight.Now().Offered.empty()) return run.Fight.Choose(card, run.Stage);
    if (card == 0) return;
    if (asked["into"].Text() == "deck")
        Act({{"give", card}, {"of", "deck"}}, run);
    else
        Act({{"give", card}, {"to", "first"}}, run);
}

// ---- rewards and prices -----------------------------------------------------------------------------------

void Scene::Pay(const Json& price, const Run& run) {
    // A list is a price in cards, where a card without "n" counts once. Anything else is an amount
    // of gold.
    if (price.IsList())
        for (const Json& card : price.AsItems())
            run.Player.TakeCards(int(card["id"].Int()), int(card["n"].Int(1)));
    else
        run.Player.Pay("gold", int(price.Int()));
    run.Stage.Show({{"t", "ac"}, {"c", run.Player.Changes()}});
}

void Scene::Give(const Json& rewards, const Run& run) {
    // The player gets the rewards first, so that Pack below receives his count including the new
    // copies.
    run.Player.Give(rewards);
    for (const Json& reward : rewards.AsItems())
        if (const int card = Reward(reward).Card(); card != 0) run.Fight.Pack(card, run.Player.CountOf(card));
}

void Scene::Get(const Json& step, const Run& run) {
    Json rewards = Json::List();
    // Bought rewards are given each time, others only if this level hasn't given them before. If
    // nothing remains, nothing is shown, not even a crate.
    for (const Json& reward : step["get"].AsItems())
        if (step["bought"].Int() == 1 || !run.Player.HasBeenGiven(reward)) rewards.Add(reward);
    if (rewards.Size() == 0) return;
    if (step.Has("crate")) {
        // The crate keeps the rewards chosen now. The player gets them only when Take handles his
        // answer.
        _asked = {{"holds", rewards}};
        return Ask({{"t", CodeOf(QuestionKind::Crate)}, {"cr", {{"n", step["crate"]}, {"i", step["image"]}}}},
                   run.Stage);
    }
    Give(rewards, run);
    Json cards = Json::List();
    for (const Json& reward : rewards.AsItems())
        if (Reward(reward).Card() != 0) cards.Add({{"card", reward["id"]}, {"n", reward["n"].Int(1)}});
    if (cards.Size() > 0)
        run.Stage.Show({{"t", "nac"}, {"cs", cards}});
    else
        run.Stage.Show({{"t", "ac"}, {"c", run.Player.Changes()}});
}
