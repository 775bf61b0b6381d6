#pragma once
#include "engine/core/Event.h"
#include "state/clan/ServerClan.h"
#include "state/player/Setting.h"

#include <functional>
#include <optional>
#include <string>

// What the player sets in his clan: its rules and words, and the hero whom he lends to the others.
class ClanEdits {
  public:
    ClanEdits();
    void Learn(const ServerClan* clan);  // or none
    void LearnHero(int32_t lent);

    struct Rules {
        std::string Message{}, Description{};
        ServerClan::InviteType Invite{};
        ServerClan::ReqWarScoreType ReqWarScore{};
    };
    Rules Shown() const;           // as the player has set them
    void Set(const Rules& rules);  // kept on this device
    // The player has read this one, and his own is to replace no other.
    void SetMessage(const std::string& message, const std::string& before);
    int32_t LentHero() const;
    void Lend(int32_t hero);
    void Save();

    // Somebody else has written to the clan while the player did. Without anybody who asks him, his words are
    // dropped, and he reads so.
    std::function<bool(const std::string& words, const std::string& theirs)> AskAgain{};
    // What the player has written and the clan doesn't take, and what stands there instead.
    std::function<void(const Rules& refused, const Rules& standing)> Refused{};
    engine::Event<> Changed{};  // by an answer, or by somebody else

  private:
    PackagePointer RulesOrder(const Setting::Fields& now, const Setting::Fields& wanted) const;
    Setting::Refusal Explain(const VanePackage& refused, const Setting::Fields& sent) const;

    Setting _rules, _hero;
    std::optional<std::string> _messageBefore{};
};
