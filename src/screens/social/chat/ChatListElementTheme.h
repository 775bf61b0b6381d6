#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"

#include <string>

// The colours of the lines in channels whose names begin alike; HL are those of the player's own.
class ChatListElementTheme : public engine::Component {
  public:
    std::string ChannelName{};  // empty: of all
    engine::Color ColorTextName{}, ColorTextNameHL{}, ColorTextTime{}, ColorTextTimeHL{}, ColorText{},
        ColorTextHL{}, ColorBack{}, ColorBackHL{};
};
