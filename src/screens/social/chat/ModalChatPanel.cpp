/*
 * Runs the chat window, which shows either a chat channel or the player's letters, and the chat
 * button with its badges. Channel and _currentView say what is chosen, and ShownChannel adds
 * whether the window is open. Events of the chat, the clan and the letters are subscribed to in
 * DoStart and end in refreshes of lines, tabs or badges. A change of channel runs through
 * SelectChannel, TurnTo and Show, while letters are left to _letters. Several steps ask
 * ShownChannel, so they must run before or after the state changes, as noted there.
 */
#include "screens/social/chat/ModalChatPanel.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/core/Part.h"
#include "engine/device/Device.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "foundation/device/PanelDB.h"
#include "foundation/text/Util.h"
#include "gui/boxes/PopupAnimText.h"
#include "gui/buttons/GUIButton.h"
#include "gui/lists/AwaitedList.h"
#include "gui/lists/ScrollInfinite.h"
#include "gui/screens/GUIRoot.h"
#include "gui/text/Drafts.h"
#include "net/chat/ChatNetwork2.h"
#include "net/messages/MessageNetwork.h"
#include "net/session/VaneNetwork.h"
#include "screens/shared/LineRoom.h"
#include "screens/social/chat/MessageListElement.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/player/GameOptions.h"
#include "state/rules/ServerRules.h"

AUTHORED(ModalChatPanel, GUIElement, ContainerChat, ContainerMessages, ContainerChannelButtons, MessageList,
         ContainerInfoMessage, LabelInfoMessage, MessageInput, ButtonSend, ButtonSendReady, ButtonSendWorking,
         ChatButtonIcon, ChatButtonIconDots, ButtonIconColorNormal, ButtonIconColorHighlight,
         MessageNotificationLabel, ChatButtonClan, ChatButtonClanOfficer, GlowGlobal, GlowClan,
         GlowClanOfficer, GlowMessages, LabelClanMessageCount, LabelClanOfficerMessageCount,
         LabelMessageCount, MuteButtonClan, MuteButtonClanOfficer, SpriteMuteOn, SpriteMuteOff,
         OverlayContainer, PopupTemplate, ColorDefault, ColorOfficer, DiscordButtonPanel, ListMessages,
         AwaitedLetters, MessageTemplate, ButtonMessagePagePrev, ButtonMessagePageNext, LabelMessagePageInfo,
         LabelMessageContainerInfo, ClickChatButton, Show, SelectChannel, SendMessage, OnMessageTextChanged,
         OnMessageTextEnded, ClickMuteButton, ClickDiscord, ClickMessageButton, ClickMessagesPageButton);

engine::Ref<ModalChatPanel> ModalChatPanel::Instance;

namespace {

// Null if there is no chat network. IsOpen and ShowLines use the result untested, so call them
// only when it is there.
ChatNetwork2* Chat() { return ChatNetwork2::Instance.Get(); }

std::string StatusName() { return Chat() ? engine::EnumName(Chat()->Status()) : "X"; }

int32_t Unread() { return MessageNetwork::Instance ? MessageNetwork::Instance->MessagesUnread : 0; }

// Shows the label with its parent if `count` is above 0, and hides both otherwise.
void ShowCount(const ModalChatPanel::Text& label, int count, const std::string& text) {
    label->SetText(text);
    label->Host().Parent()->SetActive(count > 0);
}

// Whether the chat server lists the channel for the player, and his clan's record still allows it.
bool IsOpen(const std::string& channel) {
    return Chat()->HasChannel(channel) &&
           (channel == ChatClient::ChannelPublic || channel == ChatClient::ChannelClan() ||
            channel == ChatClient::ChannelClanOfficer());
}

int CountNew(const std::string& channel, const std::string& shown) {
    // Counts 0 for a clan channel the player doesn't have, whose name is empty, and for the
    // channel he is reading right now.
    return channel.empty() || channel == shown || !Chat() ? 0 : Chat()->CountNewMessages(channel);
}

}  // namespace

void ModalChatPanel::DoAwake() {
    // A panel that does not become the instance skips all of the set-up.
    if (!engine::BecomeInstance(*this)) return;
    // Whether this first child is active is what the class takes as the window being open.
    _container = Host().Children().front();
    _container->SetActive(false);
    for (engine::Object* left : OverlayContainer->Children()) engine::Destroy(*left);
    OverlayContainer->SetActive(true);
    ChatButtonIcon->SetColor(ButtonIconColorNormal);
    ChatButtonIconDots->SetActive(false);
    ShowCount(MessageNotificationLabel, 0, "");
    ContainerMessages->SetActive(false);
    LabelMessageContainerInfo->Host().SetActive(false);
    LabelMessagePageInfo->SetText("");
    _letters.Clear();
    ContainerInfoMessage->SetActive(false);
    SetSending(false);
}

