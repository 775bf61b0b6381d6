#pragma once
#include "engine/core/Ref.h"
#include "engine/core/Routine.h"
#include "foundation/time/GrowingPause.h"
#include "foundation/time/Timer.h"

#include <cstdint>
#include <memory>

class AwaitedList;
class Opponent;
class VanePackage;
namespace engine {
class Animator;
class Component;
class Json;
class Label;
class Object;
}  // namespace engine

// Asks the server whom the player can raid, and reveals these opponents after a while, as if scouts had
// looked for them. For some minutes, only gems bring new opponents.
class OpponentSearch : public engine::Referable {
  public:
    // What the search needs of its screen. The widgets are set in the layout.
    class Screen {
      public:
        virtual ~Screen() = default;
        virtual void ClickOpponent(int32_t userID) = 0;
        virtual void ForgetOpponent() = 0;  // called when new opponents have come
        engine::Ref<Opponent> OpponentTemplate{};
        engine::Ref<engine::Object> OpponentList{};
        engine::Ref<AwaitedList> AwaitedOpponents{};
        engine::Ref<engine::Animator> OpponentAnimator{};
        engine::Ref<engine::Label> RedrawGemLabel{};  // the price of new opponents
        engine::Ref<engine::Label> LabelOthers{};     // the time until free ones
    };
    // `host` ends the search's routine together with its own.
    OpponentSearch(Screen& screen, engine::Component& host) : _screen(screen), _host(host) {}

    void Show();                  // shows the opponents, or looks for some if the last ones are too old
    void Redraw();                // buys new opponents
    void Tick(bool isListShown);  // called each second; looks for opponents again if the last search failed
    void Expire() { _opponentTimer.StopTimer(); }  // the next raid gets new opponents

  private:
    bool AreScoutsOut() const;  // whether opponents are loading or still being revealed
    bool MayFind() const;
    void FindOpponents(bool paid);
    void OpponentsReceived(VanePackage& reply);
    void OpponentsReceivedError(const VanePackage& failed);
    engine::Routine RevealOpponents(std::shared_ptr<VanePackage> reply);
    void ListOpponents(const engine::Json& found);
    void ShowOpponents(bool show);
    void EnableRedraw(bool enabled) const;
    void RefreshOthers() const;

    Screen& _screen;
    engine::Component& _host;
    Timer _opponentTimer{};  // while it runs, only gems bring new opponents
    GrowingPause _foundNobody{2, 60};
    double _opponentStartTime = -1;  // in unscaled seconds; the opponents are revealed 0.5 s later or more
    engine::RoutineHandle _revealing{};
    std::weak_ptr<const bool> _loadingOpponents{};  // expires when the request is answered or cancelled
};
