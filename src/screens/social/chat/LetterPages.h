#pragma once
#include "engine/core/Ref.h"
#include "engine/core/Routine.h"
#include "net/messages/UserMsg.h"

class AwaitedList;
class GUIButton;
class MessageListElement;
namespace engine {
class Component;
class Label;
class Object;
}  // namespace engine

// The player's letters in the chat's window, a page at a time.
class LetterPages : public engine::Referable {
  public:
    // What the pages need of the chat's window. The widgets are set in the layout.
    class Screen {
      public:
        virtual ~Screen() = default;
        virtual bool AreLettersShown() const = 0;
        virtual void RefreshBadges() = 0;
        engine::Ref<engine::Object> ListMessages{};  // the shown page, in a scroll view
        engine::Ref<AwaitedList> AwaitedLetters{};
        engine::Ref<MessageListElement> MessageTemplate{};
        engine::Ref<GUIButton> ButtonMessagePagePrev{}, ButtonMessagePageNext{};
        engine::Ref<engine::Label> LabelMessagePageInfo{}, LabelMessageContainerInfo{};
    };
    // `host` ends the routines and delayed calls of the pages together with its own.
    LetterPages(Screen& screen, engine::Component& host) : _screen(screen), _host(host) {}

    void Show();          // shows the newest letters
    void Turn(int step);  // 1: to older letters
    void Clear();
    void StopShowing() { _display.Stop(); }  // the list stays as far as it has been filled
    void RefreshPageInfo();
    void Counted();  // the server has told how many letters there are
    void Loaded();   // a reply had letters, perhaps for another part of the game

  private:
    void ShowPage(int page);
    void AskForPage();
    void RefreshButtons();
    bool IsAtNewest() const;
    engine::Routine Display(RecordList<UserMsg> page);

    Screen& _screen;
    engine::Component& _host;
    int _page = 0;     // 0: the newest letters
    int _counted = 0;  // letters, when the server last told
    engine::RoutineHandle _display{};
};