void ModalChatPanel::DoStart() {
    // Only a player who is signed in and has a name sees the chat button.
    GUIRoot::Instance->OnScreenChanged.Add(this, [this](GUIScreen*) {
        const VaneNetwork* network = VaneNetwork::Instance.Get();
        // Without a VaneNetwork there is no sign-in to test, and the button stays visible.
        const bool isThere = !network || (network->IsLoggedIn() && !network->Username.empty());
        ChatButtonIcon->Host().Parent()->SetActive(isThere);
    });
    if (Chat()) {
        Chat()->SubscribeChatChannelsUpdated.Subscribe(*this, [this] { ChannelsUpdated(); });
        Chat()->SubscribeChatMessagesDropped.Subscribe(*this, [this] {
            // Lines on view are drawn again so that the dropped ones disappear. With no channel on
            // view, the badges are enough.
            if (!ShownChannel().empty()) ShowLines();
            RefreshBadges();
        });
        Chat()->SubscribeChatMessagesTold.Subscribe(*this, [this] {
            // Matters only while the list has no lines yet: it replaces "Loading..." by the lines,
            // or by the note that there are none.
            if (!ShownChannel().empty() && !_initialized) ShowLines();
        });
        Chat()->SubscribeChatMessageReceived.Subscribe(
            *this,
            [this](bool isNew, const auto& kept, const auto& all) { MessagesReceived(isNew, kept, all); });
    }
    // The clan's record says who is an officer.
    if (ServerCampaign* campaign = Quillvane::GameManager::Campaign())
        campaign->ClanUpdated.Add(this, [this] {
            // A chosen channel that begins with C may have been closed or opened by the new
            // record, so the whole check runs. For other channels the tabs are enough, and only if
            // the window is open.
            if (Chat() && Channel.starts_with('C')) return ChannelsUpdated();
            if (_container->IsActive()) RefreshTabs();
        });
    if (!MessageNetwork::Instance) return;
    MessageNetwork::Instance->SubscribeMessageCountUpdated.Subscribe(*this, [this] { _letters.Counted(); });
    MessageNetwork::Instance->SubscribeMessagesLoaded.Subscribe(*this, [this] { _letters.Loaded(); });
}

// ---- showing and hiding -----------------------------------------------------------------------------------

void ModalChatPanel::ClickChatButton() {
    if (_container->IsActive())
        Hide();
    else
        Show();
}

void ModalChatPanel::Show() {
    // without this the chat stays below other open boxes
    if (!Host().IsActive()) GUIRoot::Instance->RegisterModalScreen(*this);
    Host().SetActive(true);
    _container->SetActive(true);
    OverlayContainer->SetActive(false);
    if (LineRoom* room = LineRoom::OfBattle()) room->Forget();
    const ServerRules* rules = Quillvane::GameManager::Rules();
    DiscordButtonPanel->SetActive(rules && !rules->LinkDiscord.empty());
    PanelDB::AddLine("chatw", "ModalChatPanel.Show: status=" + StatusName());

    const bool connected = Chat() && Chat()->IsConnected();
    // Without a connection the chat part is shown even if letters were chosen. _currentView stays
    // as it is, so the letters return with the connection.
    ContainerChat->SetActive(_currentView == View::Chat || !connected);
    ContainerMessages->SetActive(_currentView == View::Letters && connected);
    // ChannelsUpdated reads this back to tell whether the window was last drawn with a connection.
    ContainerChannelButtons->SetActive(connected);
    SetSending(_sending);
    if (!connected) {
        MessageInput->SetInteractable(false);
        return ShowInfo("Not connected to chat server.");
    }
    // No channel has been chosen before the first opening with a connection. Later openings keep
    // the last one.
    if (Channel.empty()) TurnTo(Chat()->GetPreferredChannel());
    if (ShownChannel() == ChatClient::ChannelPublic) Chat()->JoinPublicChannel();
    RefreshBadges();
    RefreshTabs();
    if (_currentView == View::Chat) ShowLines();
    MarkShownAsViewed();
    RefreshChatButton();
    RefreshMuteButtons();
    // Goes on to _letters.Show(), so opening the window on the letters starts at the newest page
    // again.
    if (_currentView == View::Letters) ClickMessageButton();
}

