#pragma once
#include "battle/board/ClientAction.h"
#include "net/package/OrderKind.h"

#include <functional>
#include <memory>
#include <string>
#include <utility>

class VanePackage;

// A question that an action puts to the player: asked again until the server has taken an answer, which ends
// the action (OnContinue). A member of each action that asks:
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
        std::string Banner{};  // title of the error's banner; empty: Undo shows the error, or else a box
        std::function<void(VanePackage&)>
            Undo{};  // takes back what the answer has changed; without a Banner it also shows the error
        bool AskAgain = true;
        OrderKind Kind = OrderKind::Move;
    };

    explicit PlayerChoice(ClientAction& asker) : _asker(asker) {}

    void Ask(Callback show) { Ask(std::move(show), Failure()); }
    void Ask(Callback show, Failure failure);
    void AskAgain();
    // Returns false, and sends nothing, while an answer is on its way and once the action is over.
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
