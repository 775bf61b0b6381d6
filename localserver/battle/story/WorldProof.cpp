/*
 * Checks the authored files of a world against the rulebook and against each other, and reports
 * all slips at once. ProveWorld reads file after file, and each gets a Proof that gathers its
 * slips while the functions here walk through the content. General walks look for cards, heroes,
 * rewards and packs at any depth; others check what is special to one file. Levels come last,
 * because their proofs need the areas, notes, heroes and creatures of the whole world. A single
 * exception then carries the slips of all files.
 */
#include "battle/story/WorldProof.h"

#include "base/authored/Authored.h"
#include "battle/Reward.h"
#include "battle/story/LevelID.h"
#include "battle/story/LevelProof.h"

#include <algorithm>
#include <set>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace {

using Slips = std::vector<std::string>;

// Checks cards, heroes and rewards, which have the same keys in all files.
void ReadReferences(const Json& value, Proof& proof) {
    // What a member refers to is decided by its key alone, wherever it stands. A new key that
    // names cards, heroes or rewards has to be added here, or its content goes unchecked.
    static const std::set<std::string> Cards{"card", "lends", "needs", "skills", "worn"},
        Heroes{"hero", "heroes"}, Rewards{"rewards", "challenge", "login", "from"};
    for (const Json& item : value.AsItems()) ReadReferences(item, proof);
    for (const auto& [key, member] : value.AsMembers()) {
        if (Cards.contains(key)) proof.ReadCards(member);
        if (Heroes.contains(key)) proof.ReadHeroes(member);
        if (Rewards.contains(key)) proof.ReadRewards(member);
        // Prizes are sorted by place, so the rewards lie one level deeper than under the other
        // keys.
        if (key == "prizes")
            for (const auto& [place, rewards] : member.AsMembers()) proof.ReadRewards(rewards);
        if (key == "keep") proof.ReadCards(member["level"]);
        if (key == "cards") {
            proof.ReadCards(member);
            // If "cards" is an object, its keys are the card numbers: {"12": 3} needs a card 12.
            // Keys are text, so they go through Json to be read as numbers.
            for (const auto& [card, copies] : member.AsMembers())
                proof.Expect(proof.Rules().Cards.Knows(int(Json(card).Int())), copies, "no card " + card);
        }
        // Goes on into members that were just checked, since they can hold further references.
        ReadReferences(member, proof);
    }
}

// Hands over each value in the tree, whether it is a step or not, so ReadStep has to put up with
// numbers, texts and lists.
void ReadSteps(const Json& value, Proof& proof) {
    proof.ReadStep(value);
    for (const Json& item : value.AsItems()) ReadSteps(item, proof);
    for (const auto& [key, member] : value.AsMembers()) ReadSteps(member, proof);
}

// Checks that the page of rules has each kind of pack. Without pages there is nothing to check.
void ReadPacks(const Json& value, const Json& packs, Proof& proof) {
    if (packs.IsNull()) return;
    const std::string kind = value["tt"].Text();
    // The kind under "tt" has to be a key of the page's "shopinfo", which is what `packs` holds.
    if (Reward(value).Is == Reward::Kind::Pack) proof.Expect(packs.Has(kind), value, "no pack " + kind);
    for (const Json& item : value.AsItems()) ReadPacks(item, packs, proof);
    for (const auto& [key, member] : value.AsMembers()) ReadPacks(member, packs, proof);
}

// Events have to take place, and the server has to count what they give points for.
void ReadEvents(const Json& events, Proof& proof) {
    static const std::set<std::string> Deeds{"win", "area", "raid", "gauntlet"};
    const std::int64_t every = events["everyHours"].Int(), lasts = events["lastsHours"].Int();
    // A file without content passes. Otherwise an event may last as long as the time between two
    // starts, but no longer: with 24 hours between them, 24 passes, while 25 and 0 fail. A missing
    // number counts as 0 and fails too.
    proof.Expect(events.IsNull() || (0 < lasts && lasts <= every && events["events"].Size() > 0),
                 events["lastsHours"], "there is never an event");
    for (const Json& event : events["events"].AsItems())
        for (const char* goals : {"goals", "extras"})
            for (const Json& goal : event[goals].AsItems())
                proof.Expect(Deeds.contains(goal["deed"].Text()), goal, "no deed " + goal["deed"].Text());
}

