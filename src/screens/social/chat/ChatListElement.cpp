/*
 * Fills one line of the chat list from the ChatMsg in BackingObject: first the texts, then the
 * colours of the fitting theme, then the font sizes. A refresh does all of this again, and does
 * nothing if the backing object is no ChatMsg.
 */
#include "screens/social/chat/ChatListElement.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/GameConfig.h"
#include "net/chat/ChatMsg.h"
#include "net/session/VaneNetwork.h"
#include "screens/shared/Neighbours.h"
#include "screens/social/chat/ChatListElementTheme.h"
#include "screens/social/chat/ShownMessage.h"
#include "state/player/GameOptions.h"

#include <algorithm>
#include <cmath>

AUTHORED(ChatListElementTheme, Component, ChannelName, ColorTextName, ColorTextNameHL, ColorTextTime,
         ColorTextTimeHL, ColorText, ColorTextHL, ColorBack, ColorBackHL);
AUTHORED(ChatListElement, ListItem, LabelName, LabelText2, LabelTime, BackgroundImage, Themes,
         ThemeServerMessage, ClickName);

void ChatListElement::RefreshDisplayObject() {
    const auto message = BackingObject.As<ChatMsg>();
    if (!message) return;
    LabelName->SetText(ShownName(message->Username));
    LabelText2->SetMarkup(message->ServerMessage);
    // Markup is on only for the server's lines, whose text is shown as it came. A player's text
    // goes through ShownText instead.
    LabelText2->SetText(message->ServerMessage ? message->Text : ShownText(message->Text, 1));
    LabelTime->SetText(message->Time > 0 ? MessageTime(message->RealTime) : "");
    Paint(*message);
    SetSizes();
}

void ChatListElement::Paint(const ChatMsg& message) {
    // The first match wins, so a theme with an empty ChannelName hides those after it and belongs
    // at the end.
    const auto fitting = std::ranges::find_if(Themes, [&](const engine::Ref<ChatListElementTheme>& theme) {
        return message.Channel.starts_with(theme->ChannelName);
    });
    // A player's line that no theme fits keeps the colours it had.
    if (!message.ServerMessage && fitting == Themes.end()) return;
    const ChatListElementTheme& theme = message.ServerMessage ? *ThemeServerMessage : **fitting;
    const bool isOwn = !message.ServerMessage && message.UserID == VaneNetwork::GetUserID();
    LabelName->SetColor(isOwn ? theme.ColorTextNameHL : theme.ColorTextName);
    LabelText2->SetColor(isOwn ? theme.ColorTextHL : theme.ColorText);
    LabelTime->SetColor(isOwn ? theme.ColorTextTimeHL : theme.ColorTextTime);
    BackgroundImage->SetColor(isOwn ? theme.ColorBackHL : theme.ColorBack);
}

void ChatListElement::SetSizes() {
    const GameOptions* options = GameOptions::Instance.Get();
    const GameConfig* device = GameConfig::Instance.Get();
    const bool isSmallScreen = device && device->DeviceScreenSize == GameConfig::ScreenSize::Small;
    // Large text on a small screen gets 55, with the time at 44. Normal text on other screens gets
    // 45 * 0.8 = 36, with the time at 28.8, rounded to 29.
    const float size =
        (options && options->ChatSize == ChatSizeOption::Large ? 55.F : 45.F) * (isSmallScreen ? 1.F : 0.8F);
    LabelText2->SetSizeMax(std::round(size));
    LabelName->SetSizeMax(std::round(size));
    LabelTime->SetFontSize(std::round(size * 0.8F));
}

void ChatListElement::ClickName() {
    const auto message = BackingObject.As<ChatMsg>();
    // Lines without a positive user id open no profile.
    if (message && message->UserID > 0)
        Neighbours::Instance().ShowProfile(message->UserID, message->Username);
}
