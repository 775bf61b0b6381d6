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

constexpr int LastPageWithItsEnd = 19;  // later ones have no room for two numbers

std::string Range(int page, int size) {
    const std::string first = Util::ToGUI(page * size + 1);
    return page > LastPageWithItsEnd ? first : first + "-" + Util::ToGUI((page + 1) * size);
}

}  // namespace

void ModalChatPanel::ClickMessageButton() {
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
    LabelMessagePageInfo->SetText(Range(page, MessageNetwork::Instance->MessagesPerPage));
    if (MessageNetwork::Instance->MessagesCount == 0) return AwaitedLetters->Came();
    AwaitedLetters->Await([this] { MessageNetwork::Instance->LoadMessages(_messagePage); },
                          !ListMessages->Children().empty());
    MessageNetwork::Instance->LoadMessages(page);
}

void ModalChatPanel::RefreshPageButtons() {
    const MessageNetwork& inbox = *MessageNetwork::Instance;
    const bool isFree = !MessageNetwork::IsLoadingMessages();
    LabelMessageContainerInfo->Host().SetActive(inbox.MessagesCount == 0);
    ButtonMessagePagePrev->Host().SetActive(_messagePage > 0);
    ButtonMessagePageNext->Host().SetActive(_messagePage < inbox.GetMaxPage());
    ButtonMessagePagePrev->SetInteractable(isFree);
    ButtonMessagePageNext->SetInteractable(isFree);
}

void ModalChatPanel::ClearLetters() {
    _display.Stop();
    for (engine::Object* letter : ListMessages->Children()) engine::Destroy(*letter);
}

void ModalChatPanel::LettersCounted() {
    RefreshBadges();
    // The same reply may bring them along.
    CallLater(0, [this] {
        const int count = MessageNetwork::Instance->MessagesCount;
        const bool came = count > std::exchange(_lettersCounted, count);
        if (_currentView != View::Letters || !_container->IsActive() || MessageNetwork::IsLoadingMessages())
            return;
        // A player who reads older ones is left alone.
        const bool saysNone = LabelMessageContainerInfo->Host().IsActiveInTree();
        if (count > 0 && (saysNone || (came && IsAtNewestLetter()))) ShowPage(0);
    });
}

bool ModalChatPanel::IsAtNewestLetter() const {
    const engine::ScrollView& view = *engine::ScrollView::Around(*ListMessages);
    const bool fits = ListMessages->Rect()->Size().y <= view.ViewSize().y;
    return _messagePage == 0 && (fits || view.Position().y < 0.01F);
}

// Any reply with letters tells this, also one that was asked for elsewhere.
void ModalChatPanel::LettersLoaded() {
    if (!Host().IsActive() || _currentView != View::Letters || MessageNetwork::IsLoadingMessages()) return;
    AwaitedLetters->Came();
    RefreshPageButtons();
    const RecordList<UserMsg> page = MessageNetwork::Instance->GetMessages(_messagePage);
    ClearLetters();
    ShowInfo(page.empty() ? "No messages." : "");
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
