/*
 * Fills the row of one letter and answers its two buttons. LetterPages copies the template and
 * calls Init, which keeps the letter. The click methods use that letter without a test, so Init
 * has to come first.
 */
#include "screens/social/chat/MessageListElement.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/ColorHSL.h"
#include "net/messages/UserMsg.h"
#include "net/session/VaneNetwork.h"
#include "screens/shared/Neighbours.h"
#include "screens/social/chat/ShownMessage.h"
#include "screens/social/people/ModalUserMessageBox.h"
#include "state/player/ServerUser.h"

#include <algorithm>

AUTHORED(MessageListElement, Component, Background, LabelAdress, LabelDate, LabelText2, ColorSelf, ColorOther,
         ColorSystem, Star, ButtonReply, ButtonViewUser, ClickReply, ClickUserInfo);

namespace {

constexpr int32_t FirstPlayer = 1000;  // lower user ids belong to the game, not to players

}  // namespace

void MessageListElement::Init(const std::shared_ptr<UserMsg>& message) {
    _userMsg = message;
    const bool isOwn = message->FromUserID == VaneNetwork::GetUserID();
    // The player's own letters are never the game's, so isOwn decides first on colour and heading.
    // Of the others, sender 999 is the game and 1000 a player.
    const bool isGame = !isOwn && message->FromUserID < FirstPlayer;
    const engine::Color back = isOwn ? ColorSelf : isGame ? ColorSystem : ColorOther;
    LabelAdress->SetText((isOwn ? "TO: " : isGame ? "" : "FROM: ") + ShownName(message->Username));
    LabelDate->SetText(message->Time > 0 ? MessageTime(message->RealTime) : "");
    LabelText2->SetText(ShownText(message->Text));
    Background->SetColor(back);
    // The text colours are derived from the background, so a layout sets just one colour for each
    // kind of letter.
    LabelAdress->SetColor(ColorExtentions::Lighten(back, 0.3F));
    LabelDate->SetColor(ColorExtentions::Lighten(back, 0.3F));
    LabelText2->SetColor(ColorExtentions::Desaturate(ColorExtentions::Lighten(back, 0.1F), 0.1F));
    Star->SetActive(!message->Read);
    ButtonReply->SetActive(message->CanReply);
    ButtonViewUser->SetActive(!isGame);
}

int32_t MessageListElement::Other() const {
    return _userMsg->FromUserID == VaneNetwork::GetUserID() ? _userMsg->ToUserID : _userMsg->FromUserID;
}

void MessageListElement::ClickReply() {
    const auto user = std::make_shared<ServerUser>();
    user->UserID = Other();
    // Username belongs to the same player as Other(), whichever way the letter went.
    user->Name = _userMsg->Username;
    ModalUserMessageBox::Instance->ShowPrepareMessageToUser(user);
}

void MessageListElement::ClickUserInfo() {
    // The smaller id tests both ends at once: between 5 and 2000 it is 5, and no profile opens.
    // This also covers the player's own letters to the game, for which isGame is false.
    if (std::min(_userMsg->FromUserID, _userMsg->ToUserID) < FirstPlayer) return;
    Neighbours::Instance().ShowProfile(Other(), _userMsg->Username);
}
