/*
 * Checks the report on raids against the player, both the full list and the one for new raids.
 * Made-up raids go into the war data as JSON, and opening the panel then turns them into rows,
 * whose labels are compared. The war data remember whether there is something new, and showing the
 * new raids clears that mark.
 */
#include "WarScreenTest.h"
#include "gui/lists/ScrollInfinite.h"
#include "screens/social/war/RaidListElement.h"

namespace {

using enum ModalRaidsPanel::ShowType;

class ModalRaidsPanelTest : public WarScreenTest {
  protected:
    // Reports this many raids, one second apart, all after the last refresh of the player's data.
    void Tell(int raids) const {
        // The first raid, by Ann at 1001, costs 8 points and 30 gold; those after it are Ben's and
        // cost nothing. Two raids give the times 1001 and 1002 and the numbers 12 and 11.
        std::string list;
        for (int i = 0; i < raids; ++i)
            list += fmt::format(
                R"({}{{"un":"{}","ar":{},"c":{},"cn":"<b>Owls","t":{},"w":{},"s":{},"g":{}}})", i ? "," : "",
                i ? "Ben" : "<size=900>Ann", 12 - i, i ? 0 : 4, 1001 + i, i % 2, i ? 0 : -8, i ? 0 : -30);
        // Set before the update, so the raids count as later than it when they are read.
        Hub->LastRefresh = 1000;
        War->UpdateDefensesFromJSON(engine::Json::Parse(R"({"list":[)" + list + "]}"));
    }
    static ModalRaidsPanel& Box() { return *ModalRaidsPanel::Instance; }
    static void Show(ModalRaidsPanel::ShowType type) {
        Box().Show(type);
        Frames(4);
    }
    static const RaidListElement& Row(int index) {
        return dynamic_cast<RaidListElement&>(*Box().RaidsList->GetListItem(index));
    }
};

TEST_F(ModalRaidsPanelTest, ListsTheRaidersWithScoreAndGold) {
    Tell(2);
    Show(Defenses);
    EXPECT_EQ(Box().Title->Text(), "Defense Report");
    EXPECT_EQ(Row(0).TitleLabel->Text(), Util::Foreign("Ben") + " (#11)") << "the newest comes first";
    EXPECT_EQ(Row(1).TitleLabel->Text(),
              Util::Foreign("<size=900>Ann") + " (#12)\n<size=-10><#C3BDB2FF>" + Util::Foreign("<b>Owls"));
    EXPECT_NE(Row(0).WonLabel->Text().find("Won"), std::string::npos);
    EXPECT_TRUE(Row(0).ScoreLabel->Text().ends_with(">0"));
    EXPECT_TRUE(Row(1).ScoreLabel->Text().ends_with(">-8"));
    EXPECT_TRUE(!Shows(Row(0).Gold) && Shows(Row(1).Gold));
}

TEST_F(ModalRaidsPanelTest, ARaidIsNewUntilItWasSeen) {
    Tell(1);
    EXPECT_TRUE(War->NewDefenses);
    Show(NewDefenses);
    EXPECT_EQ(Box().Title->Text(), "You were Attacked!");
    EXPECT_FALSE(Shows(Box().MessageLabel));
    EXPECT_FALSE(War->NewDefenses);
    EXPECT_FLOAT_EQ(Box().RaidsList->PaddingLeft, Box().RaidsList->ElementSizeActual() * 1.5F);
    // Nothing is new any more, so a message takes the place of the list.
    Show(NewDefenses);
    EXPECT_TRUE(Shows(Box().MessageLabel));
    EXPECT_FALSE(Box().RaidsList->Host().IsActive());
}

}  // namespace
