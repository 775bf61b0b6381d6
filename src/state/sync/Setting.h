#pragma once
#include "net/package/VanePackage.h"

#include <functional>
#include <map>
#include <memory>
#include <string>

// Something that the player sets and the server keeps: a party, his keep, the rules of his clan. An edit
// stays on this device, with the values that the player saw when he made it, until the server has accepted or
// refused it; after a restart it is sent again. If the server's values have changed meanwhile, the player's
// changes are applied to the new ones; where both have changed the same field, `Ways::Merge` decides, or
// without it the server's value stands, and the player is told if he has lost a change. After a refusal the
// player sees the old value. But the server may refuse only because it has forgotten the session: the edit
// stays on the device until a request of this session has succeeded, and further changes wait. If the player
// has to sign in again instead, all of them are sent then.
class Setting {
  public:
    // Values by name. "of" names the owner: if it has changed meanwhile, the player's edit is dropped.
    using Fields = std::map<std::string, std::string>;
    struct Choice {
        std::string Value{};
        bool HasLost = false;  // `Value` lacks some of the player's changes
    };
    struct Refusal {
        std::string Field{};  // the refused field: the others are sent again; empty: all fields are refused
        bool IsTold = false;  // the player has been told of the refusal already
    };
    struct Ways {
        std::string Record{};  // the edit's key on the device, without the player's id at its end
        std::string Title{};   // title of messages to the player
        std::function<std::string()> Called{};
        std::string Refused{};  // the banner after a refusal: "Deck Save Failed"
        // Makes the request. If the request has a `CallbackSuccess`, that may still turn the answer into an
        // error.
        std::function<PackagePointer(const Fields& now, const Fields& wanted)> Order{};
        // Called before an answer is read: calls `Set` with what the player has changed since.
        std::function<void()> Gather{};
        std::function<void()> Changed{};  // called after a change by an answer or by another device
        // Merges two changes of one field; without this function the server's value stands.
        std::function<Choice(const std::string& before, const std::string& wanted, const std::string& now)>
            Merge{};
        // Whether the server's value `told` means the same as `sent`, though it is written differently.
        // `before`: the server's value before the edit.
        std::function<bool(const std::string& before, const std::string& sent, const std::string& told)>
            IsSame{};
        // `now`: the server's values.
        std::function<Refusal(const VanePackage& refused, const Fields& sent, const Fields& now)> Explain{};
    };
    explicit Setting(Ways ways) : _ways(std::move(ways)) {}
    Setting(const Setting&) = delete;
    Setting& operator=(const Setting&) = delete;

    void Learn(Fields now);  // called each time that the server sends the values
    // The player has set these values. `seen`: those that he began with, if not the server's last ones.
    void Set(Fields wanted, const Fields& seen = {});
    void Save();  // sends the edit now, or after the request that is under way
    const Fields& Shown() const { return IsEdited() ? _wanted : _now; }
    const std::string& Shown(const std::string& field) const;
    bool IsEdited() const { return !_wanted.empty(); }
    bool IsUnderWay() const { return _isUnderWay; }
    void Drop();  // forgets the edit; a request that is under way goes on

  private:
    void Restore();
    void Hold();
    void LetGo();
    void Resume(const Fields& held);
    void Keep();
    void Merge();
    void Send();
    void Taken();
    void Refused(const VanePackage& refused);
    void End();
    bool IsSame(const Fields& one, const Fields& other) const;
    bool IsSame(const std::string& name, const std::string& one, const std::string& other) const;
    void Tell(const std::string& text) const;

    Ways _ways;
    Fields _now{}, _seen{}, _wanted{}, _sent{};  // `_wanted` is empty without an edit
    std::string _key{}, _kept{};  // key of this player's edit on the device, and the text stored there
    bool _isUnderWay = false, _isDue = false;
    bool _isResumed = false;   // the edit was made in an earlier run
    std::string _refusedIn{};  // the session that has refused the edit, if another one may accept it
    Fields _held{};            // the refused values: still on the device, no longer on the screen
    int _order = 0;
    std::shared_ptr<bool> _life = std::make_shared<bool>(true);
};