void ModalChatPanel::Hide() {
    if (!Host().IsActive()) return;
    OverlayContainer->SetActive(true);
    // Has to come before the container is hidden, since ShownChannel is empty from then on and
    // nothing would be marked.
    MarkShownAsViewed();
    _container->SetActive(false);
    _initialized = false;
    GUIElement::Hide();
    // Now that the window is closed, no channel is left out as being read, so the button is worked
    // out anew.
    RefreshChatButton();
}

void ModalChatPanel::OnFrame() {
    // Applies only while the public channel is chosen. After a turn to another channel its timeout
    // is no longer reset here.
    if (Channel != ChatClient::ChannelPublic || !Chat()) return;
    // A new connection has to join the channel again.
    if (_currentView == View::Chat) Chat()->JoinPublicChannel();
    Chat()->ResetPublicChannelTimeout();  // letters may cover the channel meanwhile
}

// An empty result means that no channel is being read: nothing is marked as viewed, and no channel
// is left out when new messages are counted.
std::string ModalChatPanel::ShownChannel() const {
    return _container->IsActive() && _currentView == View::Chat ? Channel : "";
}

void ModalChatPanel::MarkShownAsViewed() const {
    if (const std::string shown = ShownChannel(); Chat() && !shown.empty()) Chat()->MarkAsViewed(shown);
}

void ModalChatPanel::ShowInfo(const std::string& text) {
    LabelInfoMessage->SetText(text);
    ContainerInfoMessage->SetActive(!text.empty());
    // The text and the list take turns: an empty text hides the info and brings the lines back.
    MessageList->Host().SetActive(text.empty());
}

void ModalChatPanel::ShowLines() {
    const ChatClient::Messages* lines = Chat()->GetMessages(Channel);
    // A missing list and an empty one are treated alike. While this is false, the next
    // SubscribeChatMessagesTold tries again if a channel is on view.
    _initialized = lines && !lines->empty();
    if (!_initialized)
        return ShowInfo(Chat()->AwaitsMessages(Channel) ? "Loading..." : "No messages in chat channel.");
    ShowInfo("");
    MessageList->SetList(MakeListObjects(*lines));
}

void ModalChatPanel::ClickMessageButton() {
    // Must come before the view changes, because ShownChannel names a channel only in the chat
    // view.
    MarkShownAsViewed();
    _currentView = View::Letters;
    ContainerMessages->SetActive(true);
    ContainerChat->SetActive(false);
    ShowInfo("");
    RefreshTabs();
    _letters.Show();
}

// ---- channels ---------------------------------------------------------------------------------------------

void ModalChatPanel::SelectChannel(const std::string& name) {
    // The buttons pass fixed words, which become the present names of the clan's channels. Other
    // names, such as the preferred channel from ChannelsUpdated, pass unchanged.
    const std::string channel = name == "clan"          ? ChatClient::ChannelClan()
                                : name == "clanOfficer" ? ChatClient::ChannelClanOfficer()
                                                        : name;
    if (channel.empty()) return;  // the player has left the clan, and the button is not refreshed yet
    // Stands before the return below, so a click on the public channel joins it even if it is
    // already shown.
    if (channel == ChatClient::ChannelPublic && Chat()) Chat()->JoinPublicChannel();
    if (_currentView == View::Chat && channel == Channel) return;
    // Marks the old channel, so it has to run before _currentView and Channel change.
    MarkShownAsViewed();
    _currentView = View::Chat;
    // Otherwise the routine could go on behind the chat and mark letters as read that the player
    // has not seen.
    _letters.StopShowing();
    // Show draws the lines of Channel, so the channel must be set first.
    TurnTo(channel);
    Show();
}

// An unsent line is kept as a draft of its channel, or dropped if the player can't write there any more.
void ModalChatPanel::TurnTo(const std::string& channel) {
    if (channel == Channel) return;
    MessageInput->Unfocus();  // further typing would be meant for the old channel
    _goesOnWriting = false;
    // Uses the old name, so it runs before Channel is replaced. The public channel is spared the
    // test and keeps its draft even when the server does not list it.
    if (Channel != ChatClient::ChannelPublic && !IsOpen(Channel)) Drafts::Forget(LineFor + Channel);
    Channel = channel;
    // Needs the new name, as the drafts are kept under LineFor and the channel.
    Drafts::Show(*MessageInput, LineFor + Channel);
    OnMessageTextChanged();
}

