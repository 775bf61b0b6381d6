#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class ServerCard;

// An effect on a unit that lasts as long as a card lies on the unit. The effect reacts when the card is
// triggered, and goes on.
class BaseEffectOngoing : public engine::Component {
  public:
    using Callback = std::function<void()>;

    std::vector<engine::Ref<BaseEffectOngoing>>
        ChildEffects{};  // set on the template: parts of the same effect

    std::string EffectName{};  // the name of its template; empty for a part

    // Returns none if the template has no such component.
    static BaseEffectOngoing* Instantiate(const engine::Object& source, engine::Object& parent);
    const std::shared_ptr<ServerCard>& Card() const { return _card; }
    void SetCard(const std::shared_ptr<ServerCard>& card);  // also sets the card of the parts
    void Disable();                                         // called when the card no longer lies on the unit
    // Calls back once when the effect and all its parts have reacted, for each trigger.
    void CardTriggered(std::string_view type, Callback done);

    void OnStarted() override;
    void OnEnabled() override;  // keeps all copies of an effect in step

  protected:
    virtual void OnEffectStart() {}
    virtual void OnEffectEnd() {}
    virtual void HeroStationary() {}
    virtual void HeroMoving() {}
    virtual void OnCardTriggered(std::string_view /*type*/, Callback done) { done(); }

  private:
    void JoinPhase();

    std::shared_ptr<ServerCard> _card{};
};
