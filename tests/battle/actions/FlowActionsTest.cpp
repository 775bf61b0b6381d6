#include "ActionTest.h"

using FlowActionsTest = ActionTest;

TEST_F(FlowActionsTest, AnObjectiveIsShownAndStays) {
    EXPECT_NEAR(Play(R"({"t":"obj","txt":"Hold the bridge"})"), 3, 0.3);
    EXPECT_EQ(Shown(), "Objective! / Hold the bridge\n");
    EXPECT_EQ(Board->Game()->Objective, "Hold the bridge");
    Skip(R"({"t":"obj","txt":"Run","sk":1})");
    EXPECT_EQ(Shown(), "");
    EXPECT_EQ(Board->Game()->Objective, "Run");
}
