/*
 * Checks how the reader turns a server's list of elements into linked actions. An element can
 * become a new action, bring along post-actions, or answer an order already given, in which case
 * no new action is made for it. The tests look at the returned list and at the order that was
 * passed in.
 */
#include "ActionTest.h"
#include "battle/actions/reading/ActionTable.h"

#include <set>

class ReaderTest : public ActionTest {
  protected:
    // The names of the actions made of these elements, each followed by the data of its post-actions.
    std::string Made(const std::string& elements) {
        std::string made;
        for (const auto& action : Read(elements)) {
            made += action->Host().Name() + " ";
            for (const auto* postAction : action->Host().GetAllBelow<PostAction>(engine::Parts::All))
                made += postAction->ActionData.ToCompact() + " ";
        }
        return made;
    }
};

TEST_F(ReaderTest, EachElementBecomesAnActionOfItsKind) {
    // The number in a name is the element's place in the list. "OBJ" and 5 make no action, yet
    // they take places 1 and 2, so the last element is A3. Each of the two logs an unknown type.
    EXPECT_EQ(Made(R"({"t":"obj"},{"t":"OBJ"},5,{"t":"x","hsm":[{"id":1}]})"),
              R"(A0: ActionObjective A3: ClientAction [{"id":1}] )");
    EXPECT_EQ(ExpectedLog::Count("UNKNOWN ACTION TYPE"), 2);
    const auto actions = Read(R"({"t":"x"},{"t":"?"},{"t":"x"})");
    EXPECT_EQ(actions[0]->NextAction, actions[1]);
    EXPECT_EQ(actions[1]->PreviousAction, actions[0]);
}

TEST_F(ReaderTest, EveryKindOfPostActionIsRead) {
    std::set<std::string> read{"ccs"};  // no post-action itself, but a list of card changes
    for (const auto& codes : {ActionReader::CommonKeys(), ActionReader::CardChangeCodes()})
        read.insert(codes.begin(), codes.end());
    std::set<std::string> joined{"ccs"};
    for (const std::string& code : ActionTable::PostActionCodes()) joined.insert(code);
    EXPECT_EQ(joined, read);
}

TEST_F(ReaderTest, AnOrderIsAnsweredByTheElementWithItsCodeAndHeroOrElseByTheFirst) {
    auto& own = ClientAction::CreateAction<ClientAction>(&Board->Host());
    // With no parameters to compare, the order takes the first element and with it "sk", so one
    // action is left.
    EXPECT_EQ(Read(R"({"t":"obj","sk":1},{"t":"x"})", &own).size(), 1u);
    EXPECT_TRUE(own.ValidFromServer);
    EXPECT_TRUE(own.CanSkip);

    auto& walk = ClientAction::CreateAction<ClientAction>(&Board->Host());
    walk.Parameters = {{"t", "mv"}, {"hid", "1"}};
    // The hero is the number before the bar in "a": 11 is not hero 1, so the second "mv" answers
    // and three elements remain.
    const auto others = Read(R"({"t":"x"},{"t":"mv","a":"11|5"},{"t":"mv","a":"1|5"},{"t":"x"})", &walk);
    ASSERT_EQ(others.size(), 3u);
    EXPECT_EQ(walk.JSONNode["a"].View(), "1|5");
    EXPECT_EQ(walk.NextAction, others[0]) << "the walk plays already";

    auto& cancelled = ClientAction::CreateAction<ClientAction>(&Board->Host());
    Read(R"({"t":"x","cancelCurrentAction":1,"sk":1})", &cancelled);
    EXPECT_TRUE(cancelled.CancelAction);
    EXPECT_FALSE(cancelled.ValidFromServer || cancelled.CanSkip);
}
