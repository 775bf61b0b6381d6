/*
 * Opens the box of a quest's clan scores over a clan of three, feeds it hand-written replies and
 * compares what it then shows. Rows() folds the whole list into one string, so that order, score
 * and bar are checked in one go. The tests cover the ranking, replies that arrive after the box
 * has moved on to another quest, and when a request is repeated.
 */
#include "../../shared/ShopTest.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/lists/AwaitedList.h"
#include "screens/social/clan/ModalUserScoreList.h"
#include "screens/social/clan/ScoreListItem.h"
#include "state/clan/ServerClan.h"

namespace {

class ClanScoresTest : public ShopTest {
  protected:
    void SetUp() override {
        ShopTest::SetUp();
        // The IDs are not in the order of the names, and only "bob" is in lower case: the order
        // Ann, bob, Cid comes neither from a sort by ID nor from one by bytes.
        Campaign->Clan = std::make_shared<ServerClan>();
        Campaign->Clan->UpdateFromJSON(engine::Json::Parse(
            R"({"ID":7,"ms":{"1":{"uid":1,"un":"bob"},"2":{"uid":2,"un":"Cid"},"3":{"uid":3,"un":"Ann"}}})"));
        Load(R"(<use template="screens/social/clan/ModalUserScoreList"/>)");
        Connect();
    }
    static ModalUserScoreList& Box() { return *ModalUserScoreList::Instance; }
    static std::string NameOf(const ScoreListItem& row) {
        for (const auto* name : {"Ann", "bob", "Cid", "Left"})
            if (row.LabelName->Text() == Util::Foreign(name)) return name;
        return "?";
    }
    // The name, score and bar of each row: the bar from 0 to 1, with "-" if it is empty.
    static std::string Rows() {
        std::string rows;
        for (const auto* row : Box().ListContainer->GetAllBelow<ScoreListItem>())
            rows += fmt::format("{} {} {}{} ", NameOf(*row), row->LabelScore->Text(),
                                row->ScoreSlider->Value(), row->ScoreSlider->Fill->IsActive() ? "" : "-");
        return rows;
    }
};

TEST_F(ClanScoresTest, TheBestComeFirstAndNobodyIsLeftOut) {
    Box().Show("The Long Toll", "event", "e1");
    EXPECT_EQ(Box().LabelTitle->Text(), "The Long Toll\n<size=-20>Clan Scores");
    EXPECT_EQ(Connector->Sent.back()->QueryValues().Get("stype"), "event");
    // Bars are relative to the best score: 1000 of 2000 gives 0.5. User 9 is not in the clan but
    // keeps a row, while Ann and bob are not in the reply and get 0.
    Answer(R"({"ok":1,"scores":[{"id":2,"un":"Cid","s":1000},{"id":9,"un":"Left","s":2000}]})");
    Frames();
    EXPECT_EQ(Rows(), "Left 2.000 1 Cid 1.000 0.5 Ann 0 0- bob 0 0- ");
}

TEST_F(ClanScoresTest, ALateAnswerDoesNotCountForTheNextQuest) {
    Box().Show("Wolves", "area", 12);
    const size_t first = Connector->Sent.size() - 1;
    Box().Hide();
    Box().Show("Bears", "area", 13);
    Connector->Answer(first, R"({"ok":1,"scores":[{"id":2,"un":"Cid","s":1000}]})");
    Frames();
    EXPECT_EQ(Rows(), "");
    Box().Hide();
    Box().Show("Owls", "area", 14);
    // Goes to the request for Bears, which is still open although the box now waits for Owls.
    Answer(R"({"error":"CLAN"})");
    Frames();
    EXPECT_TRUE(Box().Awaited->IsAwaited()) << "the bears were refused, not the owls";
    EXPECT_EQ(Connector->Sent.back()->QueryValues().Get("id"), "14");
    Answer(R"({"ok":1,"scores":[]})");
    Frames();
    EXPECT_EQ(Rows(), "Ann 0 0- bob 0 0- Cid 0 0- ");
}

TEST_F(ClanScoresTest, ScoresAreAskedForAgainAfterALostAnswerButNotAfterARefusal) {
    Box().Show("Owls", "area", 14);
    const size_t first = Connector->Sent.size();
    Answer("half a rep");
    Frames(60, 0.1);
    EXPECT_TRUE(Box().Awaited->Words->IsActive());
    const size_t asked = Connector->Sent.size();
    EXPECT_GT(asked, first);
    Answer(R"({"error":"CLAN"})");
    // Ten times as many frames as the lost answer needed to cause a new request, so a repeat would
    // show here.
    Frames(600, 0.1);
    EXPECT_EQ(Connector->Sent.size(), asked);
    EXPECT_FALSE(Box().Awaited->Words->IsActive());
}

}  // namespace
