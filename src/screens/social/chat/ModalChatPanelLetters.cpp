// The player's letters, a page at a time.
#include "engine/core/Object.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "foundation/text/Util.h"
#include "gui/buttons/GUIButton.h"
#include "gui/lists/AwaitedList.h"
#include "gui/lists/ScrollInfinite.h"
#include "net/messages/MessageNetwork.h"
#include "screens/social/chat/MessageListElement.h"
#include "screens/social/chat/ModalChatPanel.h"

namespace {

constexpr int LastPageWithItsEnd = 19;  // the label of later pages has no room for two numbers

std::string Range(int page, int size) {
    const std::string first = Util::ToGUI(page * size + 1);
    return page > LastPageWithItsEnd ? first : first + "-" + Util::ToGUI((page + 1) * size);
}

// Whether the server has said that the player has no letters.
bool HasNoLetters() {
    return MessageNetwork::Instance->HasHeard() && MessageNetwork::Instance->MessagesCount == 0;
}

}  // namespace

void ModalChatPanel::ClickMessageButton() {
    MarkShownAsViewed();
    _currentView = View::Letters;
    ContainerMessages->SetActive(true);
    ContainerChat->SetActive(false);
    ShowInfo("");
    RefreshTabs();
    if (MessageNetwork::IsLoadingMessages()) return;
    ShowPage(0);
}

void ModalChatPanel::ClickMessagesPageButton(int step) {
    if (MessageNetwork::IsLoadingMessages()) return;
    ShowPage(std::clamp(_messagePage + step, 0, MessageNetwork::Instance->GetMaxPage()));
}

void ModalChatPanel::ShowPage(int page) {
    if (std::exchange(_messagePage, page) != page) ClearLetters();
    RefreshPageButtons();
    if (HasNoLetters()) {
        ClearLetters();
        return AwaitedLetters->Came();
    }
    AwaitedLetters->Await([this] { AskForPage(); }, !ListMessages->Children().empty());
    AskForPage();
}

// Asks for the shown page, or turns to the last one if letters have gone and the shown page no longer exists.
void ModalChatPanel::AskForPage() {
    MessageNetwork& inbox = *MessageNetwork::Instance;
    if (HasNoLetters() || (inbox.HasHeard() && _messagePage > inbox.GetMaxPage()))
        ShowPage(inbox.GetMaxPage());
    else
        inbox.LoadMessages(_messagePage);
}

void ModalChatPanel::RefreshPageButtons() {
    const MessageNetwork& inbox = *MessageNetwork::Instance;
    const bool isFree = !MessageNetwork::IsLoadingMessages();
    RefreshPageInfo();
    LabelMessageContainerInfo->Host().SetActive(HasNoLetters());
    ButtonMessagePagePrev->Host().SetActive(_messagePage > 0);
    ButtonMessagePageNext->Host().SetActive(_messagePage < inbox.GetMaxPage());
    ButtonMessagePagePrev->SetInteractable(isFree);
    ButtonMessagePageNext->SetInteractable(isFree);
}

void ModalChatPanel::RefreshPageInfo() {
    const MessageNetwork* inbox = MessageNetwork::Instance.Get();
    LabelMessagePageInfo->Host().SetActive(_currentView == View::Letters && inbox &&
                                           inbox->MessagesCount > 0);
    if (inbox) LabelMessagePageInfo->SetText(Range(_messagePage, inbox->MessagesPerPage));
}

void ModalChatPanel::ClearLetters() {
    _display.Stop();
    for (engine::Object* letter : ListMessages->Children()) engine::Destroy(*letter);
}

void ModalChatPanel::LettersCounted() {
    RefreshBadges();
    // Waits a frame: the reply that counts the letters may also bring the letters themselves.
    CallLater(0, [this] {
        const int count = MessageNetwork::Instance->MessagesCount;
        const bool came = count > std::exchange(_lettersCounted, count);
        if (_currentView != View::Letters || !_container->IsActive() || MessageNetwork::IsLoadingMessages())
            return;
        // A player who reads older letters keeps his page.
        const bool saysNone = LabelMessageContainerInfo->Host().IsActiveInTree();
        const int last = MessageNetwork::Instance->GetMaxPage();
        if (_messagePage > last || (count == 0 && !saysNone))
            ShowPage(last);
        else if (count > 0 && (saysNone || (came && IsAtNewestLetter())))
            ShowPage(0);
        else
            RefreshPageButtons();
    });
}

bool ModalChatPanel::IsAtNewestLetter() const {
    const engine::ScrollView& view = *engine::ScrollView::Around(*ListMessages);
    const bool fits = ListMessages->Rect()->Size().y <= view.ViewSize().y;
    return _messagePage == 0 && (fits || view.Position().y < 0.01F);
}

// Called for each reply with letters, also if another part of the game has asked for them.
void ModalChatPanel::LettersLoaded() {
    if (!Host().IsActive() || _currentView != View::Letters || MessageNetwork::IsLoadingMessages()) return;
    RefreshPageButtons();
    const RecordList<UserMsg> page = MessageNetwork::Instance->GetMessages(_messagePage);
    if (page.empty() && !HasNoLetters()) {  // this page is no longer in memory
        if (!AwaitedLetters->IsAwaited()) ShowPage(_messagePage);
        return;
    }
    AwaitedLetters->Came();
    ClearLetters();
    if (!page.empty()) _display = StartRoutine(DisplayLetters(page));
}

engine::Routine ModalChatPanel::DisplayLetters(RecordList<UserMsg> page) {
    auto& group = *ListMessages->Get<engine::CanvasGroup>();
    group.SetAlpha(0);
    co_await engine::NextFrame();
    RefreshBadges();
    for (const auto& letter : page)
        engine::Copy(MessageTemplate->Host(), ListMessages.Get()).Get<MessageListElement>()->Init(letter);
    co_await engine::NextFrame();
    engine::ScrollView::Around(*ListMessages)->SetVertical(0);
    MessageNetwork::Instance->MarkMessagesAsRead(page);
    group.SetAlpha(1);
    RefreshPageButtons();
}
