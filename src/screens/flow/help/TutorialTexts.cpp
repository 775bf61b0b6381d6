/*
 * Supplies the words that the help boxes show. One function builds the whole table from fixed
 * literals, keyed by trigger, and leaves an empty page for the two helps whose wording depends on
 * the player's options or on the server's rules. The other function fills those pages in the
 * member table _tutorials, so the table has to be in place first and the fill has to run before
 * either of the two is shown. Colour, size and line height are written as tags inside the strings.
 */
#include "screens/flow/help/Tutorial.h"
#include "state/codes/ServerConst.h"
#include "state/hub/GameManager.h"
#include "state/player/GameOptions.h"
#include "state/rules/ServerRules.h"

#include <fmt/format.h>

// The texts of the helps. RefreshDynamicTutorials writes two of them again before each show.

std::map<Tutorial::Trigger, Tutorial::TutorialSection> Tutorial::MakeSections() {
    // Each row is a trigger, then a title and a braced list of pages. Neighbouring literals
    // without a comma between them are joined by the compiler into a single page, so a stray comma
    // inside a text would split it into two pages, and the box shows just the first. Line breaks
    // come from the \n in the literals, not from the layout of the source. The map sorts by
    // trigger, so the order of the rows has no effect, but a trigger listed twice would keep one
    // row and lose the other.
    return {
        {Trigger::Cards,
         {"Ability Cards",
          {"You gained new Ability Cards by levelling up a hero!\n"
           "Cards must be added to your Party to be available in combat. This can be done "
           "after combat, or in Party Management in the main menu.\n"
           "<color=white>Tap on your new cards and add them to your Party.</color>"}}},
        {Trigger::ChestFound,
         {"Treasure Chest",
          {"Your enemies are guarding a Treasure Chest!\n"
           "Alas, the ancient protective magics placed on it are failing, and it is clear the eldritch "
           "energies will shortly devour the chest and its contents!\n"
           "<color=white>Bash the chest open within <#20B71BFF>4 turns</color> to "
           "loot it."}}},
        {Trigger::ChestOpen,
         {"Treasure Chest",
          {"The chest is broken open!\n"
           "Now it only remains to defeat the enemies to secure and claim the treasure.\n"
           "<color=white>Win the encounter to claim the chest loot - if you are "
           "defeated, the loot is lost."}}},
        {Trigger::ClanQuest,
         {"Clan Quests",
          {"This is a co-operative clan quest.\n"
           "Once initiated, your clan has 7 days to complete it. Every time a clan member defeats the "
           "area, 1 point is added to the Victory Bar.\n"
           "<color=white>Fill the Victory Bar and all participating clan members will receive the "
           "Quest Reward!"}}},
        {Trigger::Classes,
         {"Hero Classes",
          {"Every hero belongs to a class:\n"
           "<line-height=30%><#A1CD88>Archer</color>     <#E2917F>Fighter</color>     "
           "<#89B7DB>Mage</color>     <#E6C484>Priest</color>     <#B699DB>Rogue</color>\n"
           "</line-height>\n"
           "A hero can only play cards belonging to his own class, as well as "
           "<#C1CCD6>Classless</color> cards, which can be played by all heroes."}}},
        {Trigger::DeckSize, {"Deck Size", {""}}},
        {Trigger::Enemies,
         {"Enemies",
          {"You will meet lots of enemies and they can quickly overwhelm you.\n"
           "Most enemies will focus their attacks on the Hero that is closest to them, or the weakest "
           "looking Hero if there are several.\n"
           "Select melee enemies to see how far they can move and keep out of their way, and place your "
           "heroes behind tall cover to make it harder for ranged enemies to hit them.\n"
           "<color=white>Keep your Fighter near the enemies and your Mage as far from them as "
           "possible."}}},
        {Trigger::Equipment,
         {"Equipment",
          {"You have obtained equipment items!\n"
           "Each hero can equip both a weapon and an armor item, which will provide their benefits at all "
           "times and never expire.\n"
           "<color=white>Equip Aldwen with sword and armor before continuing.</color>"}}},
        {Trigger::HeroDead,
         {"Vengeance Cards",
          {"A hero has fallen, but his companions will avenge him!\n"
           "All cards in your hand and deck belonging to the defeated class will be converted to "
           "Vengeance Cards, according to their rarity.\n"
           "<color=white>Vengeance Cards cost no mana and can be played by all "
           "classes."}}},
        {Trigger::HeroNew,
         {"New Hero",
          {"You have gained a new hero! This requires new decisions from you, as each hero Party can only "
           "contain 3 heroes.\n"
           "However, you can set up multiple Parties with different hero combinations, to combine their "
           "strengths in different ways.\n"
           "<color=white>To use your new hero, go to the Party screen and either create a new "
           "Party, or replace a hero in an existing Party."}}},
        {Trigger::Inspect, {"Inspecting", {""}}},
        {Trigger::MoveAttack,
         {"Move & Attack",
          {"Tap on your hero to select him.\n"
           "Every turn, each hero can MOVE, ATTACK and SPRINT:\n"
           "<size=-4>- MOVE must be done before attacking.\n"
           "- ATTACK can target adjacent enemies.\n"
           "- SPRINT can be done before or after attacking, but will leave the hero Unbalanced, reducing "
           "armor."}}},
        {Trigger::PlayCards,
         {"Playing Cards",
          {"Your heroes can spend <#FFDA00FF>MANA</color> to PLAY CARDS and unleash powerful effects:\n"
           "<size=-4>- ATTACK CARDS (marked by a RED STAR) are used to initiate attacks and will consume "
           "the hero's attack for the turn.\n"
           "- OTHER CARDS can be played at any time, as long as the mana cost is met.\n"
           "<color=white>To PLAY A CARD, tap the card in your hand and then tap "
           "the glowing card again."}}},
        {Trigger::RangeAttack,
         {"Ranged Attacks",
          {"Ranged heroes can attack any enemies that are within their attack range and in line of "
           "sight.\n"
           "If a ranged hero attacks an adjacent enemy, the attack will do reduced damage. Most ranged "
           "ATTACK CARDS cannot hit adjacent enemies at all.\n"
           "When moving a ranged hero, tiles that can be hit are displayed in <#FF7A66>red</color>."}}},
        {Trigger::Renown,
         {"Renown",
          {"By acting as support to your fellow clan members, your heroes can gain Renown.\n"
           "Every time your hero is selected by a clan member as support during a battle, the hero will "
           "accumulate 1 Renown Point.\n"
           "Obtain enough Points and the Hero's Renown Rank will increase.\n"
           "<color=white>Each of the 3 Ranks will cause one of the hero's Skills to be upgraded."}}},
        {Trigger::Skill,
         {"Hero Skills",
          {"One of your heroes has gained a Skill upon levelling up!\n"
           "Skills are permanent cards that are always in effect on the hero and cannot be removed by any "
           "means.\n"
           "<color=white>Every hero's Skills are unique, and are gained at levels "
           "5, 10 and 15."}}},
    };
}

