#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <memory>
#include <optional>
#include <vector>

class GUICard;
class GUIFollowTarget;
class ServerCard;

// Explains the numbers and colours of a card, until the card is closed.
class TutorialCardInfo : public engine::Component {
  public:
    using Hint = engine::Ref<GUIFollowTarget>;
    Hint HintCardMana{}, HintCardAttackDamage{}, HintCardAttackType{}, HintCardColor{};

    void ShowTutorialOnCard(GUICard& card);
    // Limits the hints to those that are enabled after DisableAllHints.
    void DisableAllHints() { _onlyShowHints.emplace(); }
    void EnableHint(const Hint& hint);
    void EnableAllHints() { _onlyShowHints.reset(); }
    void HideAllHints();

    void OnStarted() override;
    void OnFrame() override;

  private:
    void Refresh();
    void Show(const Hint& hint, const engine::Ref<engine::Object>& over);
    void ShowAttack(const ServerCard& card);
    void ShowColor(const ServerCard& card);

    std::optional<std::vector<Hint>> _onlyShowHints{};
    engine::Ref<GUICard> _currentCard{};
    std::shared_ptr<ServerCard> _currentServerCard{};
};