void ReadShelves(const Json& store, Proof& proof) {
    static const std::set<std::string> Money{"C", "G", "W"};
    for (const auto& [name, shelf] : store["shelves"].AsMembers())
        for (const Json& good : shelf["from"].AsItems()) {
            const Json& price = good["c"];
            // A price is a pair of currency and amount. A free good has to say so with 0, because
            // a missing amount is read as -1 and refused.
            proof.Expect(Money.contains(price.At(0).Text()) && price.At(1).Int(-1) >= 0, good,
                         "no price: " + price.Print());
            // A missing "a" is read as 0, so each good has to state it.
            proof.Expect(good["a"].Int() != 0, good, "always sold out: " + good.Print());
        }
}

void ReadHeroes(const Json& heroes, Proof& proof) {
    // One set for the whole list, so that a number can be compared with those of all heroes before
    // it.
    std::set<std::string> numbers;
    for (const Json& hero : heroes.AsItems()) proof.ReadNumber(hero, "id", numbers);
}

Slips ReadCardList(const std::filesystem::path& file, const Rulebook& rules) {
    const Json list = ReadAuthored(file);
    Proof proof(file, list, rules);
    std::set<std::string> numbers;
    for (const Json& card : list["cards"].AsItems()) {
        proof.ReadNumber(card, "id", numbers);
        // A card without a class is treated like one of class "x", which passes without being in
        // ClassNames.
        const std::string heroClass = card.Has("class") ? card["class"].Text() : "x";
        proof.Expect(heroClass == "x" || CardRule::ClassNames.contains(heroClass), card["class"],
                     "no class " + heroClass);
        // Walks through the whole card, so steps are found under whatever key they stand.
        ReadSteps(card, proof);
        if (card.Has("unit")) proof.ReadKind(card["unit"]["model"]);
    }
    return proof.Slips();
}

Slips ReadKeeps(const std::filesystem::path& file, const Rulebook& rules) {
    const Json keeps = ReadAuthored(file);
    Proof proof(file, keeps, rules);
    for (const auto& [card, keep] : keeps.AsMembers()) {
        proof.Expect(rules.Cards.Knows(int(Json(card).Int())), keep, "no card " + card);
        // Builds a board from the keep's own ground, whose "box" is called "b" there, so that the
        // tiles below are checked against this keep's obstacles.
        const Board ground({{"b", keep["box"]}, {"os", keep["os"]}, {"obs", keep["obs"]}});
        for (const char* places : {"start", "defence"})
            for (const Json& tile : keep[places].AsItems()) proof.ReadFree(tile, ground);
    }
    return proof.Slips();
}

// Checks the same page from which ProveWorld takes the kinds of packs, so the page's own rewards
// have to fit its "shopinfo".
Slips ReadPageOfRules(const std::filesystem::path& file, const Rulebook& rules) {
    const Json page = ReadAuthored(file);
    Proof proof(file, page, rules);
    proof.ReadCards(page["relic_card"]);
    proof.ReadCards(page["clan_cards"]);
    for (const auto& [place, rewards] : page["war_weekly"]["rewards"].AsMembers()) proof.ReadRewards(rewards);
    ReadPacks(page["war_weekly"], page["shopinfo"], proof);
    return proof.Slips();
}

