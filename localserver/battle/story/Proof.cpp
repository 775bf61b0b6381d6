/*
 * Checks parts of a handwritten file against the rules and the board, and collects the mistakes as
 * text. The Read methods end in Expect, which notes a slip and lets the check go on, so one pass
 * can find many mistakes. Lists are handled by recursion: a method first calls itself for each
 * item and then looks at the value itself.
 */
#include "battle/story/Proof.h"

#include "base/authored/Authored.h"
#include "battle/Reward.h"

void Proof::Expect(bool holds, const Json& part, const std::string& what) {
    if (!holds) _slips.push_back(PlaceOf(part, _content, _file) + ": " + what);
}

void Proof::ReadNumber(const Json& part, const char* key, std::set<std::string>& others) {
    const std::string number = part[key].Text();
    Expect(others.insert(number).second, part, "another one has the number " + number);
}

// The "::" is needed, since this method hides the global function that parses a tile.
void Proof::ReadTile(const Json& tile, const Board& ground) {
    Expect(ground.Holds(::ReadTile(tile.Text())), tile, "off the board: " + tile.Text());
}

void Proof::ReadFree(const Json& tile, const Board& ground) {
    ReadTile(tile, ground);
    Expect(!ground.ObstacleAt(::ReadTile(tile.Text())), tile, "something stands at " + tile.Text());
}

void Proof::ReadCards(const Json& numbers) {
    for (const Json& number : numbers.AsItems()) ReadCards(number);
    // A list gets here too, after its items; it passes because its own number counts as 0, which
    // means no card.
    const auto number = numbers.Int();
    Expect(number == 0 || _rules.Cards.Knows(int(number)), numbers, "no card " + numbers.Text());
}

void Proof::ReadHeroes(const Json& numbers) {
    for (const Json& number : numbers.AsItems()) ReadHeroes(number);
    const auto number = numbers.Int();
    Expect(number == 0 || _rules.Muster.KnowsHero(int(number)), numbers, "no hero " + numbers.Text());
}

void Proof::ReadKind(const Json& kind) {
    const std::string name = kind.Text();
    // For "copy ..." only the prefix is checked, not what follows it.
    Expect(name.starts_with("copy ") || _rules.Muster.Knows(name), kind, "nobody is a " + name);
}

void Proof::ReadStep(const Json& step) {
    // "give" may hold a number or the name of a state. A number other than 0 is looked up as a
    // card, anything else that is not null as a name.
    if (const Json& state = step["give"]; state.Int() != 0)
        ReadCards(state);
    else if (!state.IsNull())
        Expect(_rules.Cards.NumberOf(state.Text()) != 0, state, "no state " + state.Text());
    if (step.Has("spawn")) ReadKind(step["spawn"]);
}

void Proof::ReadRewards(const Json& rewards) {
    for (const Json& reward : rewards.AsItems()) ReadRewards(reward);
    // Ends the recursion: a reward without "slots", "inside" or "instead" passes null here.
    if (!rewards.IsObject()) return;
    const Reward reward(rewards);
    Expect(reward.Number > 0, rewards, "brings nothing: " + rewards.Print());
    switch (reward.Is) {
        case Reward::Kind::Card:
            Expect(_rules.Cards.Knows(reward.ID), rewards, "no card " + rewards["id"].Text());
            break;
        case Reward::Kind::Hero:
            Expect(_rules.Muster.KnowsHero(reward.ID), rewards, "no hero " + rewards["id"].Text());
            break;
        case Reward::Kind::None:
            Expect(false, rewards, "no reward: " + rewards.Print());
            break;
        // These kinds refer to no card or hero, so there is nothing to look up.
        case Reward::Kind::Gold:
        case Reward::Kind::Gems:
        case Reward::Kind::WarTokens:
        case Reward::Kind::Pack:
        case Reward::Kind::Crate:
            break;
    }
    for (const char* more : {"slots", "inside", "instead"}) ReadRewards(rewards[more]);
}
