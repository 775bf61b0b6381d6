/*
 * Puts questions to the panel, story, boxes and exits of a battle while no screen is there, and
 * checks the answers they give by themselves. An answer must not come inside the call that asks,
 * since the caller may not be ready for it, but in a frame after it. The tests therefore look once
 * before any frame and again after running frames by hand. Resetting the world after each test
 * drops what is still waiting.
 */
#include "battle/board/BattleBoard.h"
#include "battle/board/BattleBoxes.h"
#include "battle/board/BattleExits.h"
#include "battle/board/BattlePanel.h"
#include "battle/board/BattleStory.h"
#include "engine/core/World.h"
#include "state/cards/ServerCard.h"

#include <gtest/gtest.h>

// Without a screen, each question of a battle gets its default answer.
class TwinsTest : public testing::Test {
  protected:
    void TearDown() override { engine::World::Instance().Reset(); }
    static void Frame() { engine::World::Instance().Frame(0.02); }

    static RecordList<ServerCard> Cards(int count) {
        RecordList<ServerCard> cards;
        // The IDs start at 1, so a picked first card gives 1 and can be told from the 0 that
        // stands for no card.
        for (int i = 0; i < count; ++i) cards.emplace_back(std::make_shared<ServerCard>())->CardID = i + 1;
        return cards;
    }
};

TEST_F(TwinsTest, EachQuestionIsAnsweredOnceInTheNextFrame) {
    std::vector<int32_t> answers;
    // The three callbacks turn different kinds of answer into one number: 0 for a plain end, the
    // chosen option or the count of cards. They refer to the local list, which outlives the frames
    // that call them.
    const auto done = [&] { answers.push_back(0); };
    const auto chosen = [&](int32_t option) { answers.push_back(option); };
    const auto cards = [&](const RecordList<ServerCard>& all) {
        answers.push_back(static_cast<int32_t>(all.size()));
    };
    // Option 4 carries a "d" and is passed over, so the first open answer is 5.
    const engine::Json options = engine::Json::Parse(R"([{"id": 4, "d": 1}, {"id": 5}, {"id": 6}])");
    BattlePanel& panel = BattlePanel::Instance();
    BattleStory& story = BattleStory::Instance();
    BattleBoxes& boxes = BattleBoxes::Instance();
    const struct {
        const char* Name;
        std::function<void()> Ask;
        int32_t Answer;
    } questions[]{
        {"tap", [&] { panel.ModalEnable(done, 0); }, 0},
        {"two of three cards", [&] { panel.DisplayDiscardCards(cards, 2, Cards(3)); }, 2},
        {"any of three cards", [&] { panel.DisplayDiscardCards(cards, -1, Cards(3)); }, 0},
        {"discards", [&] { panel.ReplayDiscardedCards({.Which = Cards(1)}, done); }, 0},
        {"retry", [&] { panel.ShowLoadRewardsRetry("", done); }, 0},
        {"go on", [&] { panel.ShowContinuePanel(done, [&] { chosen(1); }); }, 0},
        {"note", [&] { story.ShowNote({}, done); }, 0},
        {"black screen", [&] { story.ShowBlack(1, "", done); }, 0},
        {"the first open answer", [&] { story.ShowDialogue("", options, -1, chosen); }, 5},
        {"the only answer", [&] { story.ShowDialogue("", options, 6, chosen); }, 6},
        {"bubbles", [&] { story.ShowDialogueInitiate(options, chosen); }, 5},
        {"the next level", [&] { story.ShowDialogueNextLevel(options, chosen); }, 5},
        {"one of two cards",
         [&] { boxes.PickCard({.Offered = Cards(2)}, [&](const auto& card) { chosen(card->CardID); }); }, 1},
        {"no card", [&] { boxes.PickCard({}, [&](const auto& card) { chosen(card ? 1 : 0); }); }, 0},
        {"price", [&] { boxes.Pay({}, [&](bool pays) { chosen(pays); }); }, 0},
        {"shuffle", [&] { boxes.ShuffleDeck({}, done); }, 0},
        {"war intro", [&] { boxes.ShowWarIntro({}, done); }, 0},
        {"tips", [&] { boxes.ShowTips({"Eat."}, done); }, 0},
        {"shop", [&] { boxes.ShowShop({.Done = done}); }, 0},
        {"pack", [&] { boxes.ShowPackCards(Cards(2), done); }, 0},
        {"summary", [&] { BattleExits::Instance().ShowSummary({}, done); }, 0},
    };
    for (const auto& question : questions) {
        SCOPED_TRACE(question.Name);
        answers.clear();
        question.Ask();
        // An answer given within the call itself would already be in the list here.
        EXPECT_TRUE(answers.empty());
        Frame();
        Frame();
        // The list must hold exactly one entry, so a second answer in either of the two frames
        // fails as well.
        EXPECT_EQ(answers, std::vector{question.Answer});
    }
}

TEST_F(TwinsTest, EndingAnOlderWaitForATapKeepsTheCurrentOne) {
    std::string tapped;
    BattlePanel& panel = BattlePanel::Instance();
    const int32_t first = panel.ModalEnable([&] { tapped += "first "; }, 0);
    panel.ModalEnable([&] { tapped += "second "; }, 0);
    // The second wait has replaced the first, so this number is out of date and must not end the
    // current wait. The callback of the first is not called at all.
    panel.ModalDisable(first);
    Frame();
    EXPECT_EQ(tapped, "second ");

    panel.ModalEnable([&] { tapped += "third "; }, 0);
    // Without a number the current wait ends, and its callback is dropped instead of called.
    panel.ModalDisable();
    Frame();
    EXPECT_EQ(tapped, "second ");
}

TEST_F(TwinsTest, ALoadedBattleStartsByItself) {
    struct Board : BattleBoard {
        int Starts = 0;
        void ShowAndStart() override { ++Starts; }
    } board;
    BattleBoard::Use(&board);
    BattleExits::Instance().LevelLoaded();
    EXPECT_EQ(board.Starts, 0);
    Frame();
    Frame();
    EXPECT_EQ(board.Starts, 1);
    // The board is a local variable, so it is withdrawn before it goes out of scope.
    BattleBoard::Forget(board);
}
