// A developer's tools open by themselves, and every button of theirs does something.
#include "house/DrivenClient.h"

#include <gtest/gtest.h>

#include <fstream>
#include <string>

namespace {

class Tools : public testing::TestWithParam<const char*>, protected DrivenClient {
  protected:
    Tools() : DrivenClient({"--scene", std::string("tools/") + GetParam()}) {}
    std::vector<std::string> Buttons() {
        std::vector<std::string> buttons;
        std::istringstream list(Ask("controls"));
        for (std::string control; std::getline(list, control, ';');)
            if (const size_t at = control.find("/Orders/Content/"); at != std::string::npos)
                buttons.push_back("Content/" + control.substr(at + 16, control.find(' ', at) - at - 16));
        return buttons;
    }
};

TEST_P(Tools, HaveOnlyButtonsThatWork) {
    Do("wait Bench 20; skip 1");
    for (const std::string& button : Buttons()) Do("tap " + button + "; skip 2");
    Do("quit");
    EXPECT_EQ(Client->End(), 0);
    std::ifstream log(LogFile());
    for (std::string line; std::getline(log, line);)
        EXPECT_FALSE(line.starts_with("[error]") || line.starts_with("[exception]")) << line;
}
INSTANTIATE_TEST_SUITE_P(All, Tools,
                         testing::Values("network", "effects", "camera", "cards", "figure", "text"));

TEST(Scenes, AClientWithoutItsFirstSceneEndsWithAnError) {
    Program client(
        {CLIENT, "--scene", "tools/nowhere", "--headless", "--data", testing::TempDir() + "nowhere"});
    EXPECT_EQ(client.End(), 1);
}

}  // namespace
