/*
 * Pages through the player's letters: Show and Turn lead to ShowPage, which prepares the window
 * and lets AskForPage send the request. The reply comes back through Loaded, which starts the
 * routine Display to fill the list. Counted reacts to a new number of letters and decides whether
 * the shown page has to change. Show and Turn do nothing while letters are loading.
 */
#include "screens/social/chat/LetterPages.h"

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

namespace {

constexpr int LastPageWithItsEnd = 19;  // the label of later pages has no room for two numbers

std::string Range(int page, int size) {
    // Pages count from 0 and letters from 1: with 20 a page, page 0 gives "1-20", page 19
    // "381-400" and page 20 just "401". The end is not cut to the real number of letters.
    const std::string first = Util::ToGUI(page * size + 1);
    return page > LastPageWithItsEnd ? first : first + "-" + Util::ToGUI((page + 1) * size);
}

// Whether the server has said that the player has no letters.
bool HasNoLetters() {
    return MessageNetwork::Instance->HasHeard() && MessageNetwork::Instance->MessagesCount == 0;
}

}  // namespace

void LetterPages::Show() {
    if (!MessageNetwork::IsLoadingMessages()) ShowPage(0);
}

void LetterPages::Turn(int step) {
    if (MessageNetwork::IsLoadingMessages()) return;
    ShowPage(std::clamp(_page + step, 0, MessageNetwork::Instance->GetMaxPage()));
}

void LetterPages::ShowPage(int page) {
    // Letters are removed at once only if the page changes. When the same page is asked for again,
    // they stay until Loaded replaces them.
    if (std::exchange(_page, page) != page) Clear();
    RefreshButtons();
    if (HasNoLetters()) {
        Clear();
        return _screen.AwaitedLetters->Came();
    }
    // The wait has to begin before the request: AskForPage may return to ShowPage, which can end
    // the wait with Came.
    _screen.AwaitedLetters->Await([this] { AskForPage(); }, !_screen.ListMessages->Children().empty());
    AskForPage();
}

// Asks for the shown page, or turns to the last one if letters have gone and the shown page no longer exists.
void LetterPages::AskForPage() {
    MessageNetwork& inbox = *MessageNetwork::Instance;
    // With page 3 shown and 2 now the last, this goes to ShowPage(2), which comes back here and
    // loads page 2.
    if (HasNoLetters() || (inbox.HasHeard() && _page > inbox.GetMaxPage()))
        ShowPage(inbox.GetMaxPage());
    else
        inbox.LoadMessages(_page);
}

void LetterPages::RefreshButtons() {
    const MessageNetwork& inbox = *MessageNetwork::Instance;
    const bool isFree = !MessageNetwork::IsLoadingMessages();
    RefreshPageInfo();
    // Counted reads this label back to learn whether the window says that there are no letters.
    _screen.LabelMessageContainerInfo->Host().SetActive(HasNoLetters());
    _screen.ButtonMessagePagePrev->Host().SetActive(_page > 0);
    _screen.ButtonMessagePageNext->Host().SetActive(_page < inbox.GetMaxPage());
    _screen.ButtonMessagePagePrev->SetInteractable(isFree);
    _screen.ButtonMessagePageNext->SetInteractable(isFree);
}

void LetterPages::RefreshPageInfo() {
    const MessageNetwork* inbox = MessageNetwork::Instance.Get();
    _screen.LabelMessagePageInfo->Host().SetActive(_screen.AreLettersShown() && inbox &&
                                                   inbox->MessagesCount > 0);
    if (inbox) _screen.LabelMessagePageInfo->SetText(Range(_page, inbox->MessagesPerPage));
}

void LetterPages::Clear() {
    // A routine still running would go on to add its letters to the emptied list.
    _display.Stop();
    for (engine::Object* letter : _screen.ListMessages->Children()) engine::Destroy(*letter);
}

void LetterPages::Counted() {
    _screen.RefreshBadges();
    // Waits a frame: the reply that counts the letters may also bring the letters themselves.
    _host.CallLater(0, [this] {
        const int count = MessageNetwork::Instance->MessagesCount;
        // Stored before the return below, so the count stays current while letters are hidden.
        // Only a rise since the last count means new letters.
        const bool came = count > std::exchange(_counted, count);
        if (!_screen.AreLettersShown() || MessageNetwork::IsLoadingMessages()) return;
        // A player who reads older letters keeps his page.
        const bool saysNone = _screen.LabelMessageContainerInfo->Host().IsActiveInTree();
        const int last = MessageNetwork::Instance->GetMaxPage();
        // Turns back if the shown page is gone, or if the count fell to 0 and the window doesn't
        // say so yet. The next case loads the newest page when the first letters arrive, or when
        // new ones come while the player looks at the newest.
        if (_page > last || (count == 0 && !saysNone))
            ShowPage(last);
        else if (count > 0 && (saysNone || (came && IsAtNewest())))
            ShowPage(0);
        else
            RefreshButtons();
    });
}

bool LetterPages::IsAtNewest() const {
    const engine::ScrollView& view = *engine::ScrollView::Around(*_screen.ListMessages);
    // A list that fits its view can't be scrolled, so it counts as being at the newest letter.
    // Otherwise the view must be within 0.01 of 0, where Display puts it.
    const bool fits = _screen.ListMessages->Rect()->Size().y <= view.ViewSize().y;
    return _page == 0 && (fits || view.Position().y < 0.01F);
}

void LetterPages::Loaded() {
    if (!_screen.AreLettersShown() || MessageNetwork::IsLoadingMessages()) return;
    RefreshButtons();
    const RecordList<UserMsg> page = MessageNetwork::Instance->GetMessages(_page);
    if (page.empty() && !HasNoLetters()) {  // this page is no longer in memory
        // If the page is still awaited, this reply was not the one for it, and the wait goes on.
        if (!_screen.AwaitedLetters->IsAwaited()) ShowPage(_page);
        return;
    }
    _screen.AwaitedLetters->Came();
    Clear();
    if (!page.empty()) _display = _host.StartRoutine(Display(page));
}

// Takes the page by value, because the routine outlives the local list in Loaded that it was
// started with.
engine::Routine LetterPages::Display(RecordList<UserMsg> page) {
    auto& group = *_screen.ListMessages->Get<engine::CanvasGroup>();
    group.SetAlpha(0);
    co_await engine::NextFrame();
    _screen.RefreshBadges();
    for (const auto& letter : page)
        engine::Copy(_screen.MessageTemplate->Host(), _screen.ListMessages.Get())
            .Get<MessageListElement>()
            ->Init(letter);
    co_await engine::NextFrame();
    engine::ScrollView::Around(*_screen.ListMessages)->SetVertical(0);
    // Comes after Init has set the stars from Read. A routine stopped earlier marks nothing as
    // read.
    MessageNetwork::Instance->MarkMessagesAsRead(page);
    group.SetAlpha(1);
    RefreshButtons();
}
