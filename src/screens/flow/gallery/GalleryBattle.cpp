/*
 * Opens a single overlay of a battle, or the summary after one, on a board filled from an asset
 * instead of by a server. OnShowPre reads the data and enters the heroes, and has to run before
 * anything is opened. Each opening then waits for the content, next for the board, and only then
 * shows its overlay or summary. The way back is a callback or one of the BattleExits functions,
 * which show this screen again. The handle _opening holds the routine of the latest opening, so
 * that a new one can stop it.
 */
#include "screens/flow/gallery/GalleryBattle.h"

#include "battle/board/BattleBoard.h"
#include "battle/board/BattleBoxes.h"
#include "battle/board/BattleStory.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "engine/authored/Registry.h"
#include "engine/core/AssetFiles.h"
#include "screens/battle/panel/PanelInGame.h"
#include "screens/battle/rewards/PanelGameSummary.h"
#include "screens/flow/gallery/GalleryContent.h"
#include "state/battles/ServerGameUser.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/cards/ServerHero.h"
#include "state/hub/GameManager.h"

#include <map>

AUTHORED(GalleryBattle, GUIScreen, Panel, Summary, OpenOverlay, OpenRewards);

namespace {

// Bundles what the overlays take, because the functions in the table below are plain pointers and
// cannot capture anything.
struct Kept {
    engine::Json Data{};
    RecordList<ServerCard> Cards{};
    std::vector<engine::Ref<GameHero>> Heroes{};
    std::function<void()> Done{};
    // Fits Done to boxes that report a choice, and drops the choice. It copies Done, because the
    // Kept it came from is gone by the time the player chooses.
    std::function<void(int32_t)> Chosen() const {
        return [done = Done](int32_t) { done(); };
    }
};

BattleStory& Story() { return BattleStory::Instance(); }
BattleBoxes& Boxes() { return BattleBoxes::Instance(); }

// Shows two bubbles at once, so that two styles can be compared. The speakers are heroes 1 and 3,
// from the order in which ShowOverlay fills the list, and a minute leaves time to look.
void ShowBubbles(const Kept& kept, const char* style, const char* otherStyle) {
    constexpr float Minute = 60;
    Story().ShowBubble({.Speaker = kept.Heroes[0]->SpeechPosition(),
                        .Text = "In the drowned rows somebody begins to clap. <m>Then</m> all of them do.",
                        .Style = style,
                        .Seconds = Minute});
    Story().ShowBubble({.Speaker = kept.Heroes[1]->SpeechPosition(),
                        .Text = "Hush.",
                        .Style = otherStyle,
                        .Seconds = Minute});
}

// The keys are the names that OpenOverlay takes. An entry that passes on neither kept.Done nor
// kept.Chosen() gives its overlay no callback that leads back here.
const std::map<std::string, void (*)(const Kept&)> Overlays{
    {"bubbles", [](const Kept& kept) { ShowBubbles(kept, "D", "DEAD"); }},
    {"bubbles2", [](const Kept& kept) { ShowBubbles(kept, "DEM", "ELF"); }},
    {"bubbles3", [](const Kept& kept) { ShowBubbles(kept, "ELFS", "FAE"); }},
    {"bubbles4", [](const Kept& kept) { ShowBubbles(kept, "MAGE", "ORC"); }},
    {"texts",
     [](const Kept&) {
         // The three texts are handed over one after another without a wait between them.
         for (const char* text :
              {"<m>Little Dunnock</m>", "Here lay Little Dunnock: nine farms, two feuds and a pond.",
               "The houses are gone. Nobody has told the pond: it still shows them."})
             Story().ShowTextBox(text);
     }},
    {"note",
     [](const Kept& kept) {
         Story().ShowNote(
             {.Title = "Earlier Copies",
              .Pages = {"The first: dragons left out, for want of room.\nThe second: giants left out.",
                        "The third: goblins entered in a hurry."}},
             kept.Done);
     }},
    {"timer",
     [](const Kept&) {
         Story().ShowTimer("The ferry is on the other side", "Shouting does not help. It has been tried.",
                           60);
     }},
    {"black",
     [](const Kept& kept) {
         Story().ShowBlack(4, "The ink went home. So did the debts, the mice and four husbands.", kept.Done);
     }},
    {"question",
     [](const Kept& kept) {
         Story().ShowDialogue("The ferry costs. Two coins, forty, or the reason why you came.",
                              kept.Data["question"], -1, kept.Chosen());
     }},
    {"speakers",
     [](const Kept& kept) { Story().ShowDialogueInitiate(kept.Data["speakers"], kept.Chosen()); }},
    {"stages", [](const Kept& kept) { Story().ShowDialogueNextLevel(kept.Data["stages"], kept.Chosen()); }},
    {"shop",
     [](const Kept& kept) {
         Boxes().ShowShop({.Offered = kept.Cards,
                           .Title = "Under the Bridge",
                           .Subtitle = "Everything fell off something",
                           .Text = "No questions, no change.",
                           .Done = kept.Done});
         Boxes().EnableShop(false, true);  // the player can only leave, as no server sells cards
     }},
    {"shuffle",
     [](const Kept& kept) {
         // The deck size is four below the required one.
         Boxes().ShuffleDeck({.DeckSize = 46, .DeckSizeReq = 50, .Added = kept.Cards}, kept.Done);
     }},
    {"raid",
     [](const Kept& kept) {
         Boxes().ShowWarIntro(
             {.Defender = "Annabelle of the Long Name", .Heroes = kept.Heroes, .Defence = kept.Cards},
             kept.Done);
     }},
    {"tips",
     [](const Kept& kept) {
         Boxes().ShowTips({"A hero who has not moved hits harder.", "Cards that you discard come back."},
                          kept.Done);
     }},
    {"pack", [](const Kept& kept) { Boxes().ShowPackCards(kept.Cards, kept.Done); }},
    {"loading", [](const Kept&) { BattlePanel::Instance().ShowLoadRewards("Collecting the loot"); }},
    {"retry",
     [](const Kept& kept) {
         BattlePanel::Instance().ShowLoadRewardsRetry("Failed to collect loot.", kept.Done);
     }},
    {"next", [](const Kept& kept) { BattlePanel::Instance().ShowContinuePanel(kept.Done, kept.Done); }},
    {"pause", [](const Kept&) { PanelInGame::Instance->ClickPauseMenu(); }},
};

}  // namespace

