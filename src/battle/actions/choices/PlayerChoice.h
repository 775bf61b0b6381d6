#pragma once
#include "battle/board/ClientAction.h"
#include "net/package/OrderKind.h"

#include <functional>
#include <memory>
#include <string>
#include <utility>

class VanePackage;

// A question that an action puts to the player. If the server does not take the answer, the player is asked
// again, unless Failure::AskAgain is false. When the server has taken an answer, OnContinue ends the action.
// Each action that asks has a PlayerChoice as its member `_choice`:
//     _choice.Ask([this] {
//         BattleStory::Instance().ShowDialogueInitiate(_options, _choice.Heard([this](int32_t option) {
//             _choice.Send({{"t", "nd"}, {"blockid", _block}, {"oc", std::to_string(option)}});
//         }));
//     });
class PlayerChoice {
  public:
    using Callback = std::function<void()>;
    using Parameters = engine::OrderedMap<std::string, std::string>;

    // What the client does when the server has not taken an answer.
    struct Failure {
        // The title of the banner that shows the error. Without a title, Undo shows the error; without an
        // Undo, a box does.
        std::string Banner{};
        std::function<void(VanePackage&)> Undo{};  // takes back what the answer has changed
        bool AskAgain = true;
        OrderKind Kind = OrderKind::Move;
    };

    explicit PlayerChoice(ClientAction& asker) : _asker(asker) {}

    void Ask(Callback show) { Ask(std::move(show), Failure()); }
    void Ask(Callback show, Failure failure);
    void AskAgain();
    // Returns false, and sends nothing, before Ask, while an answer is on its way, and once the action is
    // over.
    bool Send(const Parameters& answer);
    bool Send(const Parameters& answer, Failure failure);  // `failure` is for this answer alone
    bool IsOpen() const;                                   // true if Send would send an answer now

    // Makes the handler for the screen that shows the question. The handler does nothing unless IsOpen. If
    // the screen drops it without an answer, the question is asked anew.
    template <class Then>
    auto Heard(Then then) {
        return [this, asker = engine::Ref(_asker), forgotten = WhenForgotten(),
                then = std::move(then)](auto&&... answer) {
            if (asker && IsOpen()) then(std::forward<decltype(answer)>(answer)...);
        };
    }

  private:
    Callback WhenForgotten();
    void Failed(const Failure& failure, VanePackage& reply);

    ClientAction& _asker;
    Callback _show{};
    Failure _failure{};
    int32_t _asked = 0;  // rises each time the question is asked; 0: never asked
    bool _sending = false;
};