void ModalChatPanel::ChannelsUpdated() {
    const bool wasConnected = ContainerChannelButtons->IsActive();
    // A channel that is no longer open is left for the preferred one. The public channel stays if
    // it is on view, but is left too while the window is closed or shows letters.
    if (!IsOpen(Channel) && ShownChannel() != ChatClient::ChannelPublic) {
        const std::string preferred = Chat()->GetPreferredChannel();
        // SelectChannel also opens the window and switches to the chat, so it is used only where
        // both are already so. TurnTo just swaps channel and draft, and the player stays with his
        // letters or the closed window.
        if (_container->IsActive() && _currentView == View::Chat)
            SelectChannel(preferred);
        else
            TurnTo(preferred);
    }
    RefreshBadges();
    if (!_container->IsActive()) return;
    // The window was drawn without a connection, so Show rebuilds all of it, and not just the
    // tabs.
    if (!wasConnected) return Show();
    RefreshTabs();
}

void ModalChatPanel::RefreshTabs() {
    const std::string clan = ChatClient::ChannelClan(), officers = ChatClient::ChannelClanOfficer();
    const bool isChat = _currentView == View::Chat;
    // Without a clan this button stays visible but can't be clicked, whereas the officers' button
    // is hidden altogether.
    engine::Part<GUIButton>(*ChatButtonClan).SetInteractable(!clan.empty());
    MuteButtonClan->Host().Parent()->SetActive(!clan.empty());
    ChatButtonClanOfficer->SetActive(!officers.empty());
    GlowGlobal->SetActive(isChat && Channel == ChatClient::ChannelPublic);
    // Without the test for an empty name, a player with no clan would see the glow while Channel
    // is still empty too.
    GlowClan->SetActive(isChat && !clan.empty() && Channel == clan);
    GlowClanOfficer->SetActive(isChat && !officers.empty() && Channel == officers);
    GlowMessages->SetActive(!isChat);
    _letters.RefreshPageInfo();
}

// ---- badges for new messages ------------------------------------------------------------------------------

void ModalChatPanel::RefreshBadges() {
    // Leaves out the channel on view, so its badge disappears when the player turns to it and the
    // badges are refreshed.
    const int clan = CountNew(ChatClient::ChannelClan(), ShownChannel());
    const int officers = CountNew(ChatClient::ChannelClanOfficer(), ShownChannel());
    ShowCount(LabelClanMessageCount, clan, Util::ToGUI(clan));
    ShowCount(LabelClanOfficerMessageCount, officers, Util::ToGUI(officers));
    ShowCount(LabelMessageCount, Unread(), Util::ToGUI(Unread()));
    RefreshChatButton();
}

void ModalChatPanel::RefreshChatButton() {
    // Unread letters light the button even while the letters are on view. Chat lights it only for
    // channels other than the global one, and ShownChannel is passed along as the one being read.
    const bool isNew = (Chat() && Chat()->HasNewNonGlobalMessages(ShownChannel())) || Unread() > 0;
    ChatButtonIcon->SetColor(isNew ? ButtonIconColorHighlight : ButtonIconColorNormal);
    ChatButtonIconDots->SetActive(isNew);
    ShowCount(MessageNotificationLabel, Unread(), std::to_string(Unread()));
}

// ---- switches and links -----------------------------------------------------------------------------------

void ModalChatPanel::ClickMuteButton(const std::string& kind) {
    GameOptions& options = *GameOptions::Instance;
    // "CO" is the officers' channel, and any other word means the clan's. The reference lets the
    // next line change the option itself.
    bool& muted = kind == "CO" ? options.MuteChatClanOfficer : options.MuteChatClan;
    muted = !muted;
    options.SaveSettings(false);
    RefreshMuteButtons();
}

void ModalChatPanel::RefreshMuteButtons() {
    const GameOptions* options = GameOptions::Instance.Get();
    // Without options both channels are shown as not muted.
    MuteButtonClan->SetSprite(options && options->MuteChatClan ? SpriteMuteOn : SpriteMuteOff);
    MuteButtonClanOfficer->SetSprite(options && options->MuteChatClanOfficer ? SpriteMuteOn : SpriteMuteOff);
}

void ModalChatPanel::ClickDiscord() {
    const ServerRules* rules = Quillvane::GameManager::Rules();
    // Show uses the same test to decide whether the button's panel is there.
    if (rules && !rules->LinkDiscord.empty()) engine::Device::OpenLink(rules->LinkDiscord);
}
