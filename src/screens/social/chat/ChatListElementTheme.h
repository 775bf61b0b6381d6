#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"

#include <string>

// The colours of lines in channels whose names begin with ChannelName. HL: the player's own lines.
class ChatListElementTheme : public engine::Component {
  public:
    std::string ChannelName{};  // empty: all channels
    engine::Color ColorTextName{}, ColorTextNameHL{}, ColorTextTime{}, ColorTextTimeHL{}, ColorText{},
        ColorTextHL{}, ColorBack{}, ColorBackHL{};
};
