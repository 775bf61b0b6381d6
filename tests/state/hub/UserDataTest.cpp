/*
 * Checks that seen help, seen cards and counters survive when the GameUserData is destroyed and
 * made again on the same device, and that help seen according to the server is known too.
 */
#include "state/player/GameUserData.h"
#include "support/ScriptedServer.h"

namespace {

class UserDataTest : public ScriptedServer {
  protected:
    void Make() {
        Data = &engine::Object::Create("data").Add<GameUserData>();
        Frames();
    }
    GameUserData* Data = nullptr;
};

TEST_F(UserDataTest, SeenHelpIsStoredOnTheDeviceAndLoadedFromTheServer) {
    Make();
    Connect();
    Answer(R"({"udata":{"tu":["Renown","Nonsense"]}})");
    EXPECT_TRUE(Data->HasSeendTutorialBefore(HelpTrigger::Renown));
    Data->SetTutorialSeen(HelpTrigger::Cards);
    EXPECT_EQ(Connector->Sent.back()->QueryValues().Get("val"), "Cards");
    Data->SetTutorialSeen(HelpTrigger::Skill);
    // Sent[0] was the request answered above and Sent[1] tells of Cards; the order for Skill must
    // not cancel it.
    EXPECT_FALSE(Connector->Sent[1]->Cancelled);
    Data->SetTutorialSeen(HelpTrigger::Skill);
    EXPECT_EQ(Connector->Sent.size(), 3u);
    EXPECT_EQ(Data->GetCounter("hint"), -1);
    // An unknown counter reads as -1 but counts up from 0, so the result is 2 and not 1.
    Data->IncreaseCounter("hint", 2);
    Data->HasSeendCard(5, "T");
    Data->Save();

    engine::Destroy(Data->Host());
    Frames();
    Make();
    EXPECT_TRUE(Data->HasSeendTutorialBefore(HelpTrigger::Cards));
    EXPECT_TRUE(Data->HasSeendCardBefore(5, "T"));
    EXPECT_FALSE(Data->HasSeendCardBefore(5, ""));
    EXPECT_EQ(Data->GetCounter("hint"), 2);
}

TEST_F(UserDataTest, QuittingBeforeTheRecordWasReadLosesNothing) {
    Make();
    Data->SetCounter("gold", 3);
    Data->Save();
    engine::Destroy(Data->Host());
    Frames();
    Make();
    // Quitting with an unchanged new record must not replace the stored 3.
    engine::World::Instance().TellQuit();
    EXPECT_EQ(Data->GetCounter("gold"), 3);
}

}  // namespace
