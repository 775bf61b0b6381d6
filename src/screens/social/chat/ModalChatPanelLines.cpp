// The lines of a channel: sending, receiving, and the size of the text.
#include "engine/core/Object.h"
#include "engine/data/Unicode.h"
#include "engine/input/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextInput.h"
#include "foundation/text/Util.h"
#include "gui/boxes/PopupAnimText.h"
#include "gui/buttons/GUIButton.h"
#include "gui/lists/ScrollInfinite.h"
#include "gui/text/Drafts.h"
#include "net/chat/ChatNetwork2.h"
#include "screens/shared/LineRoom.h"
#include "screens/social/chat/ModalChatPanel.h"
#include "screens/social/chat/ShownMessage.h"
#include "state/player/GameOptions.h"

#include <fmt/format.h>

namespace {

constexpr size_t MostPopUps = 5;
constexpr int LongestPopUp = 90, ShortestPopUp = 12;  // characters that a popped-up line shows

// Only channels whose names begin with "C" can be muted. "CO" begins with "C" as well, so it is
// tested first: "CO5" follows the officers' option, "C5" the clan's. Before the options exist,
// nothing counts as muted.
bool IsMuted(const std::string& channel) {
    const GameOptions* options = GameOptions::Instance.Get();
    if (!options || !channel.starts_with('C')) return false;
    return channel.starts_with("CO") ? options->MuteChatClanOfficer : options->MuteChatClan;
}

}  // namespace

// ---- writing ----------------------------------------------------------------------------------------------

void ModalChatPanel::SetSending(bool sending) {
    // The flag has to change before OnMessageTextChanged() runs at the end, because that method
    // reads it to decide whether the send button can be pressed.
    _sending = sending;
    MessageInput->SetInteractable(!sending);
    for (const Part& ready : ButtonSendReady) ready->SetActive(!sending);
    ButtonSendWorking->SetActive(sending);
    OnMessageTextChanged();
}

void ModalChatPanel::OnMessageTextChanged() {
    ButtonSend->SetInteractable(!_sending && !MessageInput->Text().empty());
}

// Enter sends the line and asks for the focus to come back afterwards. The wish is set before
// sending, since Sent() uses it up and may run before OnSubmit() returns. Afterwards it stays only
// while a line is on its way: an empty text starts no sending and so leaves no wish behind.
void ModalChatPanel::OnMessageTextEnded() {
    if (!engine::Input::WentDown(engine::Key::Enter)) return;  // the player has tapped beside the input
    _goesOnWriting = true;
    OnSubmit();
    _goesOnWriting = _sending;
}

// The text stays in the locked input until the answer comes, so a refused line isn't lost. The
// callback keeps its own copy of the channel, as the player may turn to another one meanwhile. The
// draft of a taken line is forgotten even if the panel is gone by then.
void ModalChatPanel::SendMessage() {
    const std::string text = MessageInput->Text();
    if (text.empty() || _sending || !ChatNetwork2::Instance) return;
    MessageList->ScrollRect()->SetVertical(0);
    SetSending(true);
    ChatNetwork2::Instance->SendChatMessage(Channel, text,
                                            [self = engine::Ref(*this), channel = Channel](bool taken) {
                                                if (taken) Drafts::Forget(LineFor + channel);
                                                if (self) self->Sent(channel, taken);
                                            });
}

void ModalChatPanel::Sent(const std::string& channel, bool taken) {
    // If the player has changed the channel since sending, the input belongs to the new channel
    // and keeps its text.
    if (taken && channel == Channel) MessageInput->SetText("");
    SetSending(false);
    // The focus comes after SetSending(false), because the input isn't interactable while a line
    // is being sent. The wish is used up even if the panel has been closed.
    if (std::exchange(_goesOnWriting, false) && _container->IsActive()) MessageInput->Focus();
}

// ---- receiving messages -----------------------------------------------------------------------------------

