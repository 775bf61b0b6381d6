#pragma once
#include "engine/core/Event.h"
#include "state/clan/ServerClan.h"
#include "state/sync/Setting.h"

#include <functional>
#include <optional>
#include <string>

// What the player sets in his clan: its rules and texts, and the hero whom he lends to its members.
class ClanEdits {
  public:
    explicit ClanEdits(int32_t& clanHero);  // `clanHero`: replaced when the server has accepted another hero
    void Learn(const ServerClan* clan);     // `clan`: null without a clan
    void LearnHero(int32_t lent);

    struct Rules {
        std::string Message{}, Description{};
        ServerClan::InviteType Invite{};
        ServerClan::ReqWarScoreType ReqWarScore{};
    };
    Rules Shown() const;           // the rules as the player has set them
    void Set(const Rules& rules);  // stores the rules on this device; `Save` sends them
    // `before`: the message that the player has read. His own replaces only that one.
    void SetMessage(const std::string& message, const std::string& before);
    int32_t LentHero() const;
    void Lend(int32_t hero);
    void Save();

    // Called if another member has changed the message since the player read it: asks the player which one to
    // keep, and returns whether it could. Else the player's message is dropped, and he is told.
    std::function<bool(const std::string& words, const std::string& theirs)> AskAgain{};
    // Called when the server refuses any of the player's changes to the clan's rules: with the message and
    // the description that he sent, and with the clan's present ones.
    std::function<void(const Rules& refused, const Rules& standing)> Refused{};
    engine::Event<> Changed{};  // an answer or another member has changed something

  private:
    PackagePointer RulesOrder(const Setting::Fields& now, const Setting::Fields& wanted) const;
    Setting::Refusal Explain(const VanePackage& refused, const Setting::Fields& sent,
                             const Setting::Fields& now) const;

    Setting _rules, _hero;
    std::optional<std::string> _messageBefore{};
};
