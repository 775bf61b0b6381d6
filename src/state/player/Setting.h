#pragma once
#include "net/package/VanePackage.h"

#include <functional>
#include <map>
#include <memory>
#include <string>

// Something that the player sets and the server keeps: a party, his keep, the rules of his clan. What he has
// made of it stays on this device, with what he saw when he made it, until the server has taken or refused
// it; the next start sends it too. If the same thing is another one by then, what only he has touched is made
// anew on top of that. Where both have changed it the server's stands, and he reads so. A refusal is an
// answer: he sees the old value again. But it may be meant for a session that the server has forgotten, so
// the edit stays on the device until this one has been answered again, and what he sets meanwhile waits: a
// player who has to sign in finds both made.
class Setting {
  public:
    // Of one thing, by name. "of" says whose it is: an edit of another's is not made.
    using Fields = std::map<std::string, std::string>;
    struct Choice {
        std::string Value{};
        bool HasLost = false;  // something that the player has changed is not in it
    };
    struct Refusal {
        std::string Field{};  // the only one that it is about; the others go out again
        bool IsTold = false;  // the player knows of it already
    };
    struct Ways {
        std::string Record{};  // its place on the device
        std::string Title{};   // above what the player has to read
        std::function<std::string()> Called{};
        std::string Refused{};  // "Deck Save Failed"
        // Its CallbackSuccess is called first, and may make the answer an error.
        std::function<PackagePointer(const Fields& now, const Fields& wanted)> Order{};
        // Calls `Set` with what the player has done since, before an answer counts.
        std::function<void()> Gather{};
        std::function<void()> Changed{};  // by an answer or by what was changed elsewhere
        // Of both changes of one field; without it the server's stands.
        std::function<Choice(const std::string& before, const std::string& wanted, const std::string& now)>
            Merge{};
        // Whether the server would tell the first one as the second.
        std::function<bool(const std::string& sent, const std::string& told)> IsSame{};
        std::function<Refusal(const VanePackage& refused, const Fields& sent)> Explain{};
    };
    explicit Setting(Ways ways) : _ways(std::move(ways)) {}
    Setting(const Setting&) = delete;
    Setting& operator=(const Setting&) = delete;

    void Learn(Fields now);  // each time that the server tells it
    // The player sees it so from now on. `seen` is what he has begun with, if that is not what was told last.
    void Set(Fields wanted, const Fields& seen = {});
    void Save();  // now, or after what is under way
    const Fields& Shown() const { return IsEdited() ? _wanted : _now; }
    const std::string& Shown(const std::string& field) const;
    bool IsEdited() const { return !_wanted.empty(); }
    bool IsUnderWay() const { return _isUnderWay; }
    void Drop();  // the edit; what is under way stays so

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
    bool IsSame(const std::string& one, const std::string& other) const;
    void Tell(const std::string& text) const;

    Ways _ways;
    Fields _now{}, _seen{}, _wanted{}, _sent{};  // the last three are empty without an edit
    std::string _key{}, _kept{};                 // of this player, and as it stands on the device
    bool _isUnderWay = false, _isDue = false;
    bool _isResumed = false;   // the player made it before this start
    std::string _refusedIn{};  // the session, if another one may take it
    Fields _held{};            // what it has refused: on the device, and gone from the screen
    int _order = 0;
    std::shared_ptr<bool> _life = std::make_shared<bool>(true);
};