void ModalChatPanel::MessagesReceived(bool isNew, const ChatClient::MessagesByChannel& kept,
                                      const ChatClient::Messages& all) {
    const std::string shown = ShownChannel();
    const ChatClient::Messages* lines = ChatNetwork2::Instance->GetMessages(shown);
    // The list is touched only if this delivery has lines for the visible channel. It then gets
    // the channel's whole store, not just the additions. The first filling sets the list afresh;
    // later ones also tell it how many lines are new, for example 2 of 40.
    if (const ChatClient::Messages* added = kept.Find(shown); added && lines) {
        ShowInfo("");
        if (std::exchange(_initialized, true))
            MessageList->DoAddToList(MakeListObjects(*lines), static_cast<int>(added->size()), false);
        else
            MessageList->SetList(MakeListObjects(*lines));
    }
    // Old messages and an open chat cause no pop-ups. The badges are refreshed in every case, also
    // for channels that aren't visible.
    if (isNew && !_container->IsActive())
        for (const auto& message : all) PopUp(message);
    RefreshBadges();
}

// While five lines are popped up, further messages only count in the badges.
void ModalChatPanel::PopUp(const std::shared_ptr<ChatMsg>& message) {
    // Lines of the public channel don't pop up, whatever the options say.
    if (message->Channel == ChatClient::ChannelPublic || IsMuted(message->Channel)) return;
    // In a battle the line goes to the battle's own strip, and the limit of MostPopUps isn't
    // applied here. The strip may ask for the line when the panel no longer exists; the width is
    // then 0.
    if (LineRoom* room = LineRoom::OfBattle())
        return room->Show([self = engine::Ref(*this), message](engine::Object& strip) {
            return self ? self->MakePopUp(*message, strip) : 0;
        });
    if (OverlayContainer->Children().size() < MostPopUps) MakePopUp(*message, *OverlayContainer);
}

// Tries 90 characters of the message, then 87, 84 and so on down to 12, until the wrapped text is
// no higher than its label. If even 12 characters are too high, that shortest line is used all the
// same. The dots appear only if something was cut off.
float ModalChatPanel::MakePopUp(const ChatMsg& message, engine::Object& place) const {
    engine::Object& copy = engine::Copy(PopupTemplate->Host(), &place);
    copy.Transform().SetLocalScale(1);
    auto& popup = *copy.Get<PopupAnimText>();
    popup.SetColor(message.Channel.starts_with("CO") ? ColorOfficer : ColorDefault);
    // The layout is computed at once, because the loop below measures the text against the label's
    // size, which has to be up to date for the fresh copy.
    engine::Layout::Now(copy);
    engine::Label& words = *popup.TextGUI;
    const engine::RectTransform& room = *words.Host().Rect();
    const std::string name = "<color=#444444>" + ShownName(message.Username) + ":</color> ";
    std::string line;
    for (int length = LongestPopUp; length >= ShortestPopUp;
         length -= 3) {  // until the line fits in full size
        const std::string text = engine::Substring(message.Text, 0, length);
        line = name + Util::Foreign(text) + (text.size() < message.Text.size() ? "..." : "");
        words.SetText(line);
        if (words.PreferredHeight(room.Size().x) <= room.Size().y) break;
    }
    popup.Init(line, "");
    // What the place needs beside the label, plus the unwrapped width of the words. With a place
    // of 600, a label of 500 and words of 320, the result is 420.
    return place.Rect()->Size().x - room.Size().x + words.PreferredWidth();
}

// ---- the size of the text ---------------------------------------------------------------------------------

void ModalChatPanel::RefreshOptions() {
    const GameOptions* options = GameOptions::Instance.Get();
    const bool large = options && options->ChatSize == ChatSizeOption::Large;
    MessageList->ElementSize = MessageList->ElementSizeBigScreen = large ? 200 : 150;
    MessageList->ElementSizeSmallScreen = large ? 250 : 200;
    // Only a list that is visible has its rows resized in place; a hidden one is emptied and
    // reset. Both come after the new sizes are set.
    if (MessageList->Host().IsActiveInTree())
        MessageList->ResizeElements();
    else
        MessageList->ClearAndReset();
}
