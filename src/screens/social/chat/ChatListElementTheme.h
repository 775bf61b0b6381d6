#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"

#include <string>

// The colours of chat lines in channels whose names begin with ChannelName. Colours that end with HL are for
// the player's own lines.
class ChatListElementTheme : public engine::Component {
  public:
    std::string ChannelName{};  // empty: the theme fits all channels
    engine::Color ColorTextName{}, ColorTextNameHL{}, ColorTextTime{}, ColorTextTimeHL{}, ColorText{},
        ColorTextHL{}, ColorBack{}, ColorBackHL{};
};
