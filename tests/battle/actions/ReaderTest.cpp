#include "ActionTest.h"

using ReaderTest = ActionTest;

TEST_F(ReaderTest, HeroesTakeWhatTheServerSaysOfThem) {
    Play(R"({"t":"x","hsm":[{"id":99},5,{"id":11,"l":3}]})");
    EXPECT_EQ(Hero(11).Life(), 3);
}
