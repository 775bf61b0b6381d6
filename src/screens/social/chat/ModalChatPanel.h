#pragma once
#include "engine/core/Color.h"
#include "engine/core/Routine.h"
#include "gui/elements/GUIElement.h"
#include "gui/elements/IGUIModalScreen.h"
#include "net/chat/ChatClient.h"
#include "screens/social/chat/LetterPages.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {
class Image;
class Label;
class Sprite;
class TextInput;
}  // namespace engine
class GUIButton;
class PopupAnimText;
class ScrollInfinite;

// The chat over every screen, with the player's letters as its second view. A battle pauses while the chat is
// open. While the chat is closed, this object is inactive: the button that opens the chat, and the lines that
// pop up, lie outside of it.
class ModalChatPanel : public GUIElement, public IGUIModalScreen, public LetterPages::Screen {
  public:
    using Part = engine::Ref<engine::Object>;
    using Text = engine::Ref<engine::Label>;
    static engine::Ref<ModalChatPanel> Instance;

    // ---- set in the layout, together with the parts of `LetterPages::Screen` ----
    // A label with a number shows and hides with its parent.
    Part ContainerChat{}, ContainerMessages{}, ContainerChannelButtons{};
    engine::Ref<ScrollInfinite> MessageList{};
    Part ContainerInfoMessage{};
    Text LabelInfoMessage{};
    engine::Ref<engine::TextInput> MessageInput{};
    engine::Ref<GUIButton> ButtonSend{};
    std::vector<Part> ButtonSendReady{};
    Part ButtonSendWorking{};
    engine::Ref<engine::Image> ChatButtonIcon{};
    Part ChatButtonIconDots{};
    engine::Color ButtonIconColorNormal{}, ButtonIconColorHighlight{};
    Text MessageNotificationLabel{};
    Part ChatButtonClan{}, ChatButtonClanOfficer{};
    Part GlowGlobal{}, GlowClan{}, GlowClanOfficer{}, GlowMessages{};
    Text LabelClanMessageCount{}, LabelClanOfficerMessageCount{}, LabelMessageCount{};
    engine::Ref<engine::Image> MuteButtonClan{}, MuteButtonClanOfficer{};
    std::shared_ptr<engine::Sprite> SpriteMuteOn{}, SpriteMuteOff{};
    Part OverlayContainer{};
    engine::Ref<PopupAnimText> PopupTemplate{};
    engine::Color ColorDefault{}, ColorOfficer{};  // colours of popped-up lines: the clan's, its officers'
    Part DiscordButtonPanel{};

    std::string Channel{};  // the chosen channel; empty until the chat has first connected

    void ClickChatButton();
    void Show();  // if the chat is open already, refreshes it
    void Hide() override;
    void SelectChannel(const std::string& name);  // "P", "clan" or "clanOfficer"
    void SendMessage();
    void OnMessageTextChanged();
    void OnMessageTextEnded();
    void ClickMuteButton(const std::string& kind);  // "C": the clan's channel, "CO": its officers'
    void ClickDiscord();
    void RefreshOptions();  // applies the text size that the player has chosen
    void ClickMessageButton();
    void ClickMessagesPageButton(int step) { _letters.Turn(step); }
    bool AreLettersShown() const override { return _container->IsActive() && _currentView == View::Letters; }
    void RefreshBadges() override;
    void OnSubmit() override { SendMessage(); }
    void OnBack() override { Hide(); }

    void DoAwake() override;
    void DoStart() override;
    void OnFrame() override;

  private:
    enum class View { Chat, Letters };
    inline static const std::string LineFor = "line for ";  // a draft's key is this and the channel's name

    // ModalChatPanel.cpp
    std::string ShownChannel() const;  // the channel whose lines are visible; empty: none
    void MarkShownAsViewed() const;
    void ShowInfo(const std::string& text);  // hides the list of lines; an empty text shows it again
    void ShowLines();
    void TurnTo(const std::string& channel);
    void RefreshTabs();
    void RefreshChatButton();
    void RefreshMuteButtons();
    void ChannelsUpdated();
    // ModalChatPanelLines.cpp
    void SetSending(bool sending);
    void Sent(const std::string& channel, bool taken);
    void MessagesReceived(bool isNew, const ChatClient::MessagesByChannel& kept,
                          const ChatClient::Messages& all);
    void PopUp(const std::shared_ptr<ChatMsg>& message);
    // Returns the width that the line needs.
    float MakePopUp(const ChatMsg& message, engine::Object& place) const;

    Part _container{};
    View _currentView = View::Chat;
    bool _initialized = false;  // the list has been filled since the panel was last shown
    bool _sending = false, _goesOnWriting = false;
    LetterPages _letters{*this, *this};
};