// Replaces the pages as a whole instead of appending, so repeated calls leave one page per help
// and pick up a changed option or rule. The text on inspecting comes first because it can be
// written without the server's rules; the text on deck size needs them and is skipped while they
// are absent.
void Tutorial::RefreshDynamicTutorials() {
    // May be null, which the next line handles, so this method can run before the options exist.
    const GameOptions* options = GameOptions::Instance.Get();
    // Without options the long press is assumed. With options the text follows the setting:
    // Inspect gives "LONG PRESS on any creature", another value gives "TAPPING the creature
    // AGAIN".
    const bool byLongPress = !options || options->Longpress == LongpressOption::Inspect;
    // Just the pages are assigned, so the title "Inspecting" from MakeSections stays. If the row
    // were absent, operator[] would create one with an empty title. Unlike the fixed texts above,
    // this one is a format string: a literal brace in it would have to be doubled, and each {}
    // needs its argument.
    _tutorials[Trigger::Inspect].Pages = {fmt::format(
        "Equipment, cards played and other effects are listed for all heroes and enemies when you select "
        "them.\n"
        "For more details, you can INSPECT a selected creature, tapping their name in the top left corner, "
        "or by {}.\n"
        "<color=white>Make sure to inspect your enemies, as it may reveal important "
        "abilities or weaknesses.",
        byLongPress ? "LONG PRESS on any creature" : "TAPPING the creature AGAIN")};
    // A null result means that there are no rules to quote yet.
    const ServerRules* rules = Quillvane::GameManager::Rules();
    // Leaves the page on deck size as it was: empty if no earlier call had the rules, else with
    // the numbers of that call.
    if (!rules) return;
    // Zero or less means that there is no minimum per hero to tell the player about.
    const int32_t own = rules->Deck_MinCardsPerHero;
    // The four arguments fill the four gaps in order: the largest deck, a clause on class cards,
    // the number of Mythic cards and a last bullet. The clause and the bullet depend on the
    // minimum per hero. With 0 both are empty strings, so the sentence runs straight on from "50
    // cards" to "will be padded" and the list ends after its first bullet. With 10 the list gains
    // "- at least 10 class cards per hero". The bullet brings its own leading line break, so no
    // blank line remains when it is left out.
    _tutorials[Trigger::DeckSize].Pages = {fmt::format(
        "A deck can contain up to {} cards. Any deck of less than 50 cards{} will be padded with Basic Cards "
        "to reach that size.\n"
        "A deck can contain a maximum of 4 copies of a single card, except for Mythic cards, of which {} are "
        "allowed per class.\n"
        "<color=white>To avoid Basic Cards:\n"
        "- at least 50 cards in your deck{}",
        rules->DeckSizeMaximum, own > 0 ? ", or with less than 10 class cards per hero," : "",
        ServerConst::MythicAllowedPerClassInDeck,
        own > 0 ? fmt::format("\n- at least {} class cards per hero", own) : "")};
}