// From here on the ways out of a battle lead to this screen, until OnDestroyed takes it back.
void GalleryBattle::OnAwake() { BattleExits::Use(this); }
void GalleryBattle::OnDestroyed() {
    // Comes before the base class cleans up, so that no battle can call a screen that is gone.
    BattleExits::Forget(*this);
    GUIScreen::OnDestroyed();
}

void GalleryBattle::OnShowPre() {
    // Data and heroes are set up once; later showings keep them.
    if (_data) return;
    // A missing asset is parsed as an empty object, since there would be no text to parse
    // otherwise.
    _data =
        engine::Json::Parse(engine::ReadAsset("templates/screens/flow/gallery/Battle.json").value_or("{}"));
    ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    // The campaign finds its heroes by ID, so each one is entered under the ID from its own
    // record.
    for (const engine::Json& hero : _data["heroes"].Elements())
        campaign->Heroes.Set(hero["ID"].Int(), std::make_shared<ServerHero>(hero));
}

// ---- the board --------------------------------------------------------------------------------------------

void GalleryBattle::WhenBoardStands(Callback then) {
    WhenContentIsLoaded(*this, [this, then = std::move(then)] {
        // Stops an opening that is still waiting, so that a second press replaces the first
        // instead of running beside it.
        _opening.Stop();
        _opening = engine::StartRoutineFor(*this, LoadBoard(then));
    });
}

// Takes the callback by value, because the routine goes on after its caller has returned.
engine::Routine GalleryBattle::LoadBoard(Callback then) {
    LevelManager& board = *LevelManager::Instance;
    board.Host().SetActive(true);
    // A level that is already loaded is used again, so only the first opening pays for the
    // loading. The wait below then ends without delay.
    if (!BattleBoard::Instance().IsLevelLoaded()) board.Init(_data["battle"]);
    co_await engine::Until([] { return BattleBoard::Instance().IsLevelLoaded(); });
    then();
}

// ---- overlays and screens ---------------------------------------------------------------------------------

void GalleryBattle::OpenOverlay(const std::string& name) {
    // Runs as the last step of LoadBoard. The handle passes to the new routine, so a later press
    // stops the wait for the panel.
    WhenBoardStands([this, name] { _opening = engine::StartRoutineFor(*this, ShowOverlay(name)); });
}

// The name is a copy for the same reason as the callback of LoadBoard: a reference might not last
// through the wait.
engine::Routine GalleryBattle::ShowOverlay(std::string name) {
    Panel->ShowWhenFree();
    // Both conditions count, as a panel can be visible while it is still moving in.
    co_await engine::Until([this] { return Panel->IsVisible() && !Panel->InTransition(); });
    BattlePanel::Instance().ModalEnable({}, 0);  // blocks orders, as no server answers them
    Kept kept{.Data = _data, .Done = [this] { ShowWhenFree(); }};
    // The cards are made anew for each opening, so changes that an overlay makes to them do not
    // reach the next one.
    for (const engine::Json& card : _data["cards"].Elements())
        kept.Cards.push_back(std::make_shared<ServerCard>(card));
    // The order matters: places 0, 1 and 2 hold heroes 1, 3 and 2, and ShowBubbles uses the first
    // two. The board has to have all three.
    for (const int32_t hero : {1, 3, 2}) kept.Heroes.emplace_back(BattleBoard::Instance().GetHero(hero));
    // An unknown name throws here. Kept ends with this routine, so an overlay must not hold on to
    // a reference to it.
    Overlays.at(name)(kept);
}

void GalleryBattle::OpenRewards(const std::string& name) {
    WhenBoardStands([this, name] {
        ServerGame& game = *BattleBoard::Instance().Game();
        // Both fields are written on each opening, so nothing is left over from the last one.
        // "defeat" gives a lost duel, "raid" a won duel, and any other name a won campaign battle.
        game.CurrentUser()->Status = name == "defeat" ? UserStatus::Lose : UserStatus::Win;
        game.Type = name == "raid" || name == "defeat" ? GameType::Duel : GameType::Campaign;
        // The same name picks the rewards in the data, so each name needs its entry under
        // "claims".
        Summary->SetRewardsJSON({}, _data["claims"][name]);
        Summary->ShowWhenFree();
    });
}
