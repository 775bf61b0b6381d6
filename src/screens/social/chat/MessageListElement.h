#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <memory>

namespace engine {
class Image;
class Label;
}  // namespace engine
struct UserMsg;

// A letter, with buttons to answer it and to open the other player's profile.
class MessageListElement : public engine::Component {
  public:
    engine::Ref<engine::Image> Background{};
    engine::Ref<engine::Label> LabelAdress{}, LabelDate{}, LabelText2{};
    engine::Color ColorSelf{}, ColorOther{}, ColorSystem{};
    engine::Ref<engine::Object> Star{};  // marks a letter that has not been read
    engine::Ref<engine::Object> ButtonReply{}, ButtonViewUser{};

    void Init(const std::shared_ptr<UserMsg>& message);
    void ClickReply();
    void ClickUserInfo();

  private:
    int32_t Other() const;  // the id of the other player: the letter's sender or recipient

    std::shared_ptr<UserMsg> _userMsg{};
};