// An area without levels is closed. As soon as it has one, it needs all of them.
Slips ReadAreas(const std::filesystem::path& world, const Json& areas, const Json& packs,
                const Rulebook& rules, const Levels& levels) {
    Proof proof(world / "areas.json", areas, rules);
    ReadReferences(areas, proof);
    ReadPacks(areas, packs, proof);
    std::set<std::string> ids, named;
    // The ids are gathered in a pass of their own, so that an area can name a parent that comes
    // later in the list.
    for (const Json& area : areas.AsItems()) proof.ReadNumber(area, "id", ids);
    for (const Json& area : areas.AsItems()) {
        const int id = int(area["id"].Int()), number = int(area["levels"].Int());
        if (area.Has("parent"))
            proof.Expect(ids.contains(area["parent"].Text()), area["parent"],
                         "no area " + area["parent"].Text());
        std::string missing;
        for (int level = 1; level <= number; ++level) {
            const std::string name = LevelID(id, level).Name();
            // Names are noted whether the level exists or not. The loop at the end then finds
            // levels that no area counts, such as a fourth level in an area of three.
            named.insert(name);
            if (!levels.Find(id, level)) missing += " levels/" + name + ".json";
        }
        const auto isOfArea = [&](const auto& level) {
            // The dot keeps areas apart: without it, area 1 would also claim the levels of area
            // 12.
            return level.first.starts_with(area["id"].Text() + ".");
        };
        // If an area counts 3 levels and has only the first, the slip names the files of the other
        // two. If it has none of them, it is closed and passes.
        proof.Expect(missing.empty() || std::ranges::none_of(levels.All(), isOfArea), area["levels"],
                     "there is no" + missing);
    }
    // The slips are copied here, so anything expected of `proof` after this line would be lost.
    Slips slips = proof.Slips();
    for (const auto& [name, level] : levels.All())
        if (!named.contains(name))
            slips.push_back((world / "levels" / name).string() +
                            ".json: no area of areas.json has this level");
    return slips;
}

// Gathers what levels may refer to outside their own file. It is built once and shared by the
// proofs of all levels.
Surroundings Around(const std::filesystem::path& world, const Json& areas, const Rulebook& rules,
                    const Levels& levels) {
    Surroundings around;
    for (const auto& [name, level] : levels.All()) around.Levels.insert(name);
    for (const Json& area : areas.AsItems()) {
        around.Areas.insert(int(area["id"].Int()));
        // Notes of all areas go into one set, so a level isn't limited to those of its own area.
        around.Notes.merge(levels.NotesOf(int(area["id"].Int())));
    }
    const Json heroes = ReadAuthored(world / "heroes.json"),
               creatures = ReadAuthored(world / "creatures.json");
    for (const Json& hero : heroes.AsItems())
        around.Heroes.insert(rules.Muster.MakeHero(int(hero["id"].Int()), 1).Key);
    for (const auto& [kind, creature] : creatures.AsMembers())
        around.Points[kind] = int(creature["points"].Int());
    return around;
}

}  // namespace

// Returns quietly if there are no slips, and otherwise throws a runtime_error with one slip per
// line. Slips in one file don't keep the next from being checked.
void ProveWorld(const std::filesystem::path& world, const std::filesystem::path& pages,
                const std::filesystem::path& cards, const Rulebook& rules, const Levels& levels) {
    Slips slips;
    const auto add = [&](const Slips& more) { slips.insert(slips.end(), more.begin(), more.end()); };
    add(ReadCardList(cards, rules));
    // Copies this part, because the page itself is gone at the end of the line.
    const Json packs = ReadAuthored(pages / "rules.json")["shopinfo"];
    using Reader = void (*)(const Json&, Proof&);
    // All these files get the general checks. The function beside a name adds those special to
    // that file, and null means that there are none.
    for (const auto& [name, readMore] : {std::pair<const char*, Reader>{"events.json", ReadEvents},
                                         {"gifts.json", nullptr},
                                         {"heroes.json", ReadHeroes},
                                         {"start.json", nullptr},
                                         {"store.json", ReadShelves},
                                         {"war.json", nullptr}}) {
        const Json content = ReadAuthored(world / name);
        Proof proof(world / name, content, rules);
        ReadReferences(content, proof);
        ReadPacks(content, packs, proof);
        if (readMore) readMore(content, proof);
        add(proof.Slips());
    }
    add(ReadKeeps(world / "keeps.json", rules));
    add(ReadPageOfRules(pages / "rules.json", rules));
    const Json areas = ReadAuthored(world / "areas.json");
    add(ReadAreas(world, areas, packs, rules, levels));
    // Uses the same `areas` that were just checked. Slips found there don't stop the levels from
    // being checked.
    const Surroundings around = Around(world, areas, rules, levels);
    for (const auto& [name, level] : levels.All()) {
        LevelProof proof(world / "levels" / (name + ".json"), level, rules, around);
        // Packs are checked through the level's own proof, so these slips are reported under the
        // level's file with the others.
        ReadPacks(level.Authored(), packs, proof);
        add(proof.Slips());
    }
    if (slips.empty()) return;
    std::string told;
    for (const std::string& slip : slips) told += (told.empty() ? "" : "\n") + slip;
    throw std::runtime_error(told);
}
