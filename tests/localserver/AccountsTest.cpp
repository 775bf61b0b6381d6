/*
 * Checks how the server tells players apart and when it refuses them: signatures, sign-up, logins,
 * passwords, sessions and changes of name. Requests go through Player objects. Register and SignUp
 * leave the id, session and key of the reply in the player, and a later Play uses them, so a test
 * has to sign in before it plays; Send leaves these fields to the caller. Restart shows that
 * something has been stored. Where a test needs an older record, it stops the server, changes the
 * record and starts the server again.
 */
#include "Player.h"
#include "base/Files.h"

namespace {

TEST(Signature, CoversTheQueryAsItWasSent) {
    HttpRequest request;
    request.Path = "/play.php";
    // The lower-case escapes, the plus signs and the bare brackets could come out differently if
    // the query were decoded and encoded again, so the check has to run over the raw text.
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

TEST_F(AccountsTest, ANewPlayerHasToChooseAFreeName) {
    const Json reply = Ann.SignUp("Ann");
    EXPECT_GE(reply["uid"].Int(), 1000);
    EXPECT_TRUE(reply.Has("noUsername"));
    EXPECT_FALSE(reply["nameSuggest"].Text().empty());
    EXPECT_FALSE(reply["lServiceKey"].Text().empty());
    EXPECT_TRUE(Ben.Register({{"a", "loginService"}, {"service", "device"}}).Has("skey"));
    // Names are compared without regard to case: "ann" counts as taken by "Ann".
    EXPECT_TRUE(Ben.Register({{"a", "updateCredentials"}, {"newusername", "ann"}}, Ben.Key).Has("error"));
}

TEST_F(AccountsTest, ANewPlayersSuggestedNameIsFree) {
    const auto nameOf = [](int number) { return "Warden " + std::to_string(number); };
    // Ann is player 1000 and takes Warden 1001, so that a suggestion made from the next number
    // would collide with her name.
    const int first = int(Ann.SignUp(nameOf(1001))["uid"].Int());
    ASSERT_EQ(first, 1000);
    const Json reply = Ben.Register({{"a", "loginService"}, {"service", "device"}});
    const std::string name = reply["nameSuggest"].Text();
    for (const int taken : {1001, 1008}) EXPECT_NE(name, nameOf(taken));
    EXPECT_EQ(Ben.Register({{"a", "updateCredentials"}, {"newusername", name}}, Ben.Key)["uname"].Text(),
              name);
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

TEST_F(AccountsTest, AnOldLoginCannotBeSentAgain) {
    const Json first = Ann.SignUp("Ann");
    const std::string id = first["lServiceID"].Text();
    std::int64_t serverTime = 0;
    // Uses Send, so Ann's own session stays as it is. The server's time goes along as st only
    // after serverTime has been set near the end of the test.
    const auto login = [&](const char* time, const char* device = "ann's phone") {
        Values values{{"a", "loginService"}, {"service", "device"}, {"devid", device}, {"lServiceID", id}};
        if (serverTime > 0) values.emplace_back("st", std::to_string(serverTime));
        values.emplace_back("ts", time);
        return Json::Parse(Ann.Send("register", values, first["lServiceKey"].Text()).Body)["error"].Text();
    };
    // A time may be repeated shortly after its first use, because a client repeats a request whose
    // reply was lost.
    for (const char* time : {"500", "500", "2147483647"}) EXPECT_EQ(login(time), "") << "a lost reply";
    Running.reset();
    // Dates both logins back by an hour.
    const std::int64_t past = Clock().Now() - 3600;
    // An entry of spent pairs the time that a login carried with the server's time when it was
    // used. After an hour a repetition no longer passes as a lost reply, so 500 is refused, while
    // the unused 499 is let in.
    Change("logins", id, {{"spent", {{"500", past}, {"2147483647", past}}}});
    Start();
    EXPECT_EQ(login("500"), "SESSION");
    EXPECT_EQ(login("499"), "") << "the clock of a device may be set back";
    // A hundred further logins must not make the record grow without end: it stays below 1000
    // characters, and 500 is refused even so.
    for (int time = 600; time < 700; ++time) EXPECT_EQ(login(std::to_string(time).c_str()), "");
    EXPECT_LT(Kept("logins", id).size(), 1000u);
    EXPECT_EQ(login("500", "a thief's"), "SESSION") << "nor when it has been forgotten";
    EXPECT_EQ(login("2147483647"), "SESSION");
    serverTime = Clock().Now();
    EXPECT_EQ(login("2147483647"), "") << "a clock that stands still: the server's time is signed, too";
}

TEST_F(AccountsTest, ASessionGoesOnWhenTheDevicesClockWasChanged) {
    Ann.SignUp("Ann");
    const auto ask = [&](int time, std::int64_t serverTime) {
        Values values{{"a", "infoRefresh"}, {"uid", Ann.UserID}, {"sid", Ann.SessionID}};
        if (serverTime > 0) values.emplace_back("st", std::to_string(serverTime));
        values.emplace_back("ts", std::to_string(time));
        return Json::Parse(Ann.Send("play", values, Ann.Key).Body);
    };
    EXPECT_FALSE(ask(1, 0).Has("error"));
    // About two hours before the time accepted last. The refusal carries the server's time in st;
    // sending it back shows that the request is new, an st from an hour ago does not, and
    // afterwards -7199 passes without one.
    const Json refusal = ask(-7200, 0);
    EXPECT_EQ(refusal["error"].Text(), "SESSION");
    EXPECT_TRUE(ask(-7200, refusal["st"].Int() - 3600).Has("error")) << "an old address";
    EXPECT_FALSE(ask(-7200, refusal["st"].Int()).Has("error"));
    EXPECT_FALSE(ask(-7199, 0).Has("error")) << "renewed";
}

TEST_F(AccountsTest, ASignInThatComesLateEndsNoSession) {
    // Adds the device and the time by hand and sends with an empty key, so that requests can
    // arrive in another order than their times.
    const auto signIn = [&](const char* time, Values values) {
        values.insert(values.end(), {{"devid", "ann's phone"}, {"ts", time}});
        return Json::Parse(Ann.Send("register", values, {}).Body);
    };
    const Values asNewPlayer{{"a", "loginService"}, {"service", "device"}},
        withPassword{{"a", "registerNewDevice"}, {"email", "ann@example.org"}, {"password", "owl"}};
    const Json first = signIn(
        "20",
        {{"a", "initial"}, {"newemail", "ann@example.org"}, {"newusername", "Ann"}, {"newpassword", "owl"}});
    Ann.UserID = first["uid"].Text(), Ann.SessionID = first["sid"].Text(), Ann.Key = first["skey"].Text();
    // Both carry the time 10 and arrive after the sign-up of time 20, so they are refused and
    // Ann's session goes on; 21 is newer and succeeds.
    for (const Values& late : {asNewPlayer, withPassword}) EXPECT_TRUE(signIn("10", late).Has("error"));
    EXPECT_FALSE(Ann.Play("questupdate").Has("error"));
    EXPECT_TRUE(signIn("21", withPassword).Has("sid"));
}

TEST_F(AccountsTest, ARepeatedSignUpSignsInToTheSameAccount) {
    const auto signUp = [](Player& player, const char* name, const char* email, const char* password) {
        return player.Register(
            {{"a", "initial"}, {"newusername", name}, {"newemail", email}, {"newpassword", password}});
    };
    const Json first = signUp(Ann, "Ann", "ann@example.org", "owl"),
               again = signUp(Ann, "Ann", "ann@example.org", "owl");
    EXPECT_EQ(again["uid"].Text(), first["uid"].Text());
    EXPECT_EQ(Ann.Play("fullinfo")["user"]["un"].Text(), "Ann");
    // A repeated sign-up has to match the first one in name, email and password; here one of the
    // three differs each time.
    EXPECT_TRUE(signUp(Ben, "Ann", "ann@example.org", "crow").Has("error"));
    EXPECT_TRUE(signUp(Ben, "Ann", "ben@example.org", "owl").Has("error"));
    EXPECT_TRUE(signUp(Ben, "Ben", "ann@example.org", "owl").Has("error"));
}

TEST_F(AccountsTest, ASignUpCanBeCorrectedUntilTheAccountIsUsed) {
    const auto signUp = [](Player& player, const char* name, const char* email, const char* password) {
        return player.Register(
            {{"a", "initial"}, {"newusername", name}, {"newemail", email}, {"newpassword", password}});
    };
    // The address lacks a letter. Until the account is used, another sign-up from the same device
    // changes it instead of making a second one, so the uid stays the same.
    const std::string made = signUp(Ann, "Ann", "ann@exampl.org", "owl")["uid"].Text();
    EXPECT_TRUE(signUp(Ben, "Ann", "ben@example.org", "owl").Has("error")) << "on another device";
    EXPECT_EQ(signUp(Ann, "Ann", "ann@example.org", "crow")["uid"].Text(), made);
    EXPECT_EQ(signUp(Ann, "Anna", "ann@example.org", "crow")["uname"].Text(), "Anna");
    // Ben can take what Ann's corrections have given up: the name and the first address.
    EXPECT_EQ(signUp(Ben, "Ann", "ann@exampl.org", "owl")["uname"].Text(), "Ann") << "both are free";
    // Asking for fullinfo counts as using the account, so the next sign-up on this device makes a
    // new one.
    EXPECT_EQ(Ann.Play("fullinfo")["user"]["un"].Text(), "Anna");
    EXPECT_NE(signUp(Ann, "Andrea", "andrea@example.org", "owl")["uid"].Text(), made) << "he has entered it";
}

TEST_F(AccountsTest, TooManyWrongPasswordsBlockTheirDeviceAndNetworkAddress) {
    Ann.Register(
        {{"a", "initial"}, {"newemail", "ann@example.org"}, {"newusername", "Ann"}, {"newpassword", "owl"}});
    const auto isHeldUp = [](Player& who, const Values& values) {
        return who.Register(values)["errortext"].Text().starts_with("Too many");
    };
    const auto login = [](const std::string& password) {
        return Values{{"a", "registerNewDevice"}, {"password", password}, {"email", "ann@example.org"}};
    };
    const auto signUp = [](const std::string& password) {
        return Values{{"a", "initial"},
                      {"newemail", "ann@example.org"},
                      {"newusername", "Ann"},
                      {"newpassword", password}};
    };
    // Ten wrong passwords from one device, five by login and five by sign-up, are still answered.
    // After them even the right password is held up.
    for (int i = 0; i < 5; ++i) {
        EXPECT_FALSE(isHeldUp(Ben, login("crow")));
        EXPECT_FALSE(isHeldUp(Ben, signUp("crow")));
    }
    EXPECT_TRUE(isHeldUp(Ben, login("owl")));
    EXPECT_TRUE(isHeldUp(Ben, signUp("owl")));
    Player tablet(Running, "ann's tablet");
    EXPECT_TRUE(tablet.Register(login("owl")).Has("sid")) << "the owner is let in";
    // Twenty more wrong passwords, one from each new device name, so what blocks the next device
    // is the address they share. Ann's open session is not affected.
    for (int i = 0; i < 20; ++i) Player(Running, "device " + std::to_string(i)).Register(login("crow"));
    Player next(Running, "the next device");
    EXPECT_TRUE(isHeldUp(next, login("owl"))) << "each time another one, at the same network address";
    EXPECT_FALSE(Ann.Play("questupdate").Has("error"));
}

TEST_F(AccountsTest, APasswordIsTheSameHoweverItWasPastedOrTyped) {
    const std::string composed = "p\u00E4ss", apart = "pa\u0308ss";
    int number = 0;
    for (const auto& [made, typed] : {std::pair(std::string("owl "), std::string("owl")),
                                      {"owl", "\u00A0owl\n"},
                                      {composed, apart},
                                      {apart, composed}}) {
        const std::string name = "Ann" + std::to_string(++number), email = name + "@example.org";
        Ann.Register({{"a", "initial"}, {"newemail", email}, {"newusername", name}, {"newpassword", made}});
        // Uses the account, or the sign-up of the next round, from the same device, would correct
        // this one instead of making another.
        Ann.Play("questupdate");
        const Values login{{"a", "registerNewDevice"}, {"email", email}, {"password", typed}};
        EXPECT_TRUE(Ben.Register(login).Has("sid")) << made << "|" << typed;
        // An older server has stored the password as it was typed.
        Running.reset();
        // Hashes the password unchanged, with its trailing space or combining mark. A login has to
        // match such a record too when exactly the same text is entered.
        Change("accounts", Ann.UserID, {{"password", HashPassword(made)}});
        Start();
        const Values asMade{{"a", "registerNewDevice"}, {"email", email}, {"password", made}};
        EXPECT_TRUE(Ben.Register(asMade).Has("sid")) << made;
    }
}

TEST_F(AccountsTest, SignUpRefusesMalformedEmailAddresses) {
    // In order: no @, nothing after it, nothing before it, no dot, a dot at the end or the start
    // of the domain, two dots together, two @, a space inside, and a last part of one letter.
    for (const char* email : {"ann", "ann@", "@example.org", "ann@example", "ann@example.", "ann@.org",
                              "ann@a..org", "ann@b@example.org", "an n@example.org", "ann@example.o"})
        EXPECT_EQ(
            Ann.Register({{"a", "initial"}, {"newusername", "Ann"}, {"newemail", email}})["error"].Text(),
            "EMAIL")
            << email;
    EXPECT_TRUE(Ann.Register({{"a", "initial"}, {"newusername", "Ann"}, {"newemail", " a.b+c@x-y.co.uk "}})
                    .Has("sid"));
}

TEST_F(AccountsTest, APlayerStaysSignedInOnTwentyDevicesAtMost) {
    EXPECT_TRUE(Player(Running, std::string(60'000, 'd'))
                    .Register({{"a", "loginService"}, {"service", "device"}})
                    .Has("error"));
    Ann.Register(
        {{"a", "initial"}, {"newemail", "ann@example.org"}, {"newusername", "Ann"}, {"newpassword", "owl"}});
    const Values login{{"a", "registerNewDevice"}, {"email", "ann@example.org"}, {"password", "owl"}};
    std::vector<Player> devices;
    for (int i = 0; i < 25; ++i) devices.emplace_back(Running, "device " + std::to_string(i)).Register(login);
    int signedIn = 0;
    for (Player& device : devices) signedIn += !device.Play("questupdate").Has("error");
    // 25 logins leave 20 sessions, and the latest is among them, so a new login pushes out another
    // one instead of being refused.
    EXPECT_EQ(signedIn, 20);
    EXPECT_FALSE(devices.back().Play("questupdate").Has("error"));
}

TEST_F(AccountsTest, APasswordSignsInOnASecondDeviceUntilTheFirstSignsItOut) {
    Ann.Register({{"a", "initial"},
                  {"newemail", "ann@example.org"},
                  {"newusername", "Ann"},
                  {"newpassword", "owl & 7"}});
    // A password login has to work whatever key the device still holds, so an old one is passed
    // along.
    const auto login = [&](const std::string& email, const std::string& password) {
        return Ben.Register({{"a", "registerNewDevice"}, {"password", password}, {"email", email}},
                            "an old key");
    };
    const Json wrongPassword = login("ann@example.org", "owl");
    const Json wrongEmail = login("bob@example.org", "owl & 7");
    // The text is the same for both, so the reply does not tell whether the address has an
    // account.
    EXPECT_EQ(wrongPassword["errortext"].Text(), wrongEmail["errortext"].Text());
    EXPECT_TRUE(wrongPassword.Has("error"));
    EXPECT_EQ(login("ann@example.org", "owl & 7")["uid"].Text(), Ann.UserID);
    EXPECT_FALSE(Ann.Play("questupdate").Has("error")) << "the first device stays signed in";
    EXPECT_EQ(Kept("accounts", Ann.UserID).find("owl"), std::string::npos);
    // Signs the other devices out but keeps Ann's. The restart shows that this has been stored.
    Ann.Register({{"a", "updateCredentials"},
                  {"password", "owl & 7"},
                  {"newpassword", "owl & 8"},
                  {"removedevices", "1"}},
                 Ann.Key);
    Restart();
    EXPECT_TRUE(Ben.Play("questupdate").Has("error"));
    EXPECT_FALSE(Ann.Play("questupdate").Has("error"));
}

TEST_F(AccountsTest, ARefusedSignUpLeavesItsNameAndEmailFree) {
    const Values signUp{{"a", "initial"}, {"newusername", "Ann"}, {"newemail", "ann@example.org"}};
    // An empty device name is refused; the same values then work for Ann, so the refusal must not
    // have reserved them.
    EXPECT_TRUE(Player(Running, "").Register(signUp).Has("error"));
    EXPECT_EQ(Ann.Register(signUp)["uname"].Text(), "Ann");
}

TEST_F(AccountsTest, AnOlderChangeThatArrivesLateIsRefused) {
    Ann.Register({{"a", "loginService"}, {"service", "device"}});
    const auto rename = [&](const char* name, const char* time) {
        return Ann.Register({{"a", "updateCredentials"}, {"newusername", name}, {"ts", time}}, Ann.Key);
    };
    // The changes carry their own order in ts: 2 after 9 is late, while 9 again with the same name
    // is a repetition and succeeds. 80 is in order and is refused for another reason.
    EXPECT_EQ(rename("Mirela", "9")["uname"].Text(), "Mirela");
    EXPECT_EQ(rename("Adalie", "2")["error"].Text(), "LATE");
    EXPECT_EQ(rename("Mirela", "9")["uname"].Text(), "Mirela") << "once more, as the reply was lost";
    EXPECT_EQ(rename("Adalie", "80")["error"].Text(), "NAME") << "whoever has a name pays for another one";
}

TEST_F(AccountsTest, AnEmptyPasswordOpensNoAccount) {
    Ann.Register({{"a", "initial"}, {"newemail", "ann@example.org"}, {"newusername", "Ann"}});
    // Setting an empty password is accepted, but it must not become one that a login can match.
    EXPECT_FALSE(Ann.Register({{"a", "updateCredentials"}, {"newpassword", ""}}, Ann.Key).Has("error"));
    EXPECT_TRUE(Ben.Register({{"a", "registerNewDevice"}, {"password", ""}, {"email", "ann@example.org"}})
                    .Has("error"));
}

TEST_F(AccountsTest, ARequestNeedsTheSessionOfItsPlayer) {
    Ann.SignUp("Ann");
    Ben.SignUp("Ben");
    // A copy of Ben keeps his key. First only the uid is Ann's, then the session too; it still
    // fails, as the key that signs is not hers.
    Player thief = Ben;
    thief.UserID = Ann.UserID;
    EXPECT_EQ(thief.Play("questupdate")["error"].Text(), "SESSION");
    thief.SessionID = Ann.SessionID;
    EXPECT_EQ(thief.Play("questupdate")["error"].Text(), "SESSION");
    EXPECT_FALSE(Ann.Play("questupdate").Has("error"));
}

TEST_F(AccountsTest, ATokenOfAServiceSignsInAndIsLinkedToOnePlayerOnly) {
    const Values login{{"a", "loginService"}, {"service", "googlePlay"}};
    // It is token2 that decides who this is: the second login lacks token and still gets the same
    // uid, and without both it fails.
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

// Players of a load test, who share one device.
class GeneratedPlayers : public ServerTest {
  protected:
    Player Register(const std::string& name) {
        Player player(Running, "bench");
        player.Register({{"a", "initial"},
                         {"newemail", name + "@example.org"},
                         {"newusername", name},
                         {"newpassword", "attic"},
                         {"trt", "1"}});
        return player;
    }
    static std::string StartSession(Player& player) {
        return player.Register({{"a", "startSession"}}, player.Key)["seskey"].Text();
    }
    // Sends the session as seskey instead of the sid of ordinary requests.
    static Json FullInfo(Player& player, const std::string& session) {
        const Values values{{"a", "fullinfo"}, {"uid", player.UserID}, {"seskey", session}};
        return Json::Parse(player.Send("play", values, player.Key).Body);
    }
};

TEST_F(GeneratedPlayers, EachHasASessionOfHisOwn) {
    Player ann = Register("B000001"), ben = Register("B000002");
    const std::string anns = StartSession(ann), bens = StartSession(ben);
    Restart();
    EXPECT_EQ(FullInfo(ann, anns)["user"]["un"].Text(), "B000001");
    EXPECT_EQ(FullInfo(ben, bens)["test"].Int(), 1);
    // Ben's session does not fit Ann's uid and key. Starting a new session then ends her former
    // one.
    EXPECT_EQ(FullInfo(ann, bens)["error"].Text(), "SESSION");
    const std::string next = StartSession(ann);
    EXPECT_EQ(FullInfo(ann, anns)["error"].Text(), "SESSION");
    EXPECT_FALSE(FullInfo(ann, next).Has("error"));
}

TEST_F(GeneratedPlayers, OnlyGeneratedPlayersCanStartATestSession) {
    Register("B000001");
    Player carl(Running, "carl's phone");
    carl.SignUp("Carl");
    EXPECT_EQ(carl.Register({{"a", "startSession"}}, carl.Key)["error"].Text(), "SESSION");
    EXPECT_EQ(carl.Register({{"a", "startSession"}})["error"].Text(), "SESSION");
    EXPECT_EQ(FullInfo(carl, carl.SessionID)["error"].Text(), "SESSION");
    EXPECT_EQ(carl.Play("fullinfo")["test"].Int(), 0);
}

TEST_F(AccountsTest, EachNewNameCostsMoreAndARefusedOneNothing) {
    Ann.SignUp("Ann");
    Ben.SignUp("Ben");
    const auto rename = [&](const char* name) {
        return Ann.Play("profile", {{"type", "nameChange"}, {"name", name}});
    };
    EXPECT_EQ(rename("Hilda")["error"].Text(), "MONEY") << "a new player has 50 gems";
    Control("profile", {{"uid", Ann.UserID}, {"gems", 450}});
    // The sums also show that this refusal is free: of 450 gems the first change takes 100 and
    // leaves 350, so nothing was taken here. ncg then gives the next price, 200, and 350 - 200 =
    // 150 are left at the end. By then Ann's old name is free again.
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
