// Whole battles on the local server, without a window: from the order that begins one until its loot is
// taken.
#include "ServerBattle.h"
#include "battle/figures/units/TileIcon.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "cards/widget/GUICard.h"
#include "foundation/look/GameConfig.h"
#include "state/battles/ServerGameUser.h"
#include "support/Riches.h"

#include <cstdlib>
#include <limits>
#include <random>
#include <set>

namespace {

// Taps what the board offers the player. A random hero plays a random card; without a card he attacks a
// random target, and without a target he walks as near to an enemy as he can. When no hero can do anything,
// the turn ends.
class SeededPlayer {
  public:
    // _face is an inactive card whose Card is swapped for each candidate, just to ask GUICard
    // whether a hero can play it.
    SeededPlayer(LevelManager& board, uint32_t seed) : _board(board), _random(seed) {
        engine::Object& face = engine::Object::Create("Card");
        face.SetActive(false);
        _face = face.Add<GUICard>();
    }

    // Does one thing per call, so the caller must wait until the board takes orders again before
    // calling it anew. A card begun by PlayCard is aimed in a later call, once IsPlayingCard is
    // true.
    void Act() {
        if (_board.Choice.IsPlayingCard()) return Aim();
        for (GameHero* hero : Shuffled(_board.PlayerHeroes())) {
            if (hero->Life() < 1) continue;
            // Strike and Walk go by the tiles the board shows, so the hero has to be selected
            // before them.
            hero->Select();
            if (PlayCard(*hero) || Strike() || Walk(*hero)) return;
        }
        // The tries count for one turn. Without this, cards tried now would be left out in all
        // later turns.
        _tried.clear();
        _board.EndTurn();
    }

  private:
    using Action = OverlayTile::ClickAction;

    // Works on a copy, so the caller's list keeps its order and a temporary can be passed.
    template <class List>
    List Shuffled(List list) {
        std::shuffle(list.begin(), list.end(), _random);
        return list;
    }
    // Plays a card. Each hero tries a card only once a turn, as it may find no target.
    bool PlayCard(GameHero& hero) {
        LevelManager::Cards cards = _board.Table.PlayerHand();
        if (hero.GetStat(Stat::PotionsLeftInTurn) > 0) AddPotions(cards);
        for (const auto& card : Shuffled(cards)) {
            _face->Card = card;
            std::string why;
            // The insert stands last, so a pair of hero and card is noted only if the card passes
            // the other checks. It yields false if the pair was tried before, and the card is
            // skipped.
            if (!_face->CanPlay(&hero, false, why) || !GUICard::WhyInVain(*_face->Card, hero).empty() ||
                !_tried.insert({hero.HeroID, card->CardID}).second)
                continue;
            _board.Table.PlayCard(card);
            return true;
        }
        return false;
    }
    void AddPotions(LevelManager::Cards& cards) const {
        const auto& allowed = _board.Game()->CurrentUser()->Consumables;
        for (const auto& [id, card] : Quillvane::GameManager::Campaign()->Cards) {
            const bool heals = card->SubType == CardSubType::Heal;
            // A potion must be in stock and its kind still allowed to the user: a healing one
            // needs Number above 0 and a "heal" count above 0.
            if (card->MainType == CardMainType::Consumable && card->Number > 0 &&
                (heals || card->SubType == CardSubType::Power) && allowed.Get(heals ? "heal" : "power") > 0)
                cards.push_back(card);
        }
    }
    void Aim() {
        const auto tiles = Shuffled(Shown(false));
        // If there is no target or the tap is refused, the card is put away. Otherwise
        // IsPlayingCard would stay true and each Act would end up here again; _tried keeps the
        // hero from picking the same card once more this turn.
        if (tiles.empty() || !_board.TileManager->ClickTile(*tiles.front(), false))
            _board.Choice.PutCardsAway();
    }
    bool Strike() {
        const auto tiles = Shuffled(Shown(false));
        return !tiles.empty() && _board.TileManager->ClickTile(*tiles.front(), false);
    }
    bool Walk(const GameHero& hero) {
        OverlayTile* best = nullptr;
        // Starts with the hero's present distance, so only a nearer tile is taken. At distance 4
        // with tiles at 3, 2 and 2, the first 2 in shuffled order wins; if no tile is nearer, he
        // stays and Act asks the next hero.
        int32_t least = Distance(hero.Pos());
        for (OverlayTile* tile : Shuffled(Shown(true)))
            if (const int32_t distance = Distance(tile->Pos); distance < least) best = tile, least = distance;
        return best && _board.TileManager->ClickTile(*best, false);
    }

