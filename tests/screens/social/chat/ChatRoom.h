/*
 * Runs the chat panel, the chat connection and the letter inbox in one scene against a local test
 * server. SetUp registers the fixture as the ChatPlayer, builds the scene and answers a first
 * package; a test then calls OpenSocket to connect the chat. Chat lines travel through the socket
 * of Server, while answers to packages come through the hub. As the socket works in real time, the
 * helpers wait with Until for a visible effect before they go on.
 */
#pragma once
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/Screen.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "foundation/text/Util.h"
#include "gui/lists/ScrollInfinite.h"
#include "gui/screens/GUIRoot.h"
#include "net/chat/ChatNetwork2.h"
#include "net/chat/ChatPlayer.h"
#include "net/messages/MessageNetwork.h"
#include "screens/social/chat/ModalChatPanel.h"
#include "state/player/GameOptions.h"
#include "support/Hub.h"
#include "support/TestServer.h"
#include "support/Until.h"

#include <fmt/format.h>

// The chat of a player (number 55) in the clan 7, with the test as the server.
class ChatRoom : public HubTest, protected ChatPlayer {
  protected:
    void SetUp() override {
        engine::StartEngine();
        engine::Screen::Set({1280, 720}, 160);
        HubTest::SetUp();
        // Comes before the scene is built, so the chat objects find this player from their first
        // frame.
        ChatPlayer::Use(this);
        engine::Prototype::Enter(
            engine::Build(engine::ParseNode(
                R"(<scene><use template="config/All"/><object name="Options"><GameOptions/></object>
                <object name="Messages"><MessageNetwork/></object><object name="Chat"><ChatNetwork2/></object>
                <widget name="Canvas"><Canvas/><use template="gui/screens/GUIRoot"><at path="Boxes">
                    <use template="screens/social/chat/Chat"/><use template="screens/social/people/ModalUserMessageBox"/>
                </at></use></widget></scene>)",
                "test.xml")),
            nullptr, true);
        Frames(3);
        ScriptedServer::Connect();
        Network->SessionSend(VanePackage::Make("play", OrderKind::Once));
        // The same time as Now, which the dates of the tests are counted from.
        Answer(R"({"t":1767225600})");
        Frames();
    }
    void TearDown() override {
        ChatPlayer::Use(nullptr);
        HubTest::TearDown();
        engine::ResetEngine();
    }
    int32_t ClanID() const override { return Clan; }
    // Read afresh from the two fields, so a test changes the rank or the clan just by assigning
    // them. Without a clan the result is false even if IsOfficer is still true.
    bool MayJoinOfficers() const override { return Clan > 0 && IsOfficer; }

    // The channels are quoted names pasted into a JSON list. An ASSERT that fails in here ends
    // only this helper, not the test that called it.
    void OpenSocket(const char* channels = R"("C7","CO7")") {
        Chat().UpdateChatServer(
            engine::Json::Parse(R"({"chatServerSSL":")" + Server.Socket("/chat") + "\"}"));
        ASSERT_TRUE(Until([&] { return Chat().IsConnected(); }));
        TellChannels(channels);
    }
    void TellChannels(const std::string& channels) {
        // Waits for more notices than lists sent before this one: the first list needs _heard
        // above 0, the second above 1.
        const int before = _lists++;
        Chat().SubscribeChatChannelsUpdated.Subscribe(Inbox(), [this] { ++_heard; });
        Server.SendText(R"({"t":"info","chs":[)" + channels + "]}");
        ASSERT_TRUE(Until([&] { return _heard > before; }));
    }
    // The text is pasted into JSON as it stands, so it must not contain quotes or backslashes.
    static std::string Says(int user, const std::string& text, const char* channel = "C7") {
        return fmt::format(R"({{"id":{},"un":"U{}","c":"{}","tx":"{}","tm":{}}})", user, user, channel, text,
                           Util::GetEpoch());
    }
    // Receives a line, some seconds apart from other ones.
    void Hear(const std::string& text, const char* channel = "C7") {
        Frames(1, 2);
        HearFrame(Says(8, text, channel), channel, text);
        Frames(1, 2);
    }
    // Waits until the front line of the channel has the text newest, so that text must differ from
    // the line already there, or the wait ends too early. If a frame holds several lines, newest
    // is the last of them. The two frames afterwards give the panel time to show it.
    void HearFrame(const std::string& frame, const char* channel, const std::string& newest) {
        Server.SendText(frame);
        ASSERT_TRUE(Until([&] {
            const auto* lines = Chat().GetMessages(channel);
            return lines && lines->front()->Text == newest;
        }));
        Frames(2);
    }

    static ModalChatPanel& Panel() { return *ModalChatPanel::Instance; }
    static ChatNetwork2& Chat() { return *ChatNetwork2::Instance; }
    static MessageNetwork& Inbox() { return *MessageNetwork::Instance; }
    // An empty result means that no message is visible, whatever text the label still holds.
    static std::string Info() {
        return Panel().ContainerInfoMessage->IsActiveInTree() ? Panel().LabelInfoMessage->Text() : "";
    }
    // The parent of the badge is switched off when there is nothing to count, which gives an empty
    // text here and not "0".
    static std::string Count(const ModalChatPanel::Text& badge) {
        return badge->Host().Parent()->IsActive() ? badge->Text() : "";
    }
    static size_t PopUps() { return Panel().OverlayContainer->Children().size(); }

    static constexpr int Now = 1767225600;
    int32_t Clan = 7;
    bool IsOfficer = true;
    TestServer Server{};

  private:
    int _lists = 0, _heard = 0;
};
