// If the server refuses a list, the page says that it could not be loaded, and shows the list once the server
// sends it.
#include "house/Customer.h"

namespace {

struct List {
    const char *Name = "", *Request = "";  // Request: which requests the server refuses
    const char* Way = "";                  // the way from the menu
};

constexpr List Lists[] = {
    {"news", R"("page":"changelog.json")", "tap ButtonNews/Button"},
    {"profile", R"("page":"objectInfo")", "tap ButtonProfile"},
    {"ranking", R"("page":"rankList")", "tap ButtonWarRanks"},
    {"clans", R"("a":"clan")", "tap ButtonClan/Button"},
    {"opponents", R"("a":"war")", "tap ButtonRaids; skip 2; tap ButtonAttack"},
};

class MissingLists : public testing::TestWithParam<const char*>, protected Customer {
  protected:
    void SetUp() override { SignUp(); }
    bool SaysSo() { return Ask("text Awaited/Words/Text").starts_with("ok This could not be loaded"); }
    void LookAt(const List& list) {
        SCOPED_TRACE(list.Name);
        Server.Control("fault", std::string("{") + list.Request + R"(,"times":1000000,)" + GetParam() + "}");
        for (int i = 0; i < 8 && !Ask("battle").starts_with("ok PanelReady - "); ++i) {
            Ask("tap MessageBox/Panel/Buttons/ButtonOK");
            Ask("key Escape");
            Do("skip 1");
        }
        Do(list.Way);
        EXPECT_TRUE(Within(20, [this] { return SaysSo(); })) << Ask("battle");
        Server.Control("clear", "{}");
        EXPECT_TRUE(Within(20, [this] { return !SaysSo(); })) << Ask("battle");
    }
};

TEST_P(MissingLists, AreRequestedUntilTheyCome) {
    for (const List& list : Lists) LookAt(list);
}

INSTANTIATE_TEST_SUITE_P(Answers, MissingLists,
                         testing::Values(R"("do":"drop")", R"("do":"status")", R"("do":"body","body":"{}")"));

}  // namespace