    // Splits the visible tiles in two: those whose Action2 is Move, and all others, which Aim and
    // Strike treat as targets. The bounds are inclusive, and places without a tile are skipped.
    std::vector<OverlayTile*> Shown(bool toWalk) const {
        std::vector<OverlayTile*> tiles;
        for (int32_t x = _board.LevelBounds.MinX; x <= _board.LevelBounds.MaxX; ++x)
            for (int32_t y = _board.LevelBounds.MinY; y <= _board.LevelBounds.MaxY; ++y)
                if (OverlayTile* tile = _board.TileManager->GetTile({x, y});
                    tile && tile->IsVisible && (tile->Action2 == Action::Move) == toWalk)
                    tiles.push_back(tile);
        return tiles;
    }
    // The distance to the nearest enemy.
    int32_t Distance(const Coordinate& from) const {
        // The larger of the two differences counts, so a diagonal step is one: from 2,2 to 5,3 it
        // is 3. Without a living enemy the maximum remains, no tile is nearer, and Walk does
        // nothing.
        int32_t least = std::numeric_limits<int32_t>::max();
        for (const GameHero* enemy : _board.GetHeroes())
            if (enemy->IsEnemy() && enemy->Life() > 0)
                least = std::min(
                    least, std::max(std::abs(enemy->Pos().X - from.X), std::abs(enemy->Pos().Y - from.Y)));
        return least;
    }

    LevelManager& _board;
    std::mt19937 _random;
    engine::Ref<GUICard> _face{};
    std::set<std::pair<int32_t, int32_t>> _tried{};
};

// The names of all levels of the campaign, such as "6.1".
std::vector<std::string> LevelNames() {
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(SOURCE_DIR "/localserver/world/levels"))
        if (file.path().extension() == ".json") names.push_back(file.path().stem());
    // A directory is listed in no particular order, but SetUp picks a level by its index, so a
    // seed means the same level only after sorting. The order is that of text: "10.1" comes before
    // "2.1".
    std::sort(names.begin(), names.end());
    return names;
}

// QUILLVANE_BATTLES=50 plays 50 battles instead of 4.
int Battles() {
    const char* wanted = std::getenv("QUILLVANE_BATTLES");
    // stoi throws if the text does not begin with a number.
    return wanted ? std::stoi(wanted) : 4;
}

}  // namespace

class WholeBattlesTest : public ServerBattleTest, public testing::WithParamInterface<int> {
  protected:
    // Begins the next level after a level without a fight.
    struct Onwards : Reloads {
        // Counts the summary for IsOver and calls BattleExits directly, so the line of
        // Twins::Exits is not written.
        void ShowSummary(const engine::Json& claim, Callback completed) override {
            ++Summaries;
            BattleExits::ShowSummary(claim, std::move(completed));
        }
        void ShowMap(bool) override { IsOnMap = true; }
        void NextBattle(int32_t after) override {
            // Stays in Area, which SetUp must have set before a battle begins.
            Quillvane::GameManager::Instance->Battles.NewGameSingle(Area, 0, after, {}, nullptr);
        }
        int32_t Area = 0;
        int Summaries = 0;
        bool IsOnMap = false;
    };
    // Chooses a random open answer: with the first one, some talks would repeat for ever.
    struct Talks : Twins::Story {
        // Separate from the player's generator, though with the same seed, so the number of talks
        // does not change which taps follow.
        std::mt19937 Random{static_cast<uint32_t>(GetParam())};
        void ShowDialogue(const std::string& lastText, const engine::Json& options, int32_t forced,
                          Choice chosen) override {
            std::vector<int32_t> open;
            for (const engine::Json& option : options.Elements())
                if (!option.Has("d")) open.push_back(option["id"].Int());
            // An option that is already forced stays. If none is open, forced remains negative and
            // BattleStory decides.
            if (forced < 0 && !open.empty()) forced = open[Random() % open.size()];
            BattleStory::ShowDialogue(lastText, options, forced, std::move(chosen));
        }
        void ShowDialogueInitiate(const engine::Json& options, Choice chosen) override {
            // Goes through ShowDialogue with nothing forced, so a random open answer is chosen
            // here as well.
            ShowDialogue({}, options, -1, std::move(chosen));
        }
        void ShowDialogueNextLevel(const engine::Json& options, Choice chosen) override {
            ShowDialogue({}, options, -1, std::move(chosen));
        }
    };
    struct Agrees : Twins::Banners {
        void ShowMessage(const Message& message) override {
            Banners::ShowMessage(message);
            // Agrees to whatever is asked; a message without a callback needs no answer.
            if (message.Done) message.Done(true);
        }
    };

