// The time that many chat lines at once take while the chat is open, and the memory in use after a million
// lines.
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/World.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/Stage.h"
#include "engine/render/Window.h"
#include "net/chat/ChatNetwork2.h"
#include "net/chat/ChatPlayer.h"
#include "net/messages/MessageNetwork.h"
#include "net/session/VaneNetwork.h"
#include "screens/social/chat/ModalChatPanel.h"
#include "support/Measure.h"
#include "support/TestServer.h"

#include <fmt/format.h>
#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <limits>

namespace {

constexpr const char* Scene =
    R"(<scene><use template="config/All"/><object name="Messages"><MessageNetwork/></object>
    <widget name="Canvas"><Canvas/><use template="gui/screens/GUIRoot"><at path="UnderBoxes"><use template="screens/social/chat/Chat"/></at></use></widget>
</scene>)";

// The clan number matches the channel "C7", which the listener waits for and the measurements
// write to.
struct Clansman : ChatPlayer {
    int32_t ClanID() const override { return 7; }
};

// Reads a line when the measurement calls Hear(), as if it had come from the socket.
struct FedChat : ChatNetwork2 {
    void Hear(const std::string& channel) {
        ++Said;
        ReadFrame(fmt::format(
            R"({{"id":{},"un":"Walker {}","c":"{}","tx":"I have seen {} owls, {} of them asleep.","tm":{}}})",
            1000 + Said % 97, Said % 97, channel, Said, Said % 13, 1767225600 + Said / 100));
    }
    int Said = 0;
};

void Frame() { engine::World::Instance().Frame(0.02); }

class Listener {
  public:
    // The player is in use and the chat object exists before the scene that shows them is built.
    // The members, and with them the server, are ready before this body starts.
    Listener() {
        engine::Window::Instance().Open({"bench", {1280, 720}, true});
        engine::StartEngine();
        ChatPlayer::Use(&_player);
        engine::Object& object = engine::Object::Create("Chat");
        Chat = &object.Add<FedChat>();
        engine::Prototype::Enter(engine::Build(engine::ParseNode(Scene, "bench")), nullptr, true);
        Frame();
        // The connection and the channel list arrive while frames run, so both loops keep turning
        // frames until the state is there. The channel has to be known before lines are fed into
        // it.
        Chat->UpdateChatServer(
            engine::Json::Parse(R"({"chatServerSSL":")" + _server.Socket("/chat") + "\"}"));
        while (!Chat->IsConnected()) Frame();
        _server.SendText(R"({"t":"info","chs":["C7"]})");
        while (!Chat->HasChannel("C7")) Frame();
        // The chat gets 60 lines before it opens, so the measurements start with a filled list and
        // not with an empty one.
        for (int i = 0; i < 60; ++i) Chat->Hear("C7");
        ModalChatPanel::Instance->Show();
        for (int i = 0; i < 30; ++i) Frame();
    }
    // The body runs before the members are destroyed: the player is withdrawn while it still
    // exists, and the engine is reset while the server is still there.
    ~Listener() {
        ChatPlayer::Use(nullptr);
        engine::ResetEngine();
        engine::Window::Instance().Close();
    }
    FedChat* Chat = nullptr;

  private:
    Clansman _player{};
    TestServer _server{};
};

const bench::Measurement Lines("chat lines", [] {
    Listener listener;
    // Declared after the listener and so destroyed before it, while the engine still runs.
    engine::RenderTarget target(1280, 720);
    // Times the reading of the lines together with the one frame that follows, its drawing and the
    // reading back of the picture.
    const auto seconds = [&](int lines) {
        const auto start = std::chrono::steady_clock::now();
        for (int i = 0; i < lines; ++i) listener.Chat->Hear("C7");
        Frame();
        engine::Stage::Instance().DrawScreen(target);
        target.Read();
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    };
    double one = std::numeric_limits<double>::max(), many = one;
    for (int i = 0; i < bench::Times(40); ++i) {
        one = std::min(one, seconds(1));
        many = std::min(many, seconds(200));
    }
    // The goal allows 200 lines three times the cost of a single one: 4 ms and 10 ms give 2.5,
    // which is good.
    bench::Print("chat lines: a frame that brings 200, in times of one that brings a single line", many / one,
                 3);
});

const bench::Measurement Memory("chat memory", [] {
    Listener listener;
    // A frame runs after every 200 lines, so they are taken in as they would be during play and do
    // not pile up until the end.
    const auto flood = [&](int lines, int others) {
        for (int i = 0; i < lines; ++i) {
            listener.Chat->Hear("C7");
            if (i % 200 == 0) Frame();
        }
        for (int i = 0; i < others; ++i) {
            // Each turn uses a new channel name, from "C100" on, and a letter with a new ID. Both
            // draw on the same counter, which therefore rises by two in each turn.
            listener.Chat->Hear("C" + std::to_string(100 + i));
            MessageNetwork::Instance->UpdateMessagesFromJSON(engine::Json::Parse(
                fmt::format(R"([{{"ID":{},"fID":1001,"un":"Bo","txt":"The owl is back.","d":5}}])",
                            ++listener.Chat->Said)));
        }
        for (int i = 0; i < 10; ++i) Frame();
        // Counts the bytes that the heap has handed out and not got back, after ten frames in
        // which pending work can finish.
        return static_cast<double>(mallinfo2().uordblks);
    };
    // The second flood adds to the first on the same listener: 10,000 + 990,000 lines make the
    // million, and 100 + 9,900 the others. The order matters, as the first figure must be taken
    // before the rest arrives. A ratio of at most 1.05 means that a hundred times the input may
    // add only a twentieth to the memory.
    const double few = flood(bench::Times(10'000), bench::Times(100));
    const double many = flood(bench::Times(990'000), bench::Times(9'900));
    bench::Print(
        "chat memory: after a million lines and 10,000 letters and foreign channels, in times of a hundredth",
        many / few, 1.05);
});

}  // namespace
