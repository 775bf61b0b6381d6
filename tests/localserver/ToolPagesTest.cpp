/*
 * Checks the tool pages by handing requests straight to the server. Reading cards needs no
 * account; an upload needs one and ends up in content.json, which the tests read back. The account
 * exists only in the settings made by the constructor.
 */
#include "Player.h"

namespace {

class ToolPagesTest : public ServerTest {
  protected:
    ToolPagesTest() {
        Settings settings = MakeSettings();
        settings.UploadUser = "ann";
        settings.UploadPassword = "s3cret";
        Running = std::make_unique<Server>(settings);
    }
    HttpReply Upload(const std::string& document, const std::string& who = "ann:s3cret") {
        // An empty name sends no credentials at all, while ":" sends an empty name with an empty
        // password.
        return Running->Answer({"POST", "/tools/upload", "", "", "json=" + Escaped(document),
                                who.empty() ? "" : "Basic " + Base64(who)});
    }
    // A missing file reads as empty, so the same comparison covers the case that nothing was
    // stored.
    std::string Uploaded() const { return ReadFile(Folder / "content.json").value_or(""); }
};

TEST_F(ToolPagesTest, ListCardsCratesAndHeroes) {
    const Json list = Json::Parse(Running->Answer({"GET", "/tools/cards", "", "", ""}).Body);
    EXPECT_GT(list["cards"].Size(), 100);
    EXPECT_NE(list["crates"].Print().find(R"({"n":"Guard Chest","i":"crate_iron"})"), std::string::npos);
    EXPECT_EQ(list["heroes"].At(0)["n"].Text(), "Aldwen");
    EXPECT_EQ(list["heroes"].At(0)["lc"].Size(), 3);
    const auto card = [&](const char* id) {
        return Running->Answer({"GET", "/tools/card", std::string("v=1&id=") + id, "", ""}).Body;
    };
    EXPECT_EQ(card("1"), Json::List({list["cards"].At(0)}).Print());
    EXPECT_EQ(card("99999"), "[]");
}

TEST_F(ToolPagesTest, UploadsNeedThePasswordAndAWholeDocument) {
    for (const char* who : {"", "ann:", "ann:S3cret", "bob:s3cret", ":"})
        EXPECT_EQ(Upload(R"({"music":[]})", who).Status, 401) << who;
    EXPECT_EQ(Uploaded(), "");
    const std::string document = R"({"music":[{"filename":"road"}],"immi":[]})";
    EXPECT_EQ(Upload(document).Body, R"({"kept":"music 1, immi 0"})");
    EXPECT_EQ(Uploaded(), document);
    // Empty, cut short, not an object, and a text where a list belongs: each is refused, and the
    // stored document must survive.
    for (const char* damaged : {"", R"({"music":[{"filena)", "[]", R"({"music":"road"})"})
        EXPECT_EQ(Upload(damaged).Status, 400) << damaged;
    EXPECT_EQ(Uploaded(), document);
    Restart();  // without an upload user
    // Empty credentials equal the unset ones and must still not open the page.
    EXPECT_EQ(Upload(document, ":").Status, 401);
}

}  // namespace