    void SetUp() override {
        const std::vector<std::string> levels = LevelNames();
        // Steps of 7 spread a few seeds over the campaign, and the remainder wraps round: with 20
        // levels, seeds 0 to 3 take the indices 0, 7, 14 and 1.
        const std::string& level = levels[static_cast<size_t>(GetParam()) * 7 % levels.size()];
        const size_t dot = level.find('.');
        Ways.Area = std::stoi(level);
        // stoi stops at the dot, so "6.1" gives area 6. The number after the dot less one is the
        // count of levels won, here 0, which makes the chosen level the next to play.
        SignIn(Ways, fmt::format(R"({},"areas":{{"{}":{{"open":1,"won":{}}}}})", Riches, Ways.Area,
                                 std::stoi(level.substr(dot + 1)) - 1));
        engine::Object& tile = engine::Object::Create("Tile");
        tile.Add<OverlayTile>();
        Board->TileManager->TileTemplate = tile;
        engine::Object& icon = engine::Object::Create("Icon");
        icon.Add<TileIcon>();
        engine::Object::Create("Look").Add<GameConfig>().HeroHUDCrosshair = icon;
    }
    // Runs once after all seeds. Won and Lost are static because each seed gets a fixture of its
    // own. From four counted battles on, both results must have occurred, so that both endings
    // were really played; levels that end on the map count for neither.
    static void TearDownTestSuite() {
        std::printf("%d battles won, %d lost\n", Won, Lost);
        if (Won + Lost < 4) return;  // a test filter may have left out battles
        EXPECT_GT(Won, 0);
        EXPECT_GT(Lost, 0);
    }

    // Either the map was shown, or a summary was and the last actions are no longer being sent.
    bool IsOver() const { return Ways.IsOnMap || (Ways.Summaries > 0 && !Board->Link.SendingActions()); }

    static inline int Won = 0, Lost = 0;
    Onwards Ways{};
    Talks Talk{};
    Agrees Player{};
};

TEST_P(WholeBattlesTest, APlayedBattleEndsAndItsBoardMatchesTheServers) {
    SeededPlayer player(*Board, static_cast<uint32_t>(GetParam()));
    Hub->Battles.NewGameSingle(Ways.Area, 0, 0, {}, nullptr);
    ASSERT_TRUE(Until([&] { return Board->Game() != nullptr; })) << "it does not begin";
    for (int taps = 0; !IsOver(); ++taps) {
        // Turns a battle that would go on for ever into a failure.
        ASSERT_LT(taps, 3000) << "it does not end";
        // The battle may end during this wait, when no further order will be taken, so IsOver ends
        // it too and is asked again before the player acts.
        ASSERT_TRUE(Until([&] { return IsOver() || (TakesOrders() && Board->Game()->IsMyTurn()); }, 0.1))
            << "no order is taken in turn " << Board->Game()->Turn;
        if (!IsOver()) player.Act();
        // Lets time pass after each order, even if the next wait is met at once.
        engine::World::Instance().Frame(0.1);
    }
    if (!Ways.IsOnMap) {
        ASSERT_TRUE(Until([&] { return !Profile()["battle"]; })) << "the loot was not taken";
        // The condition chooses the counter that is raised. Each status other than Win counts as
        // lost.
        ++(Board->Game()->CurrentUser()->Status == UserStatus::Win ? Won : Lost);
    }
    EXPECT_EQ(ExpectedLog::Count("PLAYER ACTION FAILED"), 0) << "an order was refused";
    const std::string journal = Server.Control("journal", "");
    // The journal goes into the message, so a failure shows what the server wrote.
    EXPECT_EQ(journal.find("GAMESYNC"), std::string::npos) << journal;
    EXPECT_EQ(journal.find("Card not found"), std::string::npos) << journal;
}

// Range leaves out its end: 4 battles are the seeds 0 to 3. A seed sets the level, the player's
// taps and the answers in talks.
INSTANTIATE_TEST_SUITE_P(Seeds, WholeBattlesTest, testing::Range(0, Battles()));
