// The keys of the files that are written by hand. A new key has to be added here.
#include "base/authored/Authored.h"

#include <algorithm>
#include <iterator>

namespace {

// Option points to Step before Step is defined, and Step points back to Option, so one of them has
// to be declared ahead. A shape stores only addresses of others, so the pointers hold even where
// the shape they name is constructed later.
extern const Shape Reward, Step;

// ---- cards ------------------------------------------------------------------------------------------------

const Shape While{.Texts = "resist",
                  .Numbers =
                      "armor armorMissile damage damageMelee damageMissile crit life move range sprint "
                      "ca cm cpc dr firm healing icr io na npr nt nto prc sick st"};
// Scene steps take these keys over through More, so a key added here is allowed in scenes as well
// as in cards.
const Shape BattleStep{.Texts =
                           "heal power damage give leave ready spawn ground break to if of element at size "
                           "twice way but",
                       .Numbers =
                           "draw discard recover fetch lift push jump swap block sight for near "
                           "most upgraded more"};
// "ally falls" can contain a space because each Part names one whole key; in Texts or Numbers the
// space would make two keys of it.
const Shape On{.Objects = {{"start", &BattleStep},
                           {"end", &BattleStep},
                           {"attack", &BattleStep},
                           {"hit", &BattleStep},
                           {"struck", &BattleStep},
                           {"ally falls", &BattleStep}}};
const Shape MoreDamage{.Texts = "per if", .Numbers = "near times is"};
const Shape Hits{.Texts = "crit", .Numbers = "pierce", .Objects = {{"more", &MoreDamage}}};
// A card reaches this shape twice: through More for its own level, and under "upgraded". So "once"
// can stand in both places, while "price", which belongs to Card itself, is unknown inside
// "upgraded".
const Shape Does{.Texts = "mods",
                 .Numbers = "once",
                 .Objects = {{"does", &BattleStep}, {"while", &While}, {"on", &On}, {"hits", &Hits}}};
const Shape Ally{.Texts = "model figure ai", .Numbers = "life armor range damageMelee damageMissile"};
const Shape Card{.Texts =
                     "name type main sub image class attack target text playTarget expireTotal expire "
                     "markers effectBefore effect effectOngoing priceType upgradedText craft shows",
                 .Numbers =
                     "id catalogue upgrade rarity scope power attackValue owner exhausted inactive "
                     "number numberUpgraded price upgradedPower upgradedAttackValue unique teaches basic",
                 .Objects = {{"upgraded", &Does}, {"unit", &Ally}},
                 .More = &Does};
const Shape Cards{.Texts = "fields upgradedFields", .Objects = {{"defaults", &Card}, {"cards", &Card}}};

// ---- levels -----------------------------------------------------------------------------------------------

const Shape Reward{.Texts = "t tt name image",
                   .Numbers = "id n v l o",
                   .Objects = {{"slots", &Reward}, {"inside", &Reward}, {"instead", &Reward}}};
// Stands under a name in a level's "units" but directly in its "waves", so both take the same
// keys.
const Shape Unit{.Texts = "id is name figure at side",
                 .Numbers = "size up cards keeps stays hidden",
                 .Objects = {{"holds", &Reward}}};
// In {"wolf": {"size": 2}}, "*" accepts the name "wolf", and the object inside is checked as a
// Unit.
const Shape Units{.Objects = {{"*", &Unit}}};
// "do" leads back to Step, whose "opt" leads here again, so the shapes form a cycle and choices
// can nest to any depth. Code that walks the shapes has to follow the file's own nesting, or it
// would not end.
const Shape Option{.Texts = "t d ci hid pos style leads", .Numbers = "id once x", .Objects = {{"do", &Step}}};
const Shape Goods{.Numbers = "card n c"};
const Shape Speaker{.Texts = "n c p"};
// "d" is an object here and in Step, but a text in Option: each shape settles the kind of a key
// for itself.
const Shape Asker{.Texts = "hid pos ttl", .Objects = {{"d", &Speaker}}};
// Steps of scenes: what happens in the story and what clients show, as well as all steps of battles.
const Shape Step{.Texts =
                     "t tlk ams unit is name figure show remove side note skip end crate image title "
                     "stitle a align cmd dtn dur gui hid hids into key lan lm look lt o p perr pos stl "
                     "time ttl tutid txc txl txt val",
                 .Numbers = "up cards keeps stays hidden open dsins again pc bought",
                 .Objects = {{"get", &Reward},
                             {"pay", &Reward},
                             {"holds", &Reward},
                             {"opt", &Option},
                             {"cs", &Goods},
                             {"asks", &Asker},
                             {"d", &Speaker}},
                 .More = &BattleStep};
const Shape Scene{.Texts = "when if", .Objects = {{"do", &Step}}};
const Shape Zones{.Texts = "*"}, Objects{.Objects = {{"zone", &Zones}}};
const Shape Modifiers{.Numbers = "*"};  // a number for each part of the board, such as "lights"
const Shape Options{.Texts = "tags"};
const Shape Kinds{.Texts = "*"};
// Describes a whole file from the "levels" folder and, through Keep, each numbered entry of the
// keeps file, so a key added here is allowed in both.
const Shape Level{.Texts = "title stake board options music start os tags goal time",
                  .Numbers = "box level ownFirst top every",
                  .Objects = {{"names", &Kinds},
                              {"units", &Units},
                              {"waves", &Unit},
                              {"scenes", &Scene},
                              {"won", &Reward},
                              {"obs", &Objects},
                              {"lmd", &Modifiers},
                              {"lo", &Options}}};

// ---- the world --------------------------------------------------------------------------------------------

const Shape Creature{.Texts = "name figure stats plays", .Numbers = "crit points chest"};
// The names of creatures are free, so a misspelt name is no slip; the keys inside each creature
// are checked.
const Shape Creatures{.Objects = {{"*", &Creature}}};
// Has the keys of a single hero at its top level, which fits a file that is a list, since a list
// counts as its items. Areas is built the same way.
const Shape Heroes{.Texts = "name short model class stats", .Numbers = "id crit skills lends"};
const Shape DeckOfArea{.Numbers = "t h"};
// {"3": {"n": 5}} fits: the key has to be a number, and its object is checked as a Reward.
const Shape Prizes{.Objects = {{"#", &Reward}}};
const Shape Ends{.Texts = "*"};
const Shape Areas{.Texts = "name icon pos text after goal type properties",
                  .Numbers = "id level levels ownFirst parent hero toll days needs triesOfDay life attacks",
                  .Objects = {{"rewards", &Reward},
                              {"challenge", &Reward},
                              {"deck", &DeckOfArea},
                              {"prizes", &Prizes},
                              {"ends", &Ends}}};
// More lets a keep use a level's keys side by side with "defence", not in an object of their own.
const Shape Keep{.Texts = "defence", .More = &Level}, Keeps{.Objects = {{"#", &Keep}}};

// Key and value are both numbers, as in {"101": 2}: "#" demands it of the key, and standing in
// Numbers demands it of the value.
const Shape Numbered{.Numbers = "#"};
const Shape Deck{.Texts = "name", .Numbers = "heroes worn", .Objects = {{"cards", &Numbered}}};
const Shape OwnKeep{.Numbers = "level cards"};
const Shape Start{.Numbers = "gold gems war heroes",
                  .Objects = {{"decks", &Deck}, {"cards", &Numbered}, {"keep", &OwnKeep}}};
const Shape GiftOfBattle{.Texts = "text", .Objects = {{"rewards", &Reward}}};
const Shape Gifts{.Objects = {{"login", &Reward}, {"battles", &GiftOfBattle}}};

const Shape Rights{.Texts = "leader officer veteran member recruit"};
const Shape Clan{.Texts = "name desc message invite", .Numbers = "score"};
const Shape Clans{.Objects = {{"rights", &Rights}, {"clans", &Clan}}};
const Shape Villagers{.Texts = "names places lines answers"};

const Shape Deed{.Texts = "deed text", .Numbers = "points times"};
const Shape Place{.Numbers = "worst points", .Objects = {{"rewards", &Reward}}};
// Goals and extras share one shape, as do tiers and milestones, so a key added for one of a pair
// is accepted in the other too.
const Shape Event{
    .Texts = "name text",
    .Objects = {{"goals", &Deed}, {"extras", &Deed}, {"tiers", &Place}, {"milestones", &Place}}};
const Shape Events{.Numbers = "everyHours lastsHours", .Objects = {{"events", &Event}}};

const Shape Earning{.Numbers = "hours card n"};
// The five keys are spelt out instead of using "*", so "r5" is a slip. A full path in the war file
// runs through "earnings", "level", "r2" and "hours".
const Shape Rarities{
    .Objects = {{"r0", &Earning}, {"r1", &Earning}, {"r2", &Earning}, {"r3", &Earning}, {"r4", &Earning}}};
const Shape Kept{
    .Objects = {{"level", &Rarities}, {"ally", &Rarities}, {"banner", &Rarities}, {"landmark", &Rarities}}};
const Shape War{.Objects = {{"earnings", &Kept}}};

const Shape ForSale{.Texts = "c", .Numbers = "a", .More = &Reward};
const Shape Shelf{.Numbers = "places", .Objects = {{"from", &ForSale}}};
// Costs repeats these three keys, so a new shelf that has a stocking cost must be added to both.
const Shape Shelves{.Objects = {{"G", &Shelf}, {"GE", &Shelf}, {"W", &Shelf}}};
const Shape Costs{.Numbers = "G GE W"};
const Shape Bought{.Numbers = "gems gemsDay days pack card"};
const Shape Product{.Texts = "name t i p idGP", .Numbers = "ID c hours", .Objects = {{"is", &Bought}}};
const Shape Products{.Objects = {{"GMS", &Product}, {"MSC", &Product}, {"PRM", &Product}, {"STP", &Product}}};
const Shape Store{.Texts = "merchant",
                  .Numbers = "stockingHours",
                  .Objects = {{"shelves", &Shelves}, {"stockingCost", &Costs}, {"products", &Products}}};

// The keys are file names without their extension. A name should stand here once, since the search
// stops at the first match.
const Shape::Part Files[] = {{"areas", &Areas},         {"cards", &Cards},         {"clans", &Clans},
                             {"creatures", &Creatures}, {"events", &Events},       {"gifts", &Gifts},
                             {"heroes", &Heroes},       {"keeps", &Keeps},         {"start", &Start},
                             {"store", &Store},         {"villagers", &Villagers}, {"war", &War}};

}  // namespace

// Returns a pointer to a constant of this file, which the caller must not delete, or null for a
// file name without a shape.
const Shape* ShapeOf(const std::filesystem::path& path) {
    // The folder is tested before the name, so a level called "cards" is still checked as a level
    // and not as the card file.
    if (path.parent_path().filename() == "levels") return &Level;
    // Folder and extension play no part here: "store.json" is looked up as "store". Upper and
    // lower case must match.
    const auto file = std::ranges::find(Files, path.stem().string(), &Shape::Part::Key);
    return file == std::end(Files) ? nullptr : file->Keys;
}
