#pragma once
#include "gui/lists/ListItem.h"

#include <vector>

namespace engine {
class Image;
class Label;
}  // namespace engine
class ChatListElementTheme;
struct ChatMsg;

// A line of the chat. Its colours come from ThemeServerMessage if the server has written it, else from the
// first of Themes that fits its channel.
class ChatListElement : public ListItem {
  public:
    engine::Ref<engine::Label> LabelName{}, LabelText2{}, LabelTime{};
    engine::Ref<engine::Image> BackgroundImage{};
    std::vector<engine::Ref<ChatListElementTheme>> Themes{};
    engine::Ref<ChatListElementTheme> ThemeServerMessage{};

    void ClickName();  // opens the profile of the player who wrote the line
    void DoSetDisplayObject(const ListObject&, int) override { RefreshDisplayObject(); }
    void RefreshDisplayObject() override;

  private:
    void Paint(const ChatMsg& message);
    void SetSizes();
};
