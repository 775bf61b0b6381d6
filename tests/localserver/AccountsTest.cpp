#include "Player.h"
#include "base/Files.h"

namespace {

TEST(Signature, CoversTheQueryAsItCame) {
    HttpRequest request;
    request.Path = "/play.php";
    request.Query =
        "a=chat&text=H%c3%a9%2c+50%25+(ok)%21&uid=1000&sid=ab12&v=1.0&ts=1700000000"
        "&h=ff6db685b38c56d666b5954b0049d991";
    const Call call = Call::FromHttp(request);
    EXPECT_TRUE(call.IsSignedWith("00ff"));
    EXPECT_FALSE(call.IsSignedWith("00fe"));
    EXPECT_FALSE(call.IsSignedWith(""));
    EXPECT_EQ(call.Text("text"), "Hé, 50% (ok)!");
}

class AccountsTest : public ServerTest {
  protected:
    Player Ann{Running, "ann's phone"};
    Player Ben{Running, "ben's phone"};
};

TEST_F(AccountsTest, ANewPlayerIsAskedForAName) {
    const Json reply = Ann.SignUp("Ann");
    EXPECT_GE(reply["uid"].Int(), 1000);
    EXPECT_TRUE(reply.Has("noUsername"));
    EXPECT_FALSE(reply["nameSuggest"].Text().empty());
    EXPECT_FALSE(reply["lServiceKey"].Text().empty());
    EXPECT_TRUE(Ben.Register({{"a", "loginService"}, {"service", "device"}}).Has("skey"));
    EXPECT_TRUE(Ben.Register({{"a", "updateCredentials"}, {"newusername", "ann"}}, Ben.Key).Has("error"));
}

TEST_F(AccountsTest, LoginsAndSessionsSurviveARestart) {
    const Json first = Ann.SignUp("Ann");
    Restart();
    EXPECT_FALSE(Ann.Play("questupdate").Has("error"));
    const Values login{
        {"a", "loginService"}, {"service", "device"}, {"lServiceID", first["lServiceID"].Text()}};
    EXPECT_TRUE(Ann.Register(login, "wrong").Has("error"));
    const Json again = Ann.Register(login, first["lServiceKey"].Text());
    EXPECT_EQ(again["uid"].Int(), first["uid"].Int());
    EXPECT_EQ(again["uname"].Text(), "Ann");
    EXPECT_FALSE(again.Has("noUsername"));
}

TEST_F(AccountsTest, APasswordSignsInOnASecondDevice) {
    Ann.Register({{"a", "initial"},
                  {"newemail", "ann@example.org"},
                  {"newusername", "Ann"},
                  {"newpassword", "owl & 7"}});
    const auto login = [&](const std::string& email, const std::string& password) {
        return Ben.Register({{"a", "registerNewDevice"}, {"password", password}, {"email", email}},
                            "an old key");
    };
    const Json wrongPassword = login("ann@example.org", "owl");
    const Json wrongEmail = login("bob@example.org", "owl & 7");
    EXPECT_EQ(wrongPassword["errortext"].Text(), wrongEmail["errortext"].Text());
    EXPECT_TRUE(wrongPassword.Has("error"));
    EXPECT_EQ(login("ann@example.org", "owl & 7")["uid"].Text(), Ann.UserID);
    EXPECT_FALSE(Ann.Play("questupdate").Has("error")) << "the first device stays signed in";
    EXPECT_EQ(ReadFile(Folder / "accounts.json")->find("owl"), std::string::npos);
}

TEST_F(AccountsTest, ARefusedSignUpKeepsNothing) {
    const Values signUp{{"a", "initial"}, {"newusername", "Ann"}, {"newemail", "ann@example.org"}};
    EXPECT_TRUE(Player(Running, "").Register(signUp).Has("error"));
    EXPECT_EQ(Ann.Register(signUp)["uname"].Text(), "Ann");
}

TEST_F(AccountsTest, AnEmptyPasswordOpensNoAccount) {
    Ann.Register({{"a", "initial"}, {"newemail", "ann@example.org"}, {"newusername", "Ann"}});
    EXPECT_FALSE(Ann.Register({{"a", "updateCredentials"}, {"newpassword", ""}}, Ann.Key).Has("error"));
    EXPECT_TRUE(Ben.Register({{"a", "registerNewDevice"}, {"password", ""}, {"email", "ann@example.org"}})
                    .Has("error"));
}

TEST_F(AccountsTest, ARequestNeedsItsOwnSession) {
    Ann.SignUp("Ann");
    Ben.SignUp("Ben");
    Player thief = Ben;
    thief.UserID = Ann.UserID;
    EXPECT_EQ(thief.Play("questupdate")["error"].Text(), "SESSION");
    thief.SessionID = Ann.SessionID;
    EXPECT_EQ(thief.Play("questupdate")["error"].Text(), "SESSION");
    EXPECT_FALSE(Ann.Play("questupdate").Has("error"));
}

TEST_F(AccountsTest, AServiceSignsInAndLinks) {
    const Values login{{"a", "loginService"}, {"service", "googlePlay"}};
    const Json first = Ann.Register(login, {}, {{"token", "code"}, {"token2", "ann's token"}});
    EXPECT_EQ(first["services"].At(0).Text(), "googleplay");
    EXPECT_EQ(Ann.Register(login, {}, {{"token2", "ann's token"}})["uid"].Int(), first["uid"].Int());
    EXPECT_TRUE(Ann.Register(login).Has("error"));

    Ben.SignUp("Ben");
    const auto link = [&](const std::string& token) {
        const Values values{{"a", "loginService"},
                            {"action", "connect"},
                            {"service", "googlePlay"},
                            {"devid", "ben's phone"}};
        return Json::Parse(Ben.Send("play", values, Ben.Key, {{"token2", token}}).Body);
    };
    EXPECT_TRUE(link("ann's token").Has("error"));
    EXPECT_EQ(link("ben's token")["result"].Int(), 1);
}

TEST_F(AccountsTest, EachNewNameCostsMoreAndARefusedOneNothing) {
    Ann.SignUp("Ann");
    Ben.SignUp("Ben");
    const auto rename = [&](const char* name) {
        return Ann.Play("profile", {{"type", "nameChange"}, {"name", name}});
    };
    EXPECT_EQ(rename("Hilda")["error"].Text(), "MONEY") << "a new player has 50 gems";
    Control("profile", {{"uid", Ann.UserID}, {"gems", 450}});
    EXPECT_EQ(rename("ben")["errortext"].Text(), "This name is already taken.");
    const Json reply = rename("Hilda");
    EXPECT_EQ(reply["nameChangeOK"].Int(), 1);
    EXPECT_EQ(reply["uname"].Text(), "Hilda");
    EXPECT_EQ(reply["campaign"]["gold2"].Int(), 350);
    EXPECT_EQ(reply["campaign"]["ncg"].Int(), 200);
    Restart();
    EXPECT_EQ(Ann.Play("fullinfo")["user"]["un"].Text(), "Hilda");
    EXPECT_EQ(rename("Ann")["campaign"]["gold2"].Int(), 150);
}

}  // namespace
